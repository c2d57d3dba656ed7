#include "mechanisms/push/CKHkPushStackType2.h"

#include "audio/CKSoundList.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkHeroBall.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkPushStackType2> s_Descriptor;

void CKHkPushStackType2::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fCatchDistance, m_fLookYawRange, m_fLookPitchMin, m_fLookPitchMax, m_fOpenHeroOffset, m_fOpenDelay,
                 m_afHit, m_fOpenScale, m_fClosedScale, m_ui8OpenFlags, m_pOpenNode, m_pClosedNode, m_LookBlend,
                 m_pOpenAnimationSet, m_pSwallowFx, m_pStepOnFx, m_pMouthHotSpot, m_pOpenCollisionNode,
                 m_pOpenLinkedObject, m_pAloneHotSpot, m_pStepOnHotSpot, m_pOpenSounds, m_aMouthEvents);
}

void CKHkPushStackType2::AttachSounds(CNode* a_pNode)
{
    Super::AttachSounds(a_pNode);
    AttachSoundsToNode(m_pOpenSounds, a_pNode);
}

i32 CKHkPushStackType2::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const i32 base = Super::HandleMessage(a_ui16Message, a_rPayload);
    switch (a_ui16Message)
    {
    case k_MsgGetAimPointCount:
        if (auto* pCount = a_rPayload.GetRecord<CKAimCount>())
            pCount->m_ui8Count = IsOpen() ? 1 : 0;
        break;
    case k_MsgGetAimPoint: // of a ball that comes from behind, where its mouth will be
        if (auto* pAim = a_rPayload.GetRecord<CKAimRequest>())
        {
            const auto* pBall = CastTo<CKHkHeroBall>(pAim->m_pAsker);
            const CKVector3 vMouth = GetMouth(), vAhead = FlattenXZ(vMouth - GetFoot());
            const bool bBehind = pBall && DotVector3(pBall->GetPosition() - GetFoot(), vAhead) < 0.0f;
            pAim->m_vPoint = bBehind ? vMouth - vAhead * 2.0f : vMouth;
        }
        break;
    case k_MsgKickedAt:
        if (auto* pBall = a_rPayload.GetObject<CKHkHeroBall>())
        {
            m_pIncoming = pBall;
            m_bAloneSpot = !m_pBall ? IsAlone() : m_bAloneSpot;
            pBall->SetAimPoint(GetMouth());
        }
        break;
    case k_MsgGetHit:
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>())
        {
            const auto [brake, speed, up] = m_afHit;
            pHit->m_fSpeed = speed;
            pHit->m_fVerticalSpeed = up;
            pHit->m_fBrakeFactor = brake;
            pHit->m_vSource = GetFoot();
            pHit->m_bForced = true;
        }
        break;
    default:
        return base;
    }
    return CombineMessageResults(base, k_Handled);
}

// --- Its life

void CKHkPushStackType2::BeginAnew()
{
    LetBallGo();
    m_pIncoming = nullptr;
    m_bAloneSpot = false;
    m_fOpenTimer = m_fOpenDelay;
    SetMouth(m_ui8OpenFlags & k_ui8StartsOpen ? Mouth::Open : Mouth::Shut);
}

void CKHkPushStackType2::OnLevelRestart()
{
    Super::OnLevelRestart();
    if (!IsDormant())
        BeginAnew();
}

void CKHkPushStackType2::Activate()
{
    Super::Activate();
    const auto scale = [](CNode* a_pNode, f32 a_fScale)
    {
        if (!a_pNode)
            return;
        CKMatrix place = a_pNode->m_Frame.m_Modelling;
        OrthonormalizeMatrix(place);
        ScaleMatrixAxes(place, a_fScale);
        a_pNode->SetModellingMatrix(place);
    };
    scale(m_pOpenNode, m_fOpenScale);
    scale(m_pClosedNode, m_fClosedScale);
    BeginAnew();
}

void CKHkPushStackType2::Deactivate()
{
    Super::Deactivate();
    BeginAnew();
}

void CKHkPushStackType2::Update(const CKTimer& a_rTimer)
{
    if (m_pNode && m_pGroup && a_rTimer.IsRunning() && !IsHidden() && !m_bToBePlaced)
        UpdateMouth(a_rTimer.FrameTime());
    Super::Update(a_rTimer);
}

// --- Its mouth

void CKHkPushStackType2::SetMouth(Mouth a_eMouth)
{
    m_eMouth = a_eMouth;
    m_fMouthTime = 0.0f;
    if (m_pOpenNode)
        m_pOpenNode->SetHidden(!IsOpen());
    if (m_pClosedNode)
        m_pClosedNode->SetHidden(IsOpen());
    auto* pFollowed = CastTo<CSGMovable>(IsOpen() ? m_pOpenCollisionNode : m_pCollisionNode);
    if (m_pCollisionMesh && pFollowed)
        m_pCollisionMesh->Follow(pFollowed);
    switch (a_eMouth)
    {
    case Mouth::Shut:
        m_fOpenTimer = m_fOpenDelay;
        if (m_pAnimationSet)
            FadeToClip(k_ui32NoticeClip, true);
        break;
    case Mouth::Parts:
    case Mouth::Shuts:
        if (m_pAnimationSet)
            FadeToClip(k_ShutsClip, false);
        if (a_eMouth == Mouth::Parts)
            PlayListSound(m_pOpenSounds, k_OpensSound);
        break;
    case Mouth::Opens:
        PlayOpenClip(k_OpensClip);
        break;
    case Mouth::Open:
        PlayOpenClip(k_GapesClip, RandFraction() * GetOpenClipTime(k_GapesClip));
        break;
    case Mouth::Catches:
        PlayOpenClip(m_bAloneSpot && IsAlone() ? k_CatchesAloneClip : k_CatchesClip);
        break;
    case Mouth::Swallows:
        PlayOpenClip(k_SwallowsClip);
        PlayListSound(m_pOpenSounds, k_SwallowsSound);
        if (m_pSwallowFx)
            m_pSwallowFx->StartBurst(GetMouth());
        break;
    }
}

// Also while nobody looks: what the last picture has shown doesn't count.
void CKHkPushStackType2::UpdateMouth(f32 a_fSeconds)
{
    const State eState = GetState();
    m_fMouthTime += a_fSeconds;
    if (m_pOpenNode && IsOpen())
        m_pOpenNode->AdvanceAnimationTime(a_fSeconds);
    else
        m_LookBlend.Update(a_fSeconds);
    switch (m_eMouth)
    {
    case Mouth::Shut:
        m_fOpenTimer = std::max(m_fOpenTimer - a_fSeconds, 0.0f);
        if (m_fOpenDelay > 0.0f && m_fOpenTimer == 0.0f && !m_pCarrier && (eState == k_Idle || eState == k_Ready))
        {
            SetMouth(Mouth::Parts);
            if (eState == k_Ready)
                m_StateSwitch.SwitchTo(k_Idle); // he still holds on
        }
        else if (eState == k_Idle)
            LookAtNearestHero();
        break;
    case Mouth::Parts:
    case Mouth::Shuts:
    {
        const f32 duration = GetShutTime(), time = std::min(m_fMouthTime, 0.99f * duration);
        CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
        if (pPlayer && PlaysClip(k_ShutsClip))
            pPlayer->m_fTime = m_eMouth == Mouth::Parts ? 0.99f * duration - time : time;
        if (m_fMouthTime < duration)
            break;
        const bool bFed = m_eMouth == Mouth::Shuts;
        SetMouth(bFed ? Mouth::Shut : Mouth::Opens);
        if (bFed)
            m_aMouthEvents[k_FedEvent].Send(this);
        break;
    }
    case Mouth::Opens:
        if (m_fMouthTime < GetOpenClipTime(k_OpensClip))
            break;
        SetMouth(Mouth::Open);
        ThrowOff();
        m_aMouthEvents[k_OpenedEvent].Send(this);
        break;
    case Mouth::Open:
        if (eState == k_Idle || eState == k_Ready || eState == k_Blocked)
            LookForBall();
        break;
    case Mouth::Catches:
        PullBall(a_fSeconds);
        break;
    case Mouth::Swallows:
    {
        const f32 duration = GetOpenClipTime(k_SwallowsClip);
        if (m_fMouthTime < duration)
        {
            HoldBall(1.0f - m_fMouthTime / duration);
            break;
        }
        if (CKHkHeroBall* pBall = m_pBall)
        {
            LetBallGo();
            pBall->SetHidden(true);
        }
        SetMouth(Mouth::Shuts);
        break;
    }
    }
}

void CKHkPushStackType2::ThrowOff()
{
    CKHeroAccess* pHero = m_pHero;
    if (!pHero)
        return;
    ReleaseHero();
    pHero->QueueHit(this);
    if (GetState() != k_Idle)
        m_StateSwitch.SwitchTo(k_Idle);
}

f32 CKHkPushStackType2::GetShutTime() const
{
    const gfx::Clip* pClip = m_pAnimationSet ? m_pAnimationSet->GetEntry(k_ShutsClip) : nullptr;
    return pClip ? pClip->m_fDuration : 0.0f;
}

f32 CKHkPushStackType2::GetOpenClipTime(OpenClip a_eClip) const
{
    const gfx::Clip* pClip = m_pOpenAnimationSet ? m_pOpenAnimationSet->GetEntry(a_eClip) : nullptr;
    return pClip ? pClip->m_fDuration : 0.0f;
}

void CKHkPushStackType2::PlayOpenClip(OpenClip a_eClip, f32 a_fStart)
{
    constexpr f32 k_fFade = 0.2f;
    if (m_pOpenNode && m_pOpenAnimationSet)
        m_pOpenNode->PlayAnimation(m_pOpenAnimationSet->GetEntry(a_eClip), CAnimBlendDriver::k_FromFrozenPose, k_fFade,
                                   a_fStart);
}

// Two clips hold all ways to look, each from one end to the other.
void CKHkPushStackType2::LookAtNearestHero()
{
    constexpr f32 k_fEnd = 0.999f; // there a clip begins again
    const CKGrpHeroBase* pTeam = m_pAnimationSet ? CKGrpHeroBase::Get() : nullptr;
    const auto apHeroes = pTeam ? pTeam->GetAllHeroes() : std::span<CKHeroAccess* const>();
    const auto nearest = std::ranges::min_element(apHeroes, {},
                                                  [this](const CKHeroAccess* a_pHero)
                                                  { return DistanceVector3(a_pHero->GetPosition(), GetFoot()); });
    const gfx::Clip *pAside = m_pAnimationSet ? m_pAnimationSet->GetAnimation(k_LooksAsideClip, 1) : nullptr,
                    *pUp = m_pAnimationSet ? m_pAnimationSet->GetAnimation(k_LooksUpClip, 1) : nullptr;
    if (nearest == apHeroes.end() || !pAside || !pUp)
        return;
    CKVector3 vWay = (*nearest)->GetPosition() - GetFoot();
    NormalizeVector3(vWay);
    const f32 yaw =
        k_fRadiansToDegrees * WrapAngleSigned(HeadingAngle(m_pNode->GetWorldMatrix().at) - HeadingAngle(vWay));
    const f32 pitch = -k_fRadiansToDegrees * std::asin(std::clamp(vWay.y, -1.0f, 1.0f));
    const auto getTime = [k_fEnd](const gfx::Clip& a_rClip, f32 a_fAngle, f32 a_fLow, f32 a_fHigh)
    {
        const f32 share = a_fHigh > a_fLow ? (a_fHigh - a_fAngle) / (a_fHigh - a_fLow) : 0.5f;
        return std::clamp(share, 0.0f, k_fEnd) * a_rClip.m_fDuration;
    };
    m_LookBlend.SetBoth(pAside, pUp, getTime(*pAside, yaw, -m_fLookYawRange, m_fLookYawRange),
                        getTime(*pUp, pitch, m_fLookPitchMin, m_fLookPitchMax), 0.5f);
}

// --- Its food

CKVector3 CKHkPushStackType2::GetMouth() const
{
    CKVector3 vMouth = GetFoot() + k_vWorldUp * (0.5f * m_fBlockHeight);
    const CSGHotSpot* pSpot = m_bAloneSpot && m_pAloneHotSpot ? m_pAloneHotSpot : m_pMouthHotSpot;
    if (pSpot)
        pSpot->GetWorldPosition(vMouth);
    return vMouth;
}

void CKHkPushStackType2::LookForBall()
{
    if (m_pIncoming &&
        (!m_pIncoming->IsInPlay() || m_pIncoming->IsCarried() || !(m_pIncoming->m_ui32Flags & CKHkHeroBall::k_Kicked)))
        m_pIncoming = nullptr;
    m_bAloneSpot = m_bAloneSpot && m_pIncoming;
    const CKVector3 vCentre = m_bAloneSpot ? GetMouth() : GetFoot();
    f32 nearest = m_fCatchDistance;
    if (const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get())
        for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
            if (auto* pBall = CastTo<CKHkHeroBall>(pMeca);
                pBall && DistanceVector3(pBall->GetPosition(), vCentre) < nearest && CanTake(*pBall, vCentre))
            {
                nearest = DistanceVector3(pBall->GetPosition(), vCentre);
                m_pBall = pBall;
            }
    if (!m_pBall)
        return;
    m_pBall->SetCarried(true);
    m_bBallInMouth = false;
    const CKVector3 vWay = m_pBall->GetPosition() - GetFoot();
    const CKVector3 vAxis = std::abs(vWay.x) >= std::abs(vWay.z) ? CKVector3{std::copysign(1.0f, vWay.x), 0, 0}
                                                                 : CKVector3{0, 0, std::copysign(1.0f, vWay.z)};
    m_fTurnFrom = HeadingAngle(m_pNode->m_Frame.m_Modelling.at);
    m_fTurn = IsAlone() ? WrapAngleSigned(HeadingAngle(vAxis) - m_fTurnFrom) : 0.0f;
    ThrowOff();
    SetMouth(Mouth::Catches);
}

// In a column it reaches only what lies before it, or flies.
bool CKHkPushStackType2::CanTake(const CKHkHeroBall& a_rBall, const CKVector3& a_vCentre) const
{
    constexpr f32 k_fRadius = 0.1f, k_fStill = 0.05f;
    const bool bLies = a_rBall.m_ui32Flags & CKHkHeroBall::k_OnGround;
    const bool bLeft = bLies && !a_rBall.IsDribbled() && LengthVector3(a_rBall.GetVelocity()) < k_fStill;
    const CKVector3 vWay = FlattenXZ(a_rBall.GetPosition() - a_vCentre);
    if (!a_rBall.IsInPlay() || a_rBall.IsCarried() || (bLies && m_pBelow) ||
        (bLeft && m_ui8OpenFlags & k_ui8LeavesLyingBalls) ||
        (bLies && !IsAlone() && DotVector3(vWay, m_pNode->GetWorldMatrix().at) <= 0.0f))
        return false;
    const ColumnGone gone(*this);
    MoveStepResult result;
    const CKVector3 vFrom = a_vCentre + k_vWorldUp * k_fRadius;
    return Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fRadius, vFrom, a_rBall.GetPosition()) ==
           MoveStepResult::k_Free;
}

// It turns towards the ball, and has it in the middle of its clip.
void CKHkPushStackType2::PullBall(f32 a_fSeconds)
{
    constexpr f32 k_fShortest = 0.15f;
    const f32 duration = GetOpenClipTime(m_bAloneSpot && IsAlone() ? k_CatchesAloneClip : k_CatchesClip);
    const f32 pull = std::max(0.5f * duration, k_fShortest);
    if (!m_pBall || !m_pBall->IsCarried()) // it has gone with its sector
    {
        m_pBall = nullptr;
        return SetMouth(Mouth::Open);
    }
    if (m_bBallInMouth)
    {
        HoldBall(1.0f);
        if (m_fMouthTime >= duration)
            SetMouth(Mouth::Swallows);
        return;
    }
    const f32 heading = m_fTurnFrom + m_fTurn * std::min(m_fMouthTime / pull, 1.0f);
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    MakeFrameFromUpByRight(place, k_vWorldUp, {std::cos(heading), 0.0f, std::sin(heading)});
    SetMatrixPosition(place, GetFoot());
    PlaceNode(place);
    const f32 left = std::max(pull - m_fMouthTime, 0.0f) + a_fSeconds;
    m_pBall->SetCarriedPosition(MixVector3(m_pBall->GetPosition(), GetMouth(), a_fSeconds / left));
    m_bBallInMouth = m_fMouthTime >= pull;
    if (m_bBallInMouth)
        m_pBall->SetNodePlacedByOther(true);
}

void CKHkPushStackType2::HoldBall(f32 a_fShare)
{
    constexpr f32 k_fSmallest = 0.05f;
    if (!m_pBall || !m_pBall->m_pNode)
        return;
    CKMatrix place = m_pBall->m_pNode->m_Frame.m_Modelling;
    OrthonormalizeMatrix(place);
    ScaleMatrixAxes(place, std::max(a_fShare, k_fSmallest) * m_pBall->GetRadius());
    SetMatrixPosition(place, GetMouth());
    m_pBall->m_pNode->SetModellingMatrix(place);
}

void CKHkPushStackType2::LetBallGo()
{
    CKHkHeroBall* pBall = std::exchange(m_pBall, nullptr);
    if (!pBall)
        return;
    pBall->SetNodePlacedByOther(false);
    pBall->SetCarried(false);
}

// --- What is different from other blocks

u8 CKHkPushStackType2::StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase != CKStatePhase::Update || !IsBusy() || m_fStateTimer > 0.0f || m_pCarrier)
        return Super::StateIdle(a_pTimer, a_ePhase, a_ui8Other);
    HideIcons();
    if (m_pHero)
        m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    return HasLostGround() ? k_Fall : k_Idle;
}

u8 CKHkPushStackType2::StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter && IsOpen())
        m_aMouthEvents[k_OpenTakenEvent].Send(this);
    return Super::StateGrab(a_pTimer, a_ePhase, a_ui8Other);
}

u8 CKHkPushStackType2::StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter && m_eMouth == Mouth::Open)
        PlayOpenClip(m_pAbove ? k_GapesClip : k_OpensClip);
    if (a_ePhase == CKStatePhase::Leave && m_eMouth == Mouth::Open)
        PlayOpenClip(k_GapesClip);
    return Super::StateReady(a_pTimer, a_ePhase, a_ui8Other);
}

u8 CKHkPushStackType2::StateWobble(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    return a_ePhase == CKStatePhase::Update && IsOpen() ? u8(k_Idle)
                                                        : Super::StateWobble(a_pTimer, a_ePhase, a_ui8Other);
}

void CKHkPushStackType2::UpdateOwnAnimation(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8State)
{
    if (m_eMouth == Mouth::Shut)
        Super::UpdateOwnAnimation(a_pTimer, a_ePhase, a_ui8State);
}

void CKHkPushStackType2::AnimateReady(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        FadeToClip(k_HeldClip, true);
}

void CKHkPushStackType2::PlayStepOnSound()
{
    Super::PlayStepOnSound();
    CKVector3 vPlace;
    if (m_pStepOnFx && m_pStepOnHotSpot && m_pStepOnHotSpot->GetWorldPosition(vPlace))
        m_pStepOnFx->StartBurst(vPlace);
}

CKBaseObject* CKHkPushStackType2::GetLinkedObject() const
{
    return IsOpen() && m_pOpenLinkedObject ? m_pOpenLinkedObject : Super::GetLinkedObject();
}

f32 CKHkPushStackType2::GetHeroOffset() const
{
    return Super::GetHeroOffset() + (IsOpen() ? m_fOpenHeroOffset : 0.0f);
}
