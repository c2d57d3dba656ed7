#include "tools/soak/Wanderers.h"

#include "camera/CKCameraPose.h"
#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "sample/levels/hill/HillLand.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/CKSrvCinematic.h"

#include <algorithm>
#include <cmath>

static f32 GetTurn(f32 a_fFrom, f32 a_fTo)
{
    return std::remainder(a_fTo - a_fFrom, k_fTwoPi);
}

Wanderers::Wanderers(i32 a_i32Level, bool a_bInLine)
    : m_Land(a_i32Level == k_i32Hill ? Land::Shape(GetLieOfHill) : Land::Shape(GetLieOfValleys)), m_bInLine(a_bInLine)
{
    if (a_i32Level != k_i32Hill)
        LeadThroughValleys(!a_bInLine);
    else
        LeadUpHill();
}

std::span<CKHeroAccess* const> Wanderers::GetHeroes()
{
    return CKQ4GameManager::Get()->GetHeroGroup()->GetControlledHeroes();
}

// --- The way

void Wanderers::LeadTo(const CKVector3& a_vPlace)
{
    if (m_avWay.empty())
        m_avWay.push_back(a_vPlace);
    while (DistanceXZ(m_avWay.back(), a_vPlace) > 1.0f)
    {
        CKVector3 vStep = FlattenXZ(a_vPlace - m_avWay.back());
        NormalizeVector3(vStep);
        m_avWay.push_back(m_avWay.back() + vStep);
    }
}

// As the footpaths do: two doors stand beside the middle of the way.
void Wanderers::LeadUpHill()
{
    constexpr CKVector3 k_avDoors[] = {{34.5f, 0, 3.6f}, {-39.6f, 0, 5.0f}};
    constexpr f32 k_fToWay = 5.5f;
    for (f32 along = 2.0f; along < GetHillWayLength() - 3.0f; along += 1.0f)
    {
        const CKVector3 vWay = GetHillWay(along).m_vPoint;
        const auto door =
            std::ranges::find_if(k_avDoors, [&](const CKVector3& a_v) { return DistanceXZ(a_v, vWay) < k_fToWay; });
        LeadTo(door != std::end(k_avDoors) ? *door : vWay);
    }
}

// From the village all round the lake, and into the mill's yard and the gully.
void Wanderers::LeadThroughValleys(bool a_bToPieces)
{
    const Road& rRoad = GetRoad();
    const Place yard = GetMillYard(), gully = Gully::GetPlace();
    const f32 gorge = rRoad.Find(gully.m_vPoint).m_fAlong;
    f32 along = 40.0f;
    const auto runTo = [&](f32 a_fEnd)
    {
        for (; along < a_fEnd; along += 1.0f)
            LeadTo(rRoad.At(std::fmod(along, rRoad.GetLength())).m_vPoint);
    };
    const f32 end = along + rRoad.GetLength() - 8.0f;
    if (!a_bToPieces)
        return runTo(end);
    runTo(rRoad.FindAlong(k_Fields, 0));
    for (const Place& rPlace : {yard.At(-15, -6.5f), yard.At(-11.5f, -2), yard.At(-8, 0), yard, yard.At(3, 3),
                                yard.At(-8, 0), yard.At(-11.5f, -2), yard.At(-15, -6.5f)})
        LeadTo(rPlace.m_vPoint);
    runTo(gorge - 8.0f);
    for (const Place& rPlace : {gully.At(-4.5f, 1.5f), gully.At(-2, 6.5f), gully.At(-1.5f, 13), gully.At(0, 6)})
        LeadTo(rPlace.m_vPoint);
    along = gorge + 2.0f;
    runTo(end);
}

CKVector3 Wanderers::At(f32 a_fAlong, f32 a_fAside) const
{
    const f32 along = std::clamp(a_fAlong, 0.0f, f32(m_avWay.size()) - 2.001f);
    const std::size_t i = std::size_t(along);
    const CKVector3 vStep = m_avWay[i + 1] - m_avWay[i];
    CKVector3 vAside = {vStep.z, 0.0f, -vStep.x};
    NormalizeVector3(vAside);
    return MixVector3(m_avWay[i], m_avWay[i + 1], along - f32(i)) + vAside * a_fAside;
}

// The way comes by some places twice.
f32 Wanderers::FindAlong(const CKVector3& a_vPlace, f32 a_fNear) const
{
    constexpr f32 k_fReach = 4.0f, k_fLoyalty = 0.02f;
    f32 best = a_fNear, least = 1000.0f;
    for (f32 along = a_fNear - k_fReach; along <= a_fNear + k_fReach; along += 0.5f)
        if (const f32 away = DistanceXZ(At(along), a_vPlace) + k_fLoyalty * std::abs(along - a_fNear); away < least)
        {
            least = away;
            best = along;
        }
    return std::clamp(best, 0.0f, f32(m_avWay.size()));
}

// --- What they do

void Wanderers::Begin(u32 a_ui32Seed, f32 a_fFrom)
{
    m_Random.seed(a_ui32Seed);
    m_bCareful = m_bInLine || a_ui32Seed % 2 != 0;
    m_fBothBack = Draw(8.0f, 20.0f);
    if (m_bInLine)
    {
        constexpr f32 k_afGaps[] = {6.0f, 10.0f, 14.0f};
        constexpr u32 k_ui32Gaps = std::size(k_afGaps);
        m_fGap = k_afGaps[a_ui32Seed % k_ui32Gaps];
        if (std::exchange(m_bBack, a_ui32Seed / k_ui32Gaps % 2 != 0) != m_bBack)
            std::ranges::reverse(m_avWay);
        m_ui32First = a_ui32Seed / (2 * k_ui32Gaps) % 2;
        m_bByTurns = a_ui32Seed / (4 * k_ui32Gaps) % 2 != 0;
    }
    LetGo();
    m_aFriends = {};
    PutAll(a_fFrom);
}

void Wanderers::LetGo()
{
    for (u32 i = 0; i < m_aKeys.size(); ++i)
    {
        m_aKeys[i].LetGo();
        m_aFriends[i].m_i32Keys = -1;
    }
}

void Wanderers::PutAll(f32 a_fAlong)
{
    CKVector3 vFacing = FlattenXZ(At(a_fAlong + 1.0f) - At(a_fAlong));
    NormalizeVector3(vFacing);
    for (u32 i = 0; i < GetHeroes().size(); ++i)
    {
        GetHeroes()[i]->PlaceAt(m_Land.Drop(At(a_fAlong, 1.1f * f32(i))), vFacing);
        m_aFriends[i].m_fAlong = a_fAlong;
        m_aFriends[i].m_fStuck = 0.0f;
        m_aFriends[i].m_fBackTo = -1.0f;
    }
    m_fSincePut = 0.0f;
    m_afViews.clear();
}

void Wanderers::Act(f32 a_fSeconds)
{
    constexpr f32 k_fLate = 0.23f; // seconds from a picture to the key
    m_afViews.push_back(HeadingAngleFromZ(Pages().m_pSrvCamera->m_vAt));
    if (f32(m_afViews.size()) * a_fSeconds > k_fLate)
        m_afViews.pop_front();
    m_fSinceCut = Pages().m_pSrvCamera->m_bCut ? 0.0f : m_fSinceCut + a_fSeconds;
    m_fSincePut += a_fSeconds;
    if (!m_bInLine && (m_fBothBack -= a_fSeconds) <= 0.0f)
    {
        m_fBothBack = Draw(18.0f, 34.0f);
        const f32 back = Draw(9.0f, 15.0f);
        for (One& rFriend : m_aFriends)
        {
            rFriend.m_fBackTo = std::max(rFriend.m_fAlong - back, 0.0f);
            rFriend.m_fMood = 5.0f;
            rFriend.m_bRests = false;
        }
    }
    for (u32 i = 0; i < GetHeroes().size(); ++i)
        Steer(i, a_fSeconds);
    for (u32 i = 0; i < GetHeroes().size(); ++i)
        if (IsStuck(i, a_fSeconds))
            return PutAll(std::min(m_aFriends[0].m_fAlong, m_aFriends[GetHeroes().size() - 1].m_fAlong) + 5.0f);
}

void Wanderers::ChangeMood(One& a_rFriend)
{
    a_rFriend.m_fMood = Draw(2.0f, 7.0f);
    a_rFriend.m_fAside = Draw(-1.6f, 1.6f);
    a_rFriend.m_bRests = false;
    a_rFriend.m_fBackTo = -1.0f;
    const f32 what = m_bInLine ? 1.0f : Draw();
    if (what < 0.16f)
    {
        a_rFriend.m_fBackTo = std::max(a_rFriend.m_fAlong - Draw(3.0f, 7.0f), 0.0f);
        a_rFriend.m_fMood = 4.0f;
    }
    else if (what < 0.3f)
    {
        a_rFriend.m_fAside = std::copysign(Draw(2.5f, 4.5f), Draw(-1.0f));
        a_rFriend.m_fMood = Draw(1.0f, 2.5f);
    }
    else if (what < 0.38f)
    {
        a_rFriend.m_bRests = true;
        a_rFriend.m_fMood = Draw(0.6f, 1.6f);
    }
}

bool Wanderers::Waits(u32 a_ui32Player) const
{
    if (GetHeroes().size() < 2)
        return false;
    constexpr f32 k_fCareful = 7.0f, k_fCareless = 30.0f, k_fPlay = 1.0f;
    const f32 ahead = m_aFriends[a_ui32Player].m_fAlong - m_aFriends[1 - a_ui32Player].m_fAlong;
    if (m_bInLine)
        return ahead > (a_ui32Player == m_ui32First ? m_fGap + k_fPlay : m_bByTurns ? k_fPlay : -m_fGap);
    return ahead > (m_bCareful ? k_fCareful : k_fCareless);
}

void Wanderers::Steer(u32 a_ui32Player, f32 a_fSeconds)
{
    constexpr f32 k_fStartled = 0.45f; // seconds after a cut
    constexpr f32 k_fRight = 26.0f * k_fDegreesToRadians, k_fWrong = 50.0f * k_fDegreesToRadians;
    One& rFriend = m_aFriends[a_ui32Player];
    const CKHeroAccess& rHero = *GetHeroes()[a_ui32Player];
    rFriend.m_fAlong = FindAlong(rHero.GetPosition(), rFriend.m_fAlong);
    rFriend.m_bMoves = rHero.GetSpeed() > 1.0f;
    rFriend.m_fSameKeys += a_fSeconds;
    if ((rFriend.m_fMood -= a_fSeconds) <= 0.0f)
        ChangeMood(rFriend);
    if (rFriend.m_fAlong <= rFriend.m_fBackTo + 1.0f)
    {
        rFriend.m_fBackTo = -1.0f;
        rFriend.m_fMood = Draw(1.0f, 4.0f);
    }
    if ((rFriend.m_fLook -= a_fSeconds) > 0.0f || m_fSinceCut < k_fStartled)
        return;

    rFriend.m_fLook = m_bByTurns ? Draw(0.8f, 2.0f) : Draw(0.12f, 0.28f) * (m_bCareful ? 1.0f : 3.0f);
    if (m_bByTurns)
        rFriend.m_bRests = Draw() < 0.45f;
    const bool bBack = rFriend.m_fBackTo >= 0.0f;
    i32 keys = -1;
    if (!rFriend.m_bRests && (bBack || !Waits(a_ui32Player)))
    {
        const f32 wanted = HeadingAngleFromZ(
            FlattenXZ(At(rFriend.m_fAlong + (bBack ? -3.0f : 3.0f), rFriend.m_fAside) - rHero.GetPosition()));
        const f32 off = std::abs(GetTurn(HeadingAngleFromZ(rHero.GetDirection()), wanted));
        const bool bRight = rFriend.m_i32Keys >= 0 && rFriend.m_bMoves && off < k_fRight;
        const i32 eighths = i32(std::lround(GetTurn(m_afViews.front(), wanted) / (k_fTwoPi / 8.0f)));
        keys = bRight ? rFriend.m_i32Keys : (eighths + 8) % 8;
        if (!bRight && keys == rFriend.m_i32Keys && rFriend.m_fSameKeys > 0.5f && off > k_fWrong)
            keys = -1; // they don't do what he expects: he presses them anew
    }
    if (keys == rFriend.m_i32Keys)
        return;
    rFriend.m_i32Keys = keys;
    rFriend.m_fSameKeys = 0.0f;
    const CKVector3 vStick = keys < 0 ? CKVector3() : GetHeadingVector(f32(keys) * k_fTwoPi / 8.0f);
    m_aKeys[a_ui32Player].Steer(vStick.x, vStick.z);
    if (keys < 0 && !m_bByTurns)
        rFriend.m_fLook = 0.08f;
}

// There may be something to jump over.
bool Wanderers::IsStuck(u32 a_ui32Player, f32 a_fSeconds)
{
    constexpr f32 k_fLong = 4.0f;
    One& rFriend = m_aFriends[a_ui32Player];
    const CKVector3 vHere = GetHeroes()[a_ui32Player]->GetPosition();
    const bool bWaits = m_bInLine
                            ? rFriend.m_bRests || Waits(a_ui32Player)
                            : GetHeroes().size() > 1 && rFriend.m_fAlong > m_aFriends[1 - a_ui32Player].m_fAlong + 6.0f;
    if (DistanceXZ(rFriend.m_vStuckAt, vHere) > 1.5f || rFriend.m_fBackTo >= 0.0f)
    {
        rFriend.m_vStuckAt = vHere;
        rFriend.m_fStuck = 0.0f;
    }
    const f32 before = rFriend.m_fStuck;
    if (!bWaits)
        rFriend.m_fStuck += a_fSeconds;
    if (rFriend.m_fStuck > 1.0f) // he sees that the way leads past what he runs against
        rFriend.m_fAside = 0.0f;
    for (const f32 jump : {2.0f, 2.7f, 3.4f})
        if (before < jump && rFriend.m_fStuck >= jump)
            TapKey(a_ui32Player == 0 ? platform::Key::Space : platform::Key::RightControl);
    return rFriend.m_fStuck > k_fLong;
}
