#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CAnimBlendDriver.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>

// Friends help to lift a large block. Who holds it taps the button, and with two players the one who has come.

namespace
{
using Group = CKGrpPushStack;
constexpr f32 k_fEyes = 1.2f;                              // of whoever holds on to it
constexpr u32 k_ui32ComesLine = 2, k_ui32CantHelpLine = 4; // after the heroes' own numbers
} // namespace

// --- Where it could be lifted

CKHkPushStack::Lift CKHkPushStack::JudgeLift(const CKVector3& a_vWay, CKVector3& a_rvGoal) const
{
    constexpr f32 k_fStep = 0.85f, k_fHighStep = 1.15f;
    const f32 h = m_fBlockHeight;
    CKGroundHit hit;
    a_rvGoal = Snap(GetFoot() + a_vWay * CKPFCellGrid::GetCellSize());
    if (m_pAbove || StandsFast() || !FindGround(a_rvGoal, std::max(GetHeight(), 2.0f * h) + 0.5f, hit))
        return Lift::None;
    const CKHkPushStack* pOnto = m_pGroup->FindByMesh(hit.m_pMesh);
    const bool bBottomless = hit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless;
    if (!bBottomless && (pOnto ? !CanStandOn(*pOnto) : !IsCellFree(a_rvGoal) && !FindStone(a_rvGoal)))
        return Lift::None;
    const f32 rise = (a_rvGoal.y - GetFoot().y) / h;
    const bool bFar = m_ui32Flags & k_ThreeHigh;
    const bool bLow = IsWayFree(GetFoot(), a_rvGoal, 1.5f * h),
               bHigh = bFar && IsWayFree(GetFoot(), a_rvGoal, 2.5f * h);
    if (rise < GetTolerance() / h)
        return bLow ? Lift::Over : bHigh ? Lift::FarOver : Lift::None;
    if (rise < k_fStep)
        return bLow ? Lift::SlidesBack : Lift::None;
    if (rise < k_fHighStep)
        return bLow ? Lift::OneUp : bHigh ? Lift::TwoUp : Lift::None;
    return bHigh && rise > 1.0f + k_fStep && rise < 1.0f + k_fHighStep ? Lift::TwoUp : Lift::None;
}

// Beside it: neither where it goes, nor where he stands who holds it.
bool CKHkPushStack::HasRoomForFriends(const CKVector3& a_vWay, Lift a_eLift) const
{
    u32 places = 0;
    for (u32 side = 0; side < 4; ++side)
        places += side != m_ui8Side && GetAxis(side) != -a_vWay && IsRoomAt(GetSideCell(side));
    return places >= (a_eLift == Lift::OneUp ? 1u : 2u);
}

// A sign over the block tells that it could go up there.
void CKHkPushStack::OfferLift()
{
    m_vLiftWay = {};
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!(m_ui32Flags & (k_TwoHigh | k_ThreeHigh)) || !pTeam || pTeam->GetAllHeroes().size() < 2)
        return;
    CKVector3 vTarget;
    for (u32 side = 0; side < 4; ++side)
    {
        CKVector3 vGoal;
        const CKVector3 vWay = GetAxis(side);
        const Lift eLift = DotVector3(vWay, m_RigPlace.at) < -0.5f ? Lift::None : JudgeLift(vWay, vGoal);
        if (eLift != Lift::OneUp && eLift != Lift::TwoUp)
            continue;
        if ((m_vLiftWay == CKVector3() || vWay == GetAxis(m_ui8Side)) && HasRoomForFriends(vWay, eLift))
        {
            m_vLiftWay = vWay;
            m_eLift = eLift;
            vTarget = vGoal;
        }
    }
    if (m_vLiftWay == CKVector3())
        return HideIcons();
    m_pLiftTarget = FindLiftTarget(vTarget);
    PointOut(vTarget);
    SetLiftSide(m_vLiftWay);
    AskToTap(*m_pHero);
    if (m_Move.m_eSide != k_Ahead)
        HideIcon(m_pTeamIcon);
    OfferHandles();
}

CKHkPushStack* CKHkPushStack::FindLiftTarget(CKVector3 a_vGoal) const
{
    CKGroundHit hit;
    return FindGround(a_vGoal, 0.1f, hit) ? m_pGroup->FindByMesh(hit.m_pMesh) : nullptr;
}

void CKHkPushStack::PointOut(const CKVector3& a_vGoal) const
{
    m_pGroup->SetIndicator(*this, GetFoot() + k_vWorldUp * m_fTopHeight, a_vGoal);
}

// Whoever else has a player needn't look at it, or be near: the place that is left for him is marked until he holds on
// there.
void CKHkPushStack::OfferHandles()
{
    constexpr f32 k_fNear = 2.5f, k_fSameHeight = 0.85f;
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    bool bOffered = false;
    for (CKHeroAccess* pHero : CKGrpHeroBase::Get()->GetControlledHeroes())
    {
        const std::size_t handle = pHero->GetOwner() == this ? m_aHelpers.size() : FindHandle(*pHero);
        if (handle == m_aHelpers.size() || !pGame)
            continue;
        const bool bReaches = !pHero->IsInAir() && IsWithinDistanceXZ(pHero->GetPosition(), GetFoot(), k_fNear) &&
                              std::abs(pHero->GetPosition().y - GetFoot().y) < k_fSameHeight * m_fBlockHeight;
        if (bReaches &&
            !pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, pHero->GetControllingPlayer()))
            continue;
        ShowIcon(m_pGrabIcon, m_pGroup->m_pGrabIconData, *pHero,
                 m_pGroup->GetSpot(GetHandle(handle), *m_pHero).position + k_vWorldUp * k_fEyes);
        bOffered = true;
    }
    if (!bOffered)
        HideIcon(m_pGrabIcon);
}

// Each has his sign.
void CKHkPushStack::AskToTap(const CKHeroAccess& a_rHero)
{
    if (&a_rHero == m_pHero)
        ShowIcon(m_pTeamIcon, m_pGroup->m_pTeamIconData, a_rHero, GetTop());
    else
        ShowIcon(m_pGrabIcon, m_pGroup->m_pGrabIconData, a_rHero, a_rHero.GetPosition() + k_vWorldUp * k_fEyes);
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager); pGame && a_rHero.IsControlled())
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, a_rHero.GetControllingPlayer());
}

bool CKHkPushStack::IsTeamCalled() const
{
    return m_ui32Flags & (k_TwoHigh | k_ThreeHigh) &&
           (m_bPressedAgain || (m_pGrabRequest && m_pGrabRequest != m_pHero));
}

// --- The friends come

u32 CKHkPushStack::CountNeeded() const
{
    return m_eLift == Lift::TwoUp || m_eLift == Lift::FarOver ? 2 : 1;
}

void CKHkPushStack::SetLiftSide(const CKVector3& a_vWay)
{
    const f32 aside = DotVector3(a_vWay, m_RigPlace.right);
    m_Move.m_eSide = std::abs(aside) < 0.5f ? k_Ahead : aside > 0.0f ? k_ToX : k_FromX;
}

CKGrpPushStack::Spot CKHkPushStack::GetHandle(std::size_t a_Helper) const
{
    if (m_Move.m_eSide == (a_Helper == 0 ? k_FromX : k_ToX)) // it would go over him
        return Group::k_HandleC;
    return a_Helper == 0 ? Group::k_HandleA : Group::k_HandleB;
}

CKVector3 CKHkPushStack::ChooseLiftWay() const
{
    CKVector3 vWay = ChooseWay();
    if (vWay == CKVector3())
        vWay = m_vLiftWay;
    return vWay == CKVector3() || DotVector3(vWay, m_RigPlace.at) < -0.5f ? m_RigPlace.at : vWay;
}

void CKHkPushStack::PlanLift(const CKVector3& a_vWay)
{
    m_Move = {.m_vWay = a_vWay};
    m_vLiftWay = a_vWay;
    SetLiftSide(m_vLiftWay);
    m_eLift = JudgeLift(m_Move.m_vWay, m_Move.m_vGoal);
    if (m_eLift != Lift::None)
        m_Move.m_pOnto = FindLiftTarget(m_Move.m_vGoal);
    const CKVector3 vHero = GetHeroPlace().position;
    m_eLift == Lift::None ? HoldCells({GetFoot(), vHero}) : HoldCells({GetFoot(), vHero, m_Move.m_vGoal});
    ReleaseHelpers();
    if (m_eLift != Lift::None)
        CallFriends();
}

// Whoever isn't driven by a player comes, or says that he can't.
void CKHkPushStack::CallFriends()
{
    u32 count = 0;
    const auto apFriends = CKGrpHeroBase::Get()->GetOtherHeroes();
    for (CKHeroAccess* pFriend : apFriends)
    {
        if (count == m_aHelpers.size() || !pFriend->CanAttachTo(*this, CKHeroAccess::k_AttachUnlessBusy) ||
            !TakeHelper(*pFriend))
            continue;
        bool bStuck = false;
        pFriend->UpdateOwnerPathMove(&bStuck);
        Speak(*pFriend, bStuck ? k_ui32CantHelpLine : k_ui32ComesLine);
        ++count;
    }
    for (const CKHeroAccess* pFriend : apFriends)
        if (count < CountNeeded() && pFriend->GetOwner() != this && pFriend->GetHeroIndex() < k_ui32ComesLine)
            Speak(*pFriend, k_ui32CantHelpLine);
}

std::size_t CKHkPushStack::FindHandle(const CKHeroAccess& a_rHero) const
{
    std::size_t best = m_aHelpers.size();
    f32 nearest = std::numeric_limits<f32>::max();
    for (std::size_t i = 0; i < m_aHelpers.size(); ++i)
    {
        const CKVector3 vPlace = m_pGroup->GetSpot(GetHandle(i), *m_pHero).position;
        const f32 distance = DistanceXZ(vPlace, a_rHero.GetPosition());
        if (!m_aHelpers[i].m_pHero && distance < nearest && IsRoomAt(vPlace))
        {
            nearest = distance;
            best = i;
        }
    }
    return best;
}

bool CKHkPushStack::TakeHelper(CKHeroAccess& a_rHero)
{
    constexpr f32 k_fPatience = 1.5f; // of a player, who has only a few steps to go
    const std::size_t best = FindHandle(a_rHero);
    if (best == m_aHelpers.size() || !a_rHero.m_pNode || !m_pGroup->Claim(*this, a_rHero))
        return false;
    if (!a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
    {
        m_pGroup->Release(*this, a_rHero);
        return false;
    }
    m_aHelpers[best] = {.m_pHero = &a_rHero};
    a_rHero.SetMovementOwnerDriven(true);
    if (!a_rHero.IsControlled())
        a_rHero.SetContactStepDisabled(true);
    const CKMatrix place = m_pGroup->GetSpot(GetHandle(best), *m_pHero);
    a_rHero.StartOwnerPathMove(place.position, place.at, a_rHero.IsControlled() ? k_fPatience : 0.0f, true);
    return true;
}

void CKHkPushStack::ReleaseHelper(Helper& a_rHelper)
{
    CKHeroAccess* pHero = std::exchange(a_rHelper, {}).m_pHero;
    if (!pHero)
        return;
    m_pGroup->Release(*this, *pHero);
    if (pHero->GetOwner() == this)
        pHero->DetachFromOwner();
}

void CKHkPushStack::ReleaseHelpers()
{
    for (Helper& rHelper : m_aHelpers)
        ReleaseHelper(rHelper);
}

// A friend stays. Whoever has a player lets go of the button, and goes.
bool CKHkPushStack::HasLeft(const Helper& a_rHelper) const
{
    CKHeroAccess* pHero = a_rHelper.m_pHero;
    return pHero && (pHero->GetOwner() != this || (pHero->IsControlled() && pHero->GetHitHeldTime() == 0.0f &&
                                                   pHero->GetInputStickAmount() >= m_ui8StickThreshold));
}

// True: he has hold of his handle.
bool CKHkPushStack::AdvanceHelper(std::size_t a_Helper, f32 a_fSeconds)
{
    constexpr f32 k_fReaches = 0.8f;
    Helper& rHelper = m_aHelpers[a_Helper];
    CKHeroAccess* pHero = rHelper.m_pHero;
    if (!pHero)
        return false;
    if (HasLeft(rHelper))
    {
        ReleaseHelper(rHelper);
        return false;
    }
    const CKMatrix place = m_pGroup->GetSpot(GetHandle(a_Helper), *m_pHero);
    if (!pHero->IsAnimationOwnerDriven())
    {
        if (!pHero->UpdateOwnerPathMove() && DistanceXZ(pHero->GetPosition(), place.position) > k_fReaches)
            return false; // from there, he needn't find a way
        rHelper.m_Reach.Start(*pHero);
        pHero->PlayOwnerAnimation(m_pGroup->GetHeroClip(*pHero, Group::k_BraceClip), CAnimBlendDriver::k_FromFrozenPose,
                                  0.2f);
    }
    pHero->AdvanceOwnerAnimationTime(a_fSeconds);
    rHelper.m_bReady = rHelper.m_Reach.Advance(*pHero, place, a_fSeconds) || rHelper.m_bReady;
    return rHelper.m_bReady;
}

void CKHkPushStack::CallOut(const CKHeroAccess& a_rHero) const
{
    CKSound* pCall = GetListItem(m_pGroup->m_pSounds, a_rHero.GetHeroIndex());
    if (!pCall)
        return;
    pCall->SetPosition(a_rHero.GetPosition());
    if (!pCall->IsPlaying())
    {
        pCall->SetLoop(true);
        pCall->Play();
    }
}

void CKHkPushStack::StopCalls() const
{
    for (u32 slot = 0; slot < m_pGroup->m_apHeroRigs.size(); ++slot)
        if (CKSound* pCall = GetListItem(m_pGroup->m_pSounds, slot))
            pCall->Stop(false);
}

u8 CKHkPushStack::StateGatherTeam(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    constexpr f32 k_fTimeToTurn = 1.0f;
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_GatherTeam);
    if (a_ePhase == CKStatePhase::Leave)
    {
        HideIcons();
        m_fStateTimer = 0.0f;
        StopCalls();
        if (a_ui8Other != k_TeamPush)
            ReleaseHelpers();
        return k_GatherTeam;
    }
    if (!m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlanLift(ChooseLiftWay());
        m_fStateTimer = m_ui32Flags & k_CallTurns ? k_fTimeToTurn : 0.0f;
        PlayHeroClip(Group::k_BraceClip);
        m_aEvents[k_CallEvent].Send(this);
        for (const Helper& rHelper : m_aHelpers)
            if (rHelper.m_pHero && CountNeeded() == 2)
                m_aEvents[k_TwoNeededEvent].Send(this);
        return k_GatherTeam;
    }
    if (WantsToLetGo())
    {
        ReleaseHero();
        return k_Idle;
    }
    const f32 seconds = a_pTimer->FrameTime();
    m_pHero->AdvanceOwnerAnimationTime(seconds);
    if (const CKVector3 vWay = ChooseLiftWay(); m_fStateTimer > 0.0f && vWay != m_Move.m_vWay)
        PlanLift(vWay);
    if (m_eLift == Lift::None)
        return k_Ready; // nobody could lift it there
    m_fStateTimer = std::max(m_fStateTimer - seconds, 0.0f);
    AskToTap(*m_pHero);
    PointOut(m_Move.m_vGoal);
    m_pLiftTarget = m_Move.m_pOnto;
    CallOut(*m_pHero);

    // Another player takes a handle like a friend.
    OfferHandles();
    if (m_pGrabRequest && m_pGrabRequest != m_pHero)
    {
        const auto isFriend = [](const Helper& a_rHelper)
        { return a_rHelper.m_pHero && !a_rHelper.m_pHero->IsControlled(); };
        if (const auto found = std::ranges::find_if(m_aHelpers, isFriend); found != m_aHelpers.end())
            ReleaseHelper(*found);
        TakeHelper(*std::exchange(m_pGrabRequest, nullptr));
    }
    u32 ready = 0;
    for (std::size_t i = 0; i < m_aHelpers.size(); ++i)
        if (AdvanceHelper(i, seconds))
        {
            CallOut(*m_aHelpers[i].m_pHero);
            ++ready;
        }
    return m_fStateTimer == 0.0f && m_eLift != Lift::None && ready >= CountNeeded() ? k_TeamPush : k_GatherTeam;
}

// --- Up it goes

CKHeroAccess& CKHkPushStack::GetTapper() const
{
    for (const Helper& rHelper : m_aHelpers)
        if (rHelper.m_pHero && rHelper.m_pHero->IsControlled())
            return *rHelper.m_pHero;
    return *m_pHero;
}

bool CKHkPushStack::IsTapped(const CKHeroAccess& a_rHero) const
{
    CKInputBlockSequential* pTaps =
        Pages().m_pSrvInput ? Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Pump + a_rHero.GetControllingPlayer())
                            : nullptr;
    if (pTaps && !pTaps->IsActive())
        pTaps->Activate();
    return pTaps && pTaps->HasSucceeded() && !CKGrpHeroBase::Get()->IsInputLocked();
}

void CKHkPushStack::BeginLift()
{
    static constexpr u32 k_aui32HolderClips[] = {24, 24, 26, 27}; // by side
    static constexpr u32 k_aaaui32HelperClips[4][2][2] = {
        {{27, 29}, {26, 28}}, {{27, 29}, {26, 28}}, {{24, 25}, {27, 29}}, {{26, 28}, {24, 25}}};
    const u32 two = CountNeeded() - 1;
    const u32 column = m_Move.m_eSide == k_FromX ? 1 : m_Move.m_eSide == k_ToX ? 2 : 0;
    SetRig(Group::k_TeamRig + 2 * column + two, 0.0f);
    PlayHeroClip(k_aui32HolderClips[m_Move.m_eSide]);
    for (std::size_t i = 0; i < m_aHelpers.size(); ++i)
        if (CKHeroAccess* pHelper = m_aHelpers[i].m_pHero; pHelper && !m_aHelpers[i].m_bReady)
            ReleaseHelper(m_aHelpers[i]);
        else if (pHelper)
            pHelper->PlayOwnerAnimation(m_pGroup->GetHeroClip(*pHelper, k_aaaui32HelperClips[m_Move.m_eSide][i][two]),
                                        CAnimBlendDriver::k_FromFrozenPose, 0.2f);
    m_Profile = {m_fTeamMoveSpeed, m_fTeamMoveRate, 0.0f};
    m_fTeamProgress = 0.0f;
}

bool CKHkPushStack::GoesUp() const
{
    return m_eLift == Lift::OneUp || m_eLift == Lift::TwoUp;
}

f32 CKHkPushStack::GetPlayersPart() const
{
    return GetRigDuration() * m_fTeamPressGain;
}

CKHeroAccess* CKHkPushStack::GetHeroBehind() const
{
    return m_Move.m_eSide == k_Ahead ? m_pHero : m_aHelpers[m_Move.m_eSide == k_ToX ? 0 : 1].m_pHero;
}

// Whoever lifts it up from behind goes with it, to where it stood.
void CKHkPushStack::MoveTeam()
{
    constexpr f32 k_fGoes = 0.5f, k_fIsThere = 0.9f; // of the time
    const f32 share = Confine((m_fRigTime / GetRigDuration() - k_fGoes) / (k_fIsThere - k_fGoes), 0.0f, 1.0f);
    const CKVector3 vAhead = m_Move.m_vWay * (CKPFCellGrid::GetCellSize() * share * share * (3.0f - 2.0f * share));
    const auto move = [&](CKHeroAccess& a_rHero, CKMatrix a_Place)
    {
        a_rHero.SetOwnerAnimationTime(m_fRigTime);
        if (GoesUp() && &a_rHero == GetHeroBehind())
            SetMatrixPosition(a_Place, a_Place.position + vAhead);
        a_rHero.m_pNode->SetModellingMatrix(a_Place);
    };
    MoveWithRig();
    move(*m_pHero, GetHeroPlace());
    for (std::size_t i = 0; i < m_aHelpers.size(); ++i)
        if (CKHeroAccess* pHelper = m_aHelpers[i].m_pHero)
            move(*pHelper, m_pGroup->GetSpot(GetHandle(i), *m_pHero));
}

u8 CKHkPushStack::StateTeamPush(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fHelps = 0.75f; // a tap of the other player
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_TeamPush);
    if (a_ePhase == CKStatePhase::Leave)
    {
        HideIcons();
        return k_TeamPush;
    }
    if (!m_pHero)
        return k_Fall;
    if (a_ePhase == CKStatePhase::Enter)
    {
        BeginLift();
        return k_TeamPush;
    }
    const f32 seconds = a_pTimer->FrameTime(), duration = GetRigDuration();
    for (Helper& rHelper : m_aHelpers)
        if (HasLeft(rHelper) && (m_fRigTime == 0.0f || rHelper.m_pHero->GetOwner() != this))
        {
            ReleaseHelper(rHelper);
            if (m_fRigTime == 0.0f)
                return k_GatherTeam;
        }
    if (m_fRigTime >= duration * (GoesUp() ? 1.0f : m_fTeamEndRatio))
        return EndLift();
    const f32 own = GetPlayersPart();
    if (m_fRigTime >= own)
    {
        m_fRigTime = std::min(m_fRigTime + seconds, duration);
        HideIcons();
        MoveTeam();
        return k_TeamPush;
    }
    if (m_fRigTime == 0.0f && m_pHero->GetInputDirection() == CKVector3())
        m_fLetGoTime = 0.0f; // he needn't hurry with the first tap
    const auto holds = [](const Helper& a_rHelper) { return a_rHelper.m_pHero != nullptr; };
    if (WantsToLetGo() || std::ranges::none_of(m_aHelpers, holds))
    {
        LoseHero();
        return k_Fall;
    }
    AskToTap(*m_pHero);
    PointOut(m_Move.m_vGoal);
    f32 taps = m_pHero->IsControlled() && IsTapped(*m_pHero) ? 1.0f : 0.0f;
    if (const CKHeroAccess& rOther = GetTapper(); &rOther != m_pHero)
    {
        AskToTap(rOther);
        taps += IsTapped(rOther) ? k_fHelps : 0.0f;
    }
    if (taps > 0.0f)
    {
        m_Profile.current = 0.0f;
        m_fTeamProgress += taps * own / f32(std::max<u8>(m_ui8TeamDivisor, 1));
    }
    else
        m_fTeamProgress -= ApproachValue(m_Profile, seconds) * seconds;
    m_fTeamProgress = Confine(m_fTeamProgress, 0.0f, duration);
    m_fRigTime = std::min(m_fRigTime + seconds * m_fTeamClipRate, m_fTeamProgress);
    MoveTeam();
    return k_TeamPush;
}

u8 CKHkPushStack::EndLift()
{
    const Event eEvent = m_eLift == Lift::TwoUp   ? k_LiftedTwoEvent
                         : m_eLift == Lift::OneUp ? k_LiftedOneEvent
                                                  : k_TeamMovedEvent;
    const CKVector3 vGoal = m_Move.m_vGoal, vStart = m_RigPlace.position;
    if (CKHeroAccess* pBehind = GetHeroBehind(); pBehind && GoesUp())
        pBehind->CutNextClip();
    ReleaseHero();
    PlaceUpright({vGoal.x, std::max(vGoal.y, GetFoot().y), vGoal.z});
    m_aEvents[eEvent].Send(this);
    if (Settle())
        return k_Idle;
    m_bSlidesBack = m_eLift == Lift::SlidesBack;
    m_Move.m_vGoal = vStart;
    return k_Fall;
}
