#include "hero/CKHkHeroBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "render/CViewManager.h"
#include "world/CDynamicGround.h"
#include "world/CKSrvCollision.h"

// The movement layer's row in which he hangs from a ledge: what catches it, and all that he does there.

namespace
{
const f32 k_fClearly = std::cos(k_fPi * 0.25f); // of the stick: it points that way and no other

enum GroupEvents : u32
{
    k_TakesHold = 1,
    k_ReachesUp = 2,
    k_LetsGo = 3,
};
} // namespace

bool CKHkHeroBase::CanHang()
{
    const bool bHangs = m_Flags.Has(HeroBehaviour::Hanging);
    // At an edge, ground that slopes down to it may be a little above his feet.
    const bool bStands = !bHangs && !m_Flags.Has(HeroState::InAir);
    if (!m_Options.m_bCanHang || m_eAct == HeroAct::KnockedOut ||
        m_GroundHit.m_ui32Status > (bStands ? CKGroundHit::k_AboveWithin1 : CKGroundHit::k_Below) ||
        m_Flags.HasAny(HeroState::KnockedBack, HeroBehaviour::NoGround, HeroAction::GroundTooHigh))
        return false;
    if ((bHangs && m_vPushA != CKVector3()) || m_Flags.Has(HeroBehaviour::HangEnded))
    {
        m_Flags.Clear(HeroBehaviour::HangEnded);
        return false;
    }
    if ((m_eHang == HeroHang::Still || m_eHang == HeroHang::Shuffle) && m_Flags.Has(HeroAction::GrabPressed))
    {
        m_fLetGoTime = GetNow();
        m_pHeroGroup->SendEventList(k_LetsGo);
        return false;
    }
    if (m_Flags.Has(HeroBehaviour::PushedOff) && DotVector3(m_vDirection, m_ForcedSlide.m_vWantedDirection) < 0.0f)
        return false;
    if (m_fHangStart != k_fNoTime && GetNow() - m_fHangStart > m_fHangTimeLimit && m_eHang != HeroHang::ClimbUp)
        return false;
    if (bHangs && !m_Flags.Has(HeroSystem::LetGo))
        return true;
    if (GetNow() - m_fLetGoTime < m_Tuning.m_fHangRegrabDelay)
        return false;
    return CatchLedge() || IsClimbingDown();
}

// In a fall. Followers don't: nobody would tell them how to go on.
bool CKHkHeroBase::CatchLedge()
{
    if (!IsControlled() || !m_Flags.Has(HeroState::InAir) || m_fVerticalSpeed > 0.0f)
        return false;
    const bool bMarkedOnly = m_Tuning.m_fUnmarkedLedgeTime == 0.0f;
    m_Flags.Set(HeroSystem::MarkedLedgesOnly, bMarkedOnly);
    const auto catchFrom = [&](const CKVector3& a_vBody, const CKVector3& a_vFacing)
    {
        m_vHangFacing = a_vFacing;
        m_vHangPoint = HangPointFromBody(a_vBody, a_vFacing);
        return TryGrabLedge(a_vFacing, m_vHangPoint, m_LedgeHit, bMarkedOnly);
    };
    CKVector3 vFacing;
    CKVector3 vToWall;
    if (FindWallAhead(m_vPosition, m_vDirection, vFacing, &vToWall) && catchFrom(m_vPosition + vToWall, vFacing))
        return true;
    // Who has just swung off a ledge also catches what he passes.
    const CKVector3 vRight = {-m_vDirection.z, 0.0f, m_vDirection.x};
    return m_Flags.Has(HeroSystem::LetGo) && (catchFrom(m_vPosition, vRight) || catchFrom(m_vPosition, -vRight));
}

bool CKHkHeroBase::IsClimbingDown()
{
    const bool bTeetered =
        m_Flags.Has(HeroSystem::EdgeStopOver) && !m_Flags.HasAny(HeroSystem::EdgeRecoil, HeroState::InAir);
    if (!bTeetered && !m_Flags.Has(HeroSystem::HeldAtEdge))
        return false;
    if (StartClimbDown(false))
        return true;
    if (!m_Flags.Has(HeroSystem::AtEdge))
        m_fLastEdgeTime = GetNow(); // from now on he may go over it
    return false;
}

void CKHkHeroBase::MoveHang(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        return BeginHang();
    case CKStatePhase::Update:
        return Hang();
    case CKStatePhase::Leave:
        return EndHang();
    }
}

void CKHkHeroBase::BeginHang()
{
    AskOwnerToRelease();
    TellCameraAirborne(false);
    Pages().m_pSrvCamera->m_ui32Flags |= CKSrvCamera::k_HeroHangs;
    m_fSpeed = m_fVerticalSpeed = 0.0f;

    const bool bClimbsDown = m_Flags.HasAny(HeroSystem::EdgeStopOver, HeroSystem::HeldAtEdge);
    m_eHang = bClimbsDown ? HeroHang::ClimbDown : HeroHang::TakeHold;
    if (!bClimbsDown)
        m_pHeroGroup->SendEventList(k_TakesHold);
    RememberLedgeGround(m_LedgeHit);
    m_fHangEnterTime = GetNow();
    if (m_fHangTimeLimit != 0.0f && m_fHangStart == k_fNoTime)
        m_fHangStart = GetNow();

    m_Flags.Clear(HeroAction::GripRecovers, HeroSystem::LedgeEnds, HeroBehaviour::PushedOff, HeroSystem::LetGo);
    m_Flags.Set(HeroMode::NoNodeOffset);
    m_Flags.Set(HeroSystem::HangSkipsWalls);
    m_Flags.Set(HeroBehaviour::HangBegan);
    m_Flags.Set(HeroBehaviour::Hanging);
}

void CKHkHeroBase::EndHang()
{
    const bool bClimbedUp = m_eHang == HeroHang::ClimbUp;
    const bool bPushedOff = m_Flags.Has(HeroBehaviour::PushedOff);
    if (m_ui8InputSpeedLevel == 0)
        m_vWantedDirection = m_vDirection;
    if (!bClimbedUp && !bPushedOff)
    {
        SetAirborne(false);
        StartJump(false);
    }
    if (m_Flags.Has(HeroState::InAir))
        m_Flags.Set(HeroState::NoMoreJumps);
    if (!bClimbedUp && !bPushedOff && m_eHang != HeroHang::SideStepOff && !m_Flags.Has(HeroSystem::LetGo))
        LetGoOfLedge();
    if (bClimbedUp)
        Land();

    m_Flags.Set(HeroAction::FellOffLedge, m_Flags.Has(HeroState::InAir) && !IsControlled());
    m_Flags.Clear(HeroMode::NoNodeOffset, HeroSystem::HangSkipsWalls, HeroBehaviour::Hanging, HeroSystem::TakesHold,
                  HeroAction::CornerBegan);
    m_Flags.Set(HeroBehaviour::HangEnded);
    if (std::ranges::none_of(m_pHeroGroup->GetAllHeroes(), &CKHeroAccess::IsClimbing))
        Pages().m_pSrvCamera->m_ui32Flags &= ~CKSrvCamera::k_HeroHangs;
    m_eHang = HeroHang::None;
}

void CKHkHeroBase::Hang()
{
    FollowMovingLedge();
    m_Flags.Clear(HeroBehaviour::HandsCorrected);
    m_Flags.Set(HeroSystem::TakesHold, m_Flags.Has(HeroBehaviour::HangBegan) && m_eHang == HeroHang::TakeHold);
    m_Flags.Set(HeroBehaviour::Hanging);
    m_Flags.Set(HeroSystem::MarkedLedgesOnly, GetNow() - m_fHangEnterTime >= m_Tuning.m_fUnmarkedLedgeTime);
    if (m_eHang != HeroHang::SideStep && m_eHang != HeroHang::SideStepOff)
        AimAtWall(m_vHangPoint, m_vHangFacing);

    CKVector3 vMove;
    UpdateHang(ReadHangInput(), vMove);

    m_vHangPoint += vMove;
    if (!TryGrabLedge(m_vHangFacing, m_vHangPoint, m_LedgeHit, m_Flags.Has(HeroSystem::MarkedLedgesOnly)))
    {
        m_Flags.Clear(HeroBehaviour::Hanging);
        m_Flags.Set(HeroAction::FellOffLedge, m_Flags.Has(HeroState::InAir) && !IsControlled());
    }
    PlaceOnLedge(vMove);
    // Whoever was handed over there can't follow; he is brought back once nobody sees him.
    if (!IsControlled() && !m_Flags.Has(HeroBehaviour::ToldToHold))
        m_Flags.Set(HeroBehaviour::Lost);
}

void CKHkHeroBase::FollowMovingLedge()
{
    if (m_pLedgeGround && m_pLedgeGround == m_LedgeHit.m_pMesh)
    {
        m_LedgeHit.GetWorldPoint(m_vHangPoint);
        RotateAboutY(m_vHangFacing, HeadingAngle(m_pLedgeGround->m_CurrentMatrix.right) - m_fLedgeGroundYaw);
    }
    RememberLedgeGround(m_LedgeHit);
}

// Sideways as the player sees the ledge, back as the world has it.
CKHkHeroBase::HangInput CKHkHeroBase::ReadHangInput() const
{
    HangInput input;
    if (m_ui8InputSpeedLevel == 0 || !m_Options.m_bHangMoves)
        return input;
    constexpr f32 k_fNear = 0.1f; // a point further off might be behind the camera
    CKVector2 vHere;
    CKVector2 vRight;
    const CViewManager& rView = *Pages().m_pViewManager;
    rView.ProjectToScreen(m_vHangPoint, vHere, true);
    rView.ProjectToScreen(m_vHangPoint + GetHangSide(true) * k_fNear, vRight, true);
    CKVector3 vAlong = {vRight.x - vHere.x, 0.0f, vRight.y - vHere.y};
    NormalizeVector3(vAlong);
    const f32 left = DotVector3(vAlong, m_vStick); // the stick's x grows to the left, and the picture's y downwards
    const f32 back = -DotVector3(m_vHangFacing, m_vInputDirection);
    input.m_bLeft = left > k_fClearly;
    input.m_bRight = left < -k_fClearly;
    input.m_bBack = back > k_fClearly;
    input.m_bBackWins = input.m_bBack && back > std::abs(left);
    return input;
}

void CKHkHeroBase::UpdateHang(const HangInput& a_rInput, CKVector3& a_rvMove)
{
    const f32 reachTime = GetNow() - m_fReachUpStart;
    switch (m_eHang)
    {
    case HeroHang::TakeHold:
        m_Flags.Set(HeroBehaviour::HandsCorrected, KeepHandsOnLedge(a_rvMove, nullptr));
        m_Flags.Clear(HeroSystem::LedgeEnds);
        if (!m_Flags.HasAny(HeroBehaviour::HandsCorrected, HeroBehaviour::HangBegan))
            m_eHang = HeroHang::Still;
        break;
    case HeroHang::Still:
        return HangStill(a_rInput, a_rvMove);
    case HeroHang::Shuffle:
        return Shuffle(a_rInput, a_rvMove);
    case HeroHang::SideStep:
    case HeroHang::SideStepOff:
        return StepSideways(a_rInput, a_rvMove);
    case HeroHang::OuterCorner:
    case HeroHang::InnerCorner:
        return TurnCorner(a_rInput, a_rvMove);
    case HeroHang::ReachUp:
        if (reachTime >= m_Tuning.m_fReachUpHopDelay && m_Flags.Has(HeroMode::JumpPressed) && FindHigherLedge(false))
            m_eHang = HeroHang::HopUp;
        if (reachTime >= m_Tuning.m_fReachUpTime || m_Flags.HasAny(HeroState::ClipEnds, HeroMode::HitPressed))
            TakeHoldAgain();
        break;
    case HeroHang::HopUp:
        if (!m_Flags.Has(HeroState::ClipEnds))
            break;
        FindHigherLedge(true);
        TakeHoldAgain();
        break;
    case HeroHang::ClimbUp:
        if (m_Flags.Has(HeroState::ClipEnds))
            StandUp();
        break;
    case HeroHang::ClimbDown:
        if (m_Flags.Has(HeroBehaviour::HangBegan) || !m_Flags.Has(HeroState::ClipEnds))
            break;
        StartClimbDown(true);
        TakeHoldAgain();
        break;
    case HeroHang::None:
        break;
    }
}

void CKHkHeroBase::TakeHoldAgain()
{
    m_eHang = HeroHang::TakeHold;
    m_Flags.Set(HeroSystem::TakesHold);
}

// On the top. The row ends with the next frame.
void CKHkHeroBase::StandUp()
{
    m_pCarryGround = m_pLedgeGround;
    m_fCarryGroundYaw = m_fLedgeGroundYaw;
    SetAirborne(false);
    m_Flags.Clear(HeroBehaviour::Hanging);
}

void CKHkHeroBase::HangStill(const HangInput& a_rInput, CKVector3& a_rvMove)
{
    m_Flags.Set(HeroBehaviour::HandsCorrected, KeepHandsOnLedge(a_rvMove, nullptr));
    const bool bSide = a_rInput.m_bLeft || a_rInput.m_bRight;
    const bool bRight = a_rInput.m_bRight;
    const auto isBlocked = [&]
    { return m_Flags.Has(HeroSystem::LedgeEnds) && m_Flags.Has(HeroBehaviour::HangsToRight) == bRight; };
    if (bSide && isBlocked())
    {
        CKVector3 vHand = m_vHangPoint + GetHangSide(bRight) * (2.0f * m_Tuning.m_fCollisionRadius);
        m_Flags.Set(HeroSystem::LedgeEnds, !FindLedgeTop(vHand, m_HangProbeHit, true));
    }

    if (bSide && !isBlocked())
    {
        m_eHang = HeroHang::Shuffle;
        m_fMoveAlongStart = GetNow();
        m_Flags.Set(HeroBehaviour::HangsToRight, bRight);
        m_Flags.Clear(HeroSystem::LedgeEnds);
    }
    else if (m_Flags.Has(HeroMode::JumpPressed))
        JumpFromHang(a_rInput, a_rvMove);
    else if (bSide)
    {
        CKVector3 vTry = GetShuffle(bRight);
        TryCorners(vTry);
    }
}

void CKHkHeroBase::JumpFromHang(const HangInput& a_rInput, const CKVector3& a_vMove)
{
    if (a_rInput.m_bBackWins)
        return PushOffLedge();
    if (a_rInput.m_bLeft || a_rInput.m_bRight)
    {
        if (m_Options.m_bHangSideSteps)
            BeginSideStep(a_vMove, a_rInput.m_bRight);
        else if (a_rInput.m_bBack)
            PushOffLedge();
        return;
    }
    if (m_Options.m_bHangClimbUp && FindStandPoint(nullptr))
    {
        m_eHang = HeroHang::ClimbUp;
        return;
    }
    if (!m_Options.m_bHangClimbUp)
        return;
    m_fReachUpStart = GetNow();
    m_eHang = HeroHang::ReachUp;
    m_pHeroGroup->SendEventList(k_ReachesUp);
}

void CKHkHeroBase::BeginSideStep(const CKVector3& a_vMove, bool a_bToRight)
{
    if (!m_Options.m_bHangSideSteps)
        return;
    m_Flags.Set(HeroBehaviour::HangsToRight, a_bToRight);
    m_fSideStepStart = GetNow();
    m_fSideStepDone = 0.0f;
    m_eHang = ChooseSideStep(a_vMove, a_bToRight);
}

bool CKHkHeroBase::TryCorners(CKVector3& a_rvMove)
{
    const bool bRight = m_Flags.Has(HeroBehaviour::HangsToRight);
    const bool bInner = TryInnerCorner(bRight, false, a_rvMove);
    if (!bInner && !TryOuterCorner(bRight, false, a_rvMove, nullptr))
        return false;
    m_eHang = bInner ? HeroHang::InnerCorner : HeroHang::OuterCorner;
    m_Flags.Set(HeroAction::CornerBegan);
    return true;
}

void CKHkHeroBase::Shuffle(const HangInput& a_rInput, CKVector3& a_rvMove)
{
    if (!a_rInput.m_bLeft && !a_rInput.m_bRight)
    {
        m_eHang = HeroHang::Still;
        return;
    }
    const bool bRight = a_rInput.m_bRight;
    m_Flags.Set(HeroBehaviour::HangsToRight, bRight);
    a_rvMove += GetShuffle(bRight);
    bool bEndToRight = false;
    const bool bCorrected = KeepHandsOnLedge(a_rvMove, &bEndToRight);
    m_Flags.Set(HeroBehaviour::HandsCorrected, bCorrected);
    if (bCorrected && bEndToRight == bRight)
    {
        m_Flags.Set(HeroSystem::LedgeEnds);
        m_eHang = HeroHang::Still;
        return;
    }
    if (TryCorners(a_rvMove) || !m_Flags.Has(HeroMode::JumpPressed))
        return;
    const bool bJustBegan = GetNow() - m_fMoveAlongStart < m_Tuning.m_fMovePushOffWindow;
    if (a_rInput.m_bBack && (bJustBegan || m_Flags.Has(HeroBehaviour::HandsCorrected)))
        PushOffLedge();
    else
        BeginSideStep(a_rvMove, bRight);
}

void CKHkHeroBase::StepSideways(const HangInput& a_rInput, const CKVector3& a_vMove)
{
    const bool bRight = m_Flags.Has(HeroBehaviour::HangsToRight);
    const bool bOver = m_Flags.Has(HeroState::ClipEnds);
    const f32 duration = GetClipDuration();
    const f32 time = GetNow() - m_fSideStepStart;
    ChooseSideStep(a_vMove, bRight); // the wall may move
    m_fSideStepDone = bOver ? m_fSideStepDistance : std::min(time / duration, 1.0f) * m_fSideStepDistance;
    if (m_eHang == HeroHang::SideStepOff)
    {
        if (bOver || time >= m_Tuning.m_fSideDropTime)
            DropOffLedgeSideways(bRight);
        return;
    }
    if (!bOver)
        return;
    SetHangPose(m_vHangPoint + GetHangSide(bRight) * m_fSideStepDone, m_vHangFacing, m_LedgeHit);
    m_fSideStepDone = 0.0f;
    const bool bGoesOn = a_rInput.PointsTo(bRight) && m_fSideStepDistance == m_Tuning.m_fSideStepLength;
    m_eHang = bGoesOn ? HeroHang::Shuffle : HeroHang::Still;
    m_Flags.Clear(HeroSystem::LedgeEnds);
    m_Flags.Set(HeroSystem::TakesHold);
}

void CKHkHeroBase::TurnCorner(const HangInput& a_rInput, CKVector3& a_rvMove)
{
    if (!m_Flags.Has(HeroState::ClipEnds))
        return;
    const bool bRight = m_Flags.Has(HeroBehaviour::HangsToRight);
    const bool bOuter = m_eHang == HeroHang::OuterCorner;
    if (bOuter)
        TryOuterCorner(bRight, true, a_rvMove, nullptr);
    else
        TryInnerCorner(bRight, true, a_rvMove);
    m_eHang = bOuter && a_rInput.PointsTo(bRight) ? HeroHang::Shuffle : HeroHang::Still;
}

// --- Where that puts him

void CKHkHeroBase::PlaceOnLedge(const CKVector3& a_vMove)
{
    const f32 facing = HeadingAngle(m_vHangFacing);
    f32 heading = facing;
    m_vPosition = BodyFromHangPoint(m_vHangPoint, m_vHangFacing);
    switch (m_eHang)
    {
    case HeroHang::SideStep:
    case HeroHang::SideStepOff:
        m_vPosition += GetHangSide(m_Flags.Has(HeroBehaviour::HangsToRight)) * m_fSideStepDone;
        break;
    case HeroHang::OuterCorner:
    case HeroHang::InnerCorner:
        if (m_Flags.Has(HeroAction::CornerBegan))
            m_Flags.Clear(HeroAction::CornerBegan);
        else
            heading += PlaceAtCorner(a_vMove);
        break;
    case HeroHang::ClimbUp:
        FindStandPoint(&m_vPosition);
        break;
    case HeroHang::ClimbDown:
        m_vPosition = m_vHangPoint - m_vHangFacing * m_Tuning.m_fHangReach;
        heading += k_fPi;
        break;
    default:
        break;
    }
    TurnTowards(heading, GetTurnRate());
}

// Answers how far he has turned.
f32 CKHkHeroBase::PlaceAtCorner(const CKVector3& a_vMove)
{
    const bool bRight = m_Flags.Has(HeroBehaviour::HangsToRight);
    const bool bOuter = m_eHang == HeroHang::OuterCorner;
    const f32 duration = GetClipDuration();
    const f32 played = duration > 0.0f ? m_aAnimChannels.front().GetTime() + GetFrameTime() : 0.0f;
    const f32 time = duration > 0.0f ? std::min(played / duration, 1.0f) : 1.0f;
    if (bOuter)
    {
        // First past the wall's end, then along its side.
        const f32 way = 4.0f * m_Tuning.m_fCollisionRadius;
        CKVector3 vMove = a_vMove;
        CKVector3 vEnd;
        TryOuterCorner(bRight, false, vMove, &vEnd);
        m_vPosition = time <= 0.5f ? m_vPosition + GetHangSide(bRight) * (way * time)
                                   : vEnd - m_vHangFacing * (way * (1.0f - time));
    }
    return (bRight == bOuter ? -0.5f : 0.5f) * k_fPi * time;
}

// Some clips carry his model to where he will be, or from where he was. Camera and ear go with it.
void CKHkHeroBase::PlaceView()
{
    CNode* pView = m_pHeroGroup->GetHeroNode(m_ui8HeroIndex);
    if (!pView || m_Flags.Has(HeroMode::Attached))
        return;
    const f32 duration = GetClipDuration();
    const f32 share = duration > 0.0f ? std::min(m_aAnimChannels.front().GetTime() / duration, 1.0f) : 1.0f;
    CKVector3 vAway;
    if (m_eHang == HeroHang::HopUp)
        vAway = k_vWorldUp * (m_Tuning.m_fHigherLedgeStep * share);
    else if (m_eHang == HeroHang::ClimbUp || m_eHang == HeroHang::ClimbDown)
        vAway = (BodyFromHangPoint(m_vHangPoint, m_vHangFacing) - m_vPosition) *
                (m_eHang == HeroHang::ClimbUp ? 1.0f - share : share);
    const CKVector3 vPlace = {0.0f, vAway.y, DotVector3(vAway, m_vDirection)};
    if (vPlace != pView->GetPosition())
        pView->SetPosition(vPlace);
}

f32 CKHkHeroBase::GetClipDuration() const
{
    return m_aAnimChannels.empty() ? 0.0f : m_aAnimChannels.front().GetDuration();
}
