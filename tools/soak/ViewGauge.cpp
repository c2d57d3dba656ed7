#include "tools/soak/ViewGauge.h"

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Material.h"
#include "platform/gfx/Mesh.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "showcase/CShowObstacles.h"
#include "tools/soak/Wanderers.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

static constexpr f32 k_fFarTurn = 60.0f * k_fDegreesToRadians;
static constexpr f32 k_fTurnTime = 0.5f; // seconds
static constexpr u32 k_ui32Stretch = 10; // metres

static f32 GetTurn(f32 a_fFrom, f32 a_fTo)
{
    return std::abs(std::remainder(a_fTo - a_fFrom, k_fTwoPi));
}

static void Remember(std::deque<f32>& a_rafHeadings, f32 a_fHeading, f32 a_fSeconds)
{
    a_rafHeadings.push_back(a_fHeading);
    if (f32(a_rafHeadings.size()) * a_fSeconds > k_fTurnTime)
        a_rafHeadings.pop_front();
}

void ViewGauge::Look(const Wanderers& a_rFriends, f32 a_fSeconds)
{
    const std::span<CKHeroAccess* const> apHeroes = CKQ4GameManager::Get()->GetHeroGroup()->GetControlledHeroes();
    if (a_rFriends.HaveJustBeenPut())
        return Rest();
    if ((m_fQuiet += a_fSeconds) <= k_fTurnTime)
    {
        m_afViews.clear();
        m_aPlayers = {};
        m_bHeld = false;
        return;
    }
    Tally& rTally = m_Stretches[u32(a_rFriends.GetMetre()) / k_ui32Stretch];
    rTally.m_vPlace = apHeroes.front()->GetPosition();
    rTally.m_fPlayed += a_fSeconds;
    WatchTurns(rTally, a_fSeconds);
    for (u32 i = 0; i < apHeroes.size(); ++i)
    {
        const Wanderers::One& rFriend = a_rFriends.Get(i);
        LookFor(m_aPlayers[i], *apHeroes[i], rTally, a_fSeconds);
        WatchCourse(m_aPlayers[i], *apHeroes[i], rFriend.m_bMoves && rFriend.m_fSameKeys >= k_fTurnTime, rTally,
                    a_fSeconds);
    }
    if (std::ranges::any_of(m_aPlayers, [](const One& a_r) { return a_r.m_fUnseen > 0.0f; }))
        rTally.m_fUnseen += a_fSeconds;
    WatchTeam(rTally);
    if ((m_fToLook -= a_fSeconds) <= 0.0f)
    {
        m_fToLook = 0.5f;
        LookAtPicture(rTally);
    }
}

void ViewGauge::WatchTurns(Tally& a_rTally, f32 a_fSeconds)
{
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    a_rTally.m_ui32Cuts += rView.m_bCut;
    const f32 heading = HeadingAngleFromZ(rView.m_vAt);
    Remember(m_afViews, heading, a_fSeconds);
    m_fSinceTurn += a_fSeconds;
    if (m_fSinceTurn < k_fTurnTime ||
        std::ranges::none_of(m_afViews, [=](f32 a_fBefore) { return GetTurn(a_fBefore, heading) > k_fFarTurn; }))
        return;
    m_fSinceTurn = 0.0f;
    ++a_rTally.m_ui32Turns;
}

void ViewGauge::LookFor(One& a_rOne, const CKHeroAccess& a_rHero, Tally& a_rTally, f32 a_fSeconds)
{
    constexpr f32 k_afHeights[] = {0.9f, 1.5f};
    constexpr f32 k_fLong = 0.7f; // seconds
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    const auto isAll = [&](auto a_Is)
    {
        return std::ranges::all_of(k_afHeights,
                                   [&](f32 a_fHeight) { return a_Is(a_rHero.GetPosition() + k_vWorldUp * a_fHeight); });
    };
    const bool bOut = isAll(
        [&](const CKVector3& a_v) {
            return rView.TestSphereInFrustum({a_v, 0.1f}, CKSrvCamera::k_TopPlane) == CKSrvCamera::k_Outside;
        });
    const bool bHidden = !bOut && isAll([&](const CKVector3& a_v) { return rView.IsPointOccluded(a_v); });
    a_rTally.m_fOut += bOut ? a_fSeconds : 0.0f;
    a_rTally.m_fHidden += bHidden ? a_fSeconds : 0.0f;
    constexpr f32 k_fSubtitles = 0.62f; // of the way from the picture's middle down to its border
    const CKVector3 vWaist = a_rHero.GetPosition() + k_vWorldUp * k_afHeights[0] - rView.m_vEye;
    const f32 low = -DotVector3(vWaist, rView.m_vUp) / Pages().m_pViewManager->GetViewWindow().y;
    a_rTally.m_fLow += !bOut && low > k_fSubtitles * DotVector3(vWaist, rView.m_vAt) ? a_fSeconds : 0.0f;
    const f32 before = a_rOne.m_fUnseen;
    a_rOne.m_fUnseen = bOut || bHidden ? before + a_fSeconds : 0.0f;
    if (before <= k_fLong && a_rOne.m_fUnseen > k_fLong)
    {
        ++a_rTally.m_ui32Spells;
        ++m_ui32Faults;
    }
}

void ViewGauge::WatchCourse(One& a_rOne, CKHeroAccess& a_rHero, bool a_bSameKeys, Tally& a_rTally, f32 a_fSeconds)
{
    if (!a_bSameKeys)
        a_rOne.m_afCourse.clear();
    const f32 heading = HeadingAngleFromZ(a_rHero.GetInputDirection()); // blows and slopes turn him, too
    Remember(a_rOne.m_afCourse, heading, a_fSeconds);
    if (GetTurn(a_rOne.m_afCourse.front(), heading) <= k_fFarTurn)
        return;
    a_rOne.m_afCourse.clear();
    ++a_rTally.m_ui32Carried;
    ++m_ui32Faults;
}

void ViewGauge::WatchTeam(Tally& a_rTally)
{
    constexpr f32 k_fNear = 8.0f;
    const CKGrpHeroBase& rTeam = *CKGrpHeroBase::Get();
    const std::span<CKHeroAccess* const> apHeroes = rTeam.GetControlledHeroes();
    const bool bBefore = std::exchange(m_bHeld, rTeam.m_Pair.FindPrompt(*apHeroes.front()).has_value());
    if (!m_bHeld || bBefore)
        return;
    const bool bNear = DistanceXZ(apHeroes.front()->GetPosition(), apHeroes.back()->GetPosition()) < k_fNear;
    ++a_rTally.m_ui32Held;
    a_rTally.m_ui32HeldNear += bNear;
    m_ui32Faults += bNear;
}

// --- What stands before them

void ViewGauge::Collect(const CSGLeaf* a_pFirst, f32 a_fReach)
{
    const CKVector3& vEye = Pages().m_pSrvCamera->m_vEye;
    for (const CSGLeaf* pLeaf = a_pFirst; pLeaf; pLeaf = pLeaf->m_pNextSibling)
    {
        if (pLeaf->IsHidden())
            continue;
        if (const auto* pBranch = CastTo<CSGBranch>(pLeaf))
            Collect(pBranch->m_pFirstChild, a_fReach);
        const auto* pNode = CastTo<CNode>(pLeaf);
        for (CGeometry* pPart = pNode ? pNode->m_pFirstGeometry : nullptr; pPart; pPart = pPart->m_pNextGeometry)
        {
            const gfx::Mesh* pMesh = pPart->GetRenderGeometry();
            const CKSphere sphere = pPart->GetWorldBoundingSphere();
            if (!pMesh || pMesh->m_pSkin || pMesh->m_bStrip || pPart->GetPass() != CGeometry::Pass::Main ||
                !IsWithinDistance(sphere.centre, vEye, sphere.radius + a_fReach))
                continue;
            std::vector<gfx::Piece> aMissing;
            if (auto* pObstacles = CastTo<CShowObstacles>(pPart))
            {
                pObstacles->GiveWay(*Pages().m_pViewManager->m_pMainCamera, 1.0f);
                std::ranges::copy_if(pObstacles->GetPieces(), std::back_inserter(aMissing),
                                     [](const gfx::Piece& a_r) { return a_r.m_fMissing > 0.0f; });
            }
            const auto isMissing = [&](std::size_t a_Index)
            {
                return std::ranges::any_of(aMissing, [&](const gfx::Piece& a_r)
                                           { return a_Index - a_r.m_ui32First < a_r.m_ui32Count; });
            };
            const CKMatrix world = pNode->GetWorldMatrix();
            for (const gfx::Mesh::Part& rPart : pMesh->m_aParts)
                for (std::size_t i = 0; i + 2 < rPart.m_aIndices.size(); i += 3)
                {
                    constexpr f32 k_fLongest = 6.0f;
                    const auto get = [&](std::size_t a_Corner)
                    { return TransformPoint(world, pMesh->m_aPositions[rPart.m_aIndices[i + a_Corner]]); };
                    if (const CKVector3 vFirst = get(0);
                        IsWithinDistance(vFirst, vEye, a_fReach + k_fLongest) && !isMissing(i))
                        m_aTriangles.push_back(
                            {vFirst, get(1), get(2), rPart.m_pMaterial.Get() && rPart.m_pMaterial.Get()->m_bGivesWay});
                }
        }
    }
}

// In lengths of the way.
static f32 FindHit(const CKVector3& a_vEye, const CKVector3& a_vWay, const CKVector3& a, const CKVector3& b,
                   const CKVector3& c)
{
    constexpr f32 k_fNever = 1000.0f, k_fFlat = 1e-9f;
    const CKVector3 vFirst = b - a, vSecond = c - a, vFrom = a_vEye - a;
    const CKVector3 vAcross = CrossVector3(a_vWay, vSecond), vAside = CrossVector3(vFrom, vFirst);
    const f32 size = DotVector3(vFirst, vAcross);
    if (std::abs(size) < k_fFlat)
        return k_fNever;
    const f32 u = DotVector3(vFrom, vAcross) / size, v = DotVector3(a_vWay, vAside) / size;
    const f32 hit = DotVector3(vSecond, vAside) / size;
    return u >= 0.0f && v >= 0.0f && u + v <= 1.0f && hit > 0.0f ? hit : k_fNever;
}

// At points all over the picture, nearer than both heroes. What gives way to the view isn't drawn before the clearing.
void ViewGauge::LookAtPicture(Tally& a_rTally)
{
    constexpr i32 k_i32Columns = 5, k_i32Rows = 3; // to either side of the middle
    constexpr f32 k_fLeaves = 0.85f, k_fWalls = 0.55f, k_fClip = 0.2f;
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    f32 nearest = 1000.0f;
    for (const CKHeroAccess* pHero : CKGrpHeroBase::Get()->GetControlledHeroes())
        nearest = std::min(nearest, DotVector3(pHero->GetPosition() + k_vWorldUp - rView.m_vEye, rView.m_vAt));
    nearest = std::max(nearest, 1.0f);
    m_aTriangles.clear();
    Pages().m_pViewManager->m_pCameraNode->UpdateWorldMatrix(); // nothing is drawn here
    Collect(Pages().m_pSceneRoot->m_pFirstChild, 1.5f * nearest);

    const CKVector2 vWindow = Pages().m_pViewManager->GetViewWindow();
    const f32 clearing = Pages().m_pViewManager->m_pMainCamera->m_fClearing;
    i32 leaves = 0, walls = 0, points = 0;
    for (i32 column = -k_i32Columns; column <= k_i32Columns; ++column)
        for (i32 row = -k_i32Rows; row <= k_i32Rows; ++row, ++points)
        {
            const CKVector3 vWay = rView.m_vAt + rView.m_vRight * (vWindow.x * f32(column) / (k_i32Columns + 0.5f)) +
                                   rView.m_vUp * (vWindow.y * f32(row) / (k_i32Rows + 0.5f));
            f32 leaf = 1000.0f, wall = 1000.0f;
            for (const Triangle& r : m_aTriangles)
            {
                f32& rfNearest = r.m_bGivesWay ? leaf : wall;
                if (const f32 depth = FindHit(rView.m_vEye, vWay, r.a, r.b, r.c);
                    depth > (r.m_bGivesWay ? clearing : k_fClip))
                    rfNearest = std::min(rfNearest, depth);
            }
            leaves += leaf < std::min(wall, k_fLeaves * nearest);
            walls += wall < std::min(leaf, k_fWalls * nearest);
        }
    ++a_rTally.m_ui32Looks;
    a_rTally.m_ui32Walls += 2 * walls > points;
    a_rTally.m_ui32Leaves += 3 * leaves > points;
}

// --- The result

ViewGauge::Tally& ViewGauge::Tally::operator+=(const Tally& a_r)
{
    for (f32 Tally::*pSeconds :
         {&Tally::m_fPlayed, &Tally::m_fUnseen, &Tally::m_fOut, &Tally::m_fHidden, &Tally::m_fLow})
        this->*pSeconds += a_r.*pSeconds;
    for (u32 Tally::*pCount :
         {&Tally::m_ui32Spells, &Tally::m_ui32Cuts, &Tally::m_ui32Turns, &Tally::m_ui32Carried, &Tally::m_ui32Held,
          &Tally::m_ui32HeldNear, &Tally::m_ui32Looks, &Tally::m_ui32Walls, &Tally::m_ui32Leaves})
        this->*pCount += a_r.*pCount;
    return *this;
}

void ViewGauge::Print() const
{
    Tally all;
    std::vector<std::pair<f32, u32>> aWorst;
    for (const auto& [stretch, rTally] : m_Stretches)
    {
        all += rTally;
        const f32 fault = rTally.m_fUnseen +
                          f32(rTally.m_ui32Turns + 2 * rTally.m_ui32Carried + rTally.m_ui32HeldNear) +
                          0.25f * f32(rTally.m_ui32Walls + rTally.m_ui32Leaves);
        if (fault >= 1.0f)
            aWorst.emplace_back(fault, stretch);
    }
    std::ranges::sort(aWorst, std::greater());
    constexpr std::size_t k_MostLines = 15;
    aWorst.resize(std::min(aWorst.size(), k_MostLines));
    std::puts("   metres   where (x, y, z)   somebody unseen   turns   with keys held   walls   leaves   held near");
    for (const auto& [fault, stretch] : aWorst)
    {
        const Tally& r = m_Stretches.at(stretch);
        std::printf("%4u-%-4u %6.1f %5.1f %6.1f %7.1f of %3.0f s %7u %16u %5.1f s %5.1f s %11u\n",
                    stretch * k_ui32Stretch, (stretch + 1) * k_ui32Stretch, f64(r.m_vPlace.x), f64(r.m_vPlace.y),
                    f64(r.m_vPlace.z), f64(r.m_fUnseen), f64(r.m_fPlayed), r.m_ui32Turns, r.m_ui32Carried,
                    0.5 * r.m_ui32Walls, 0.5 * r.m_ui32Leaves, r.m_ui32HeldNear);
    }
    const f64 minutes = std::max(all.m_fPlayed, 1.0f) / 60.0, looks = std::max(all.m_ui32Looks, 1u);
    std::printf(
        "%.1f minutes. Somebody unseen %.1f %% of the time (%.1f %% outside, %.1f %% hidden), for long %.2f times "
        "a minute\nA minute: %.2f turns, %.2f of them with keys held; %.2f cuts; \"Stay together!\" %.2f, %.2f "
        "below 8 m\nWalls over half of the picture %.1f %%, leaves over a third %.1f %%; heroes below the subtitles "
        "%.1f %%\n",
        minutes, f64(all.m_fUnseen) / minutes / 0.6, f64(all.m_fOut) / minutes / 0.6,
        f64(all.m_fHidden) / minutes / 0.6, all.m_ui32Spells / minutes, all.m_ui32Turns / minutes,
        all.m_ui32Carried / minutes, all.m_ui32Cuts / minutes, all.m_ui32Held / minutes, all.m_ui32HeldNear / minutes,
        100.0 * all.m_ui32Walls / looks, 100.0 * all.m_ui32Leaves / looks, f64(all.m_fLow) / minutes / 0.6);
}
