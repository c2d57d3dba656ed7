// The heroes on a balance lift. Who follows comes along, and does what the player does.

#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <bit>
#include <utility>

constexpr u8 k_ui8Companion = 2; // has no weight, and obeys nobody

static std::span<CKHeroAccess* const> GetHeroes()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    return pTeam ? pTeam->GetAllHeroes() : std::span<CKHeroAccess* const>();
}

CKHkQ4StepPlatformAirlock::Part& CKHkQ4StepPlatformAirlock::GetPart(const CKHeroAccess& a_rHero)
{
    return m_aParts[std::min<u32>(a_rHero.GetHeroIndex(), k_MostHeroes - 1)];
}

bool CKHkQ4StepPlatformAirlock::Holds(const CKHeroAccess& a_rHero) const
{
    return a_rHero.GetOwner() == this;
}

void CKHkQ4StepPlatformAirlock::LetGo(CKHeroAccess& a_rHero)
{
    LetHeroGo(a_rHero, *this);
    GetPart(a_rHero) = {};
}

void CKHkQ4StepPlatformAirlock::LetFriendsGo()
{
    for (CKHeroAccess* pHero : GetHeroes())
        LetGo(*pHero);
}

void CKHkQ4StepPlatformAirlock::Say(Hint a_eHint) const
{
    if (m_pHints)
        m_pHints->PlaySekens(a_eHint);
}

// --- Who is there

i8 CKHkQ4StepPlatformAirlock::FindPan(const CKHeroAccess& a_rHero, bool a_bStanding) const
{
    const CCollisionMeshBase* pGround = a_bStanding ? a_rHero.GetStandingObject() : a_rHero.GetGroundObject();
    const auto itGround = std::ranges::find(m_apGrounds, pGround);
    return pGround && itGround != m_apGrounds.end() ? i8(itGround - m_apGrounds.begin()) : k_i8NoPan;
}

bool CKHkQ4StepPlatformAirlock::IsOnPan(const CKHeroAccess& a_rHero) const
{
    return m_i8Pan != k_i8NoPan && FindPan(a_rHero, false) == m_i8Pan;
}

// Answers where a player's hero is, the main one before the others.
i8 CKHkQ4StepPlatformAirlock::CountHeroes(bool a_bStanding, std::array<u8, k_PanCount>& a_raui8Counts)
{
    a_raui8Counts = {};
    i8 driversPan = k_i8NoPan;
    const CKHeroAccess* pMain = nullptr;
    for (CKHeroAccess* pHero : GetHeroes())
    {
        const i8 pan = pHero->GetHeroIndex() == k_ui8Companion ? k_i8NoPan : FindPan(*pHero, a_bStanding);
        if (pan == k_i8NoPan)
            continue;
        ++a_raui8Counts[u32(pan)];
        if (!pHero->IsControlled() || (pMain && pMain->GetControllingPlayer() < pHero->GetControllingPlayer()))
            continue;
        pMain = m_pDriver = pHero;
        driversPan = pan;
    }
    return driversPan;
}

void CKHkQ4StepPlatformAirlock::NoteHeroes(const std::array<u8, k_PanCount>& a_raui8Counts, bool a_bBounceOnArrive,
                                           bool a_bBounceOnLeave)
{
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        const u8 before = std::exchange(m_aPans[pan].m_ui8Heroes, a_raui8Counts[pan]);
        if ((a_bBounceOnArrive && a_raui8Counts[pan] > before) || (a_bBounceOnLeave && a_raui8Counts[pan] < before))
            Bounce(pan);
    }
}

// --- A player steps onto the upper pan, and calls the others

void CKHkQ4StepPlatformAirlock::Wait()
{
    if (!IsMoving())
    {
        std::array<u8, k_PanCount> aui8Counts;
        m_i8Pan = CountHeroes(true, aui8Counts);
        NoteHeroes(aui8Counts, true, false);
    }
    if (m_i8Pan == k_i8NoPan)
        return;
    if (!m_bBounceOnArrive && m_pDriver->HasDiveLanded() && IsOnPan(*m_pDriver))
        Bounce(u32(m_i8Pan));
    if (IsMoving() || !m_bHeedsHeroes || IsDown(u32(m_i8Pan)))
        return;
    CallFriends();
    m_eMode = Mode::Gathering;
}

void CKHkQ4StepPlatformAirlock::CallFriends()
{
    constexpr f32 k_fLongest = 8.0f;
    CKVector3 vPoint = m_apNodes[u32(m_i8Pan)]->GetWorldPosition();
    vPoint.y = m_pDriver->GetPosition().y;
    for (CKHeroAccess* pHero : GetHeroes())
    {
        if (pHero->IsControlled() || pHero->GetHeroIndex() == k_ui8Companion || Holds(*pHero))
            continue;
        if (!pHero->AttachToOwner(*this, CKHeroAccess::k_AttachAlive))
            return;
        GetPart(*pHero) = {};
        pHero->SetMovementOwnerDriven(true);
        pHero->SetCollisionVolumesRemoved(true); // there is little room: he would push the player off
        if (IsOnPan(*pHero))
            PlaceFriend();
        else
            pHero->StartOwnerPathMove(vPoint, vPoint - pHero->GetPosition(), k_fLongest, true);
    }
}

// Two don't stand in one place: a friend goes to the free quarter that is farthest from the player.
void CKHkQ4StepPlatformAirlock::PlaceFriend()
{
    const CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
    const auto apHeroes = GetHeroes();
    const auto itFriend = std::ranges::find_if(apHeroes, [this](const CKHeroAccess* p)
                                               { return Holds(*p) && IsOnPan(*p) && !GetPart(*p).m_bPlaced; });
    CKPFPosition here = {m_pDriver->GetPosition()};
    if (itFriend == apHeroes.end() || !pPaths || !pPaths->LocateNode(here))
        return;
    CKHeroAccess& rFriend = **itFriend;
    GetPart(rFriend).m_bPlaced = true;
    const f32 half = 0.5f * pPaths->m_fCellSize;
    const CKVector3 vMiddle = m_apNodes[u32(m_i8Pan)]->GetWorldPosition();
    CKVector3 vBest = rFriend.GetPosition();
    f32 farthest = 0.0f;
    for (const CKVector2& vSide : {CKVector2{half, half}, {half, -half}, {-half, half}, {-half, -half}})
    {
        CKPFPosition place = {{vMiddle.x + vSide.x, here.m_vPoint.y, vMiddle.z + vSide.y}};
        const auto isThere = [&](const CKHeroAccess* p)
        { return p != &rFriend && IsWithinDistanceXZ(p->GetPosition(), place.m_vPoint, half); };
        const f32 distance = DistanceXZ(place.m_vPoint, here.m_vPoint);
        if (distance <= farthest || !pPaths->LocateNode(place) || place.m_ui16Node != here.m_ui16Node ||
            !pPaths->IsWalkable(place, rFriend.GetPathAgent()) || std::ranges::any_of(apHeroes, isThere))
            continue;
        farthest = distance;
        vBest = place.m_vPoint;
    }
    rFriend.StartOwnerPathMove(vBest, rFriend.GetDirection(), 0.0f, true);
    GetPart(rFriend).m_bArrived = false;
}

bool CKHkQ4StepPlatformAirlock::WalkFriends()
{
    bool bWalks = false;
    for (CKHeroAccess* pHero : GetHeroes())
    {
        if (!Holds(*pHero))
            continue;
        if (pHero->IsControlled()) // somebody has changed to him
        {
            LetGo(*pHero);
            continue;
        }
        bool& rbArrived = GetPart(*pHero).m_bArrived;
        rbArrived = rbArrived || pHero->UpdateOwnerPathMove();
        bWalks = bWalks || !rbArrived;
    }
    return bWalks;
}

void CKHkQ4StepPlatformAirlock::Gather()
{
    std::array<u8, k_PanCount> aui8Counts;
    const i8 driversPan = IsMoving() ? k_i8NoPan : CountHeroes(true, aui8Counts);
    if (IsMoving() || (driversPan != m_i8Pan && !IsOnPan(*m_pDriver)))
    {
        LetFriendsGo();
        m_eMode = Mode::Waiting;
        return;
    }
    const u32 pan = u32(m_i8Pan);
    const bool bWalks = WalkFriends(), bMore = aui8Counts[pan] > m_aPans[pan].m_ui8Heroes;
    NoteHeroes(aui8Counts, false, false);
    if (m_pDriver->HasDiveLanded())
        Bounce(pan);
    if (aui8Counts[pan] >= m_ui8HeroesNeeded)
    {
        StartSignal(pan);
        Say(k_ReadyHint);
        m_eMode = Mode::Stomping;
        m_ui32Divers = 0;
        m_fSyncTime = 0.0f;
        PlaceFriend();
    }
    else if (bMore)
    {
        Bounce(pan);
        PlaceFriend();
    }
    else if (!bWalks)
    {
        LetFriendsGo();
        m_eMode = Mode::Waiting;
    }
}

// --- They jump and dive together

void CKHkQ4StepPlatformAirlock::Stomp(f32 a_fSeconds)
{
    std::array<u8, k_PanCount> aui8Counts;
    const bool bDriverStands = CountHeroes(true, aui8Counts) != k_i8NoPan;
    CallFriends(); // somebody may have struck one
    WalkFriends();
    for (CKHeroAccess* pHero : GetHeroes())
        if (Holds(*pHero))
            pHero->SetOwnerActionsAllowed(true);
    NoteHeroes(aui8Counts, m_bBounceOnArrive, m_bBounceOnLeave);
    if (bDriverStands)
        GetPart(*m_pDriver).m_bJumps = false;
    else if (IsOnPan(*m_pDriver))
        CopyJump();
    CopyDive();
    CountDives(a_fSeconds);

    std::array<u8, k_PanCount> aui8There; // also those who are in the air
    CountHeroes(false, aui8There);
    if (IsOnPan(*m_pDriver) && aui8There[u32(m_i8Pan)] >= m_ui8HeroesNeeded)
        return;
    LetFriendsGo();
    m_eMode = Mode::Waiting;
}

void CKHkQ4StepPlatformAirlock::CopyJump()
{
    const bool bFirst = !std::exchange(GetPart(*m_pDriver).m_bJumps, true);
    if (!bFirst && !m_pDriver->HasJustJumped())
        return;
    for (CKHeroAccess* pHero : GetHeroes())
        if (pHero != m_pDriver && Holds(*pHero) && IsOnPan(*pHero))
            pHero->OwnerJump();
}

void CKHkQ4StepPlatformAirlock::CopyDive()
{
    for (CKHeroAccess* pHero : GetHeroes())
    {
        if (!pHero->IsControlled() || !pHero->IsDiving() || !IsOnPan(*pHero) || GetPart(*pHero).m_bDives)
            continue;
        GetPart(*pHero).m_bDives = true;
        for (CKHeroAccess* pFriend : GetHeroes())
            GetPart(*pFriend).m_bDives = GetPart(*pFriend).m_bDives || (Holds(*pFriend) && IsOnPan(*pFriend));
    }
    // His jumps lag a little behind: he asks until he is high enough.
    for (CKHeroAccess* pFriend : GetHeroes())
        if (Holds(*pFriend) && GetPart(*pFriend).m_bDives && pFriend->IsInAir() && !pFriend->IsDiving())
            pFriend->RequestAction(HeroRequest::Dive);
}

// The first one alone does nothing, however often he dives. All others have to land soon after him.
void CKHkQ4StepPlatformAirlock::CountDives(f32 a_fSeconds)
{
    m_fSyncTime -= a_fSeconds;
    if (m_fSyncTime < 0.0f)
        m_ui32Divers = 0;
    for (CKHeroAccess* pHero : GetHeroes())
    {
        Part& rPart = GetPart(*pHero);
        if (!rPart.m_bDives || !pHero->HasDiveLanded())
        {
            rPart.m_bDives = rPart.m_bDives && (pHero->IsInAir() || pHero->IsDiving());
            continue;
        }
        rPart.m_bDives = rPart.m_bJumps = false;
        if (!IsOnPan(*pHero))
            continue;
        m_ui32Divers |= 1u << pHero->GetHeroIndex();
        if (std::has_single_bit(m_ui32Divers))
        {
            m_fSyncTime = m_fSyncWindow;
            continue;
        }
        if (std::popcount(m_ui32Divers) < m_ui8HeroesNeeded)
            continue;
        m_ui32Divers = 0;
        if (IsLit())
            return PushDown(u32(m_i8Pan));
        m_NoSignalEvents.Send(this);
        return Say(k_TooEarlyHint);
    }
}
