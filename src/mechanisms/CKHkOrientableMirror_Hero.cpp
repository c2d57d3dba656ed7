#include "mechanisms/CKHkOrientableMirror.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraSector.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHeroMoves.h"
#include "input/CKInputActions.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKGroundProbe.h"

#include <algorithm>

// He walks to the crank, turns it, and lets go.

const CKHkOrientableMirror::Handler CKHkOrientableMirror::k_aStates[5] = {
    &CKHkOrientableMirror::StateIdle, &CKHkOrientableMirror::StateApproach, &CKHkOrientableMirror::StateGrab,
    &CKHkOrientableMirror::StateRelease, &CKHkOrientableMirror::StateOperate};

void CKHkOrientableMirror::TakeHero(CKHeroAccess& a_rHero)
{
    if (!CanTurn(a_rHero) || !a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
        return;
    m_pHero = &a_rHero;
    ShowUseIcon(nullptr);
    if (m_pSekensLauncher)
        m_pSekensLauncher->PlaySekens(0);
    m_StateSwitch.SwitchTo(k_Approach);
}

// His model comes back from the crank before the crank goes.
void CKHkOrientableMirror::ReleaseHero()
{
    m_bAligned = m_bSnapPending = false;
    SetCamera(false);
    CKHeroAccess* pHero = std::exchange(m_pHero, nullptr);
    if (!pHero)
        return;
    ReturnModel(*pHero);
    if (pHero->GetOwner() == this)
        pHero->DetachFromOwner();
}

// Whoever hangs from the crank stands where he steps down.
void CKHkOrientableMirror::PutDown()
{
    const bool bHangs = m_pHero && m_pHero->GetOwner() == this && m_StateSwitch.m_ui8Current >= k_Grab;
    CKVector3 vStand;
    if (!bHangs || !m_pStandHotSpot || !m_pStandHotSpot->GetWorldPosition(vStand))
        return;
    FindStandGround();
    ReturnModel(*m_pHero);
    m_pHero->m_pNode->SetPosition(vStand + k_vWorldUp * m_fGroundOffset);
}

void CKHkOrientableMirror::SetCamera(bool a_bOn)
{
    if (m_pCameraSector)
        m_pCameraSector->SetActive(a_bOn);
}

bool CKHkOrientableMirror::CanTurn(const CKHeroAccess& a_rHero) const
{
    return m_pNode && m_pPanNode && m_pTiltNode && a_rHero.m_pNode &&
           GetListItem(m_ppGrabHotSpots, a_rHero.GetHeroIndex());
}

CSGHotSpot& CKHkOrientableMirror::GetGrabHotSpot() const
{
    return *m_ppGrabHotSpots[m_pHero->GetHeroIndex()];
}

const gfx::Clip* CKHkOrientableMirror::GetHeroClip(HeroClip a_eClip) const
{
    const CAnimationDictionary* pClips = GetListItem(m_ppHeroAnims, m_pHero->GetHeroIndex());
    return pClips ? pClips->GetAnimation(a_eClip, 0) : nullptr;
}

void CKHkOrientableMirror::PlayHeroClip(HeroClip a_eClip)
{
    constexpr f32 k_fFade = 0.2f;
    const gfx::Clip* pClip = GetHeroClip(a_eClip);
    if (pClip && m_pHero->GetAnimation() != pClip)
        m_pHero->PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromRunningClip, k_fFade);
}

u8 CKHkOrientableMirror::StateIdle(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        ReleaseHero();
    else if (a_ePhase == CKStatePhase::Update)
        OfferToHeroes();
    return k_Idle;
}

u8 CKHkOrientableMirror::StateApproach(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fLongest = 3.0f;
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        CKMatrix place = m_pNode->GetWorldMatrix();
        if (m_pStandHotSpot)
            m_pStandHotSpot->GetWorldMatrix(place);
        m_bHopping = false;
        m_pHero->SetMovementOwnerDriven(true);
        m_pHero->StartOwnerPathMove(place.position, -place.at, k_fLongest, true);
        return k_Approach;
    }
    if (m_bHopping && m_pHero->IsOwnerTrajectoryRunning())
        return k_Approach;
    if (m_bHopping)
        return m_pHero->GetOwnerTrajectoryValue() >= 1.0f ? k_Grab : k_Idle; // somebody has put him elsewhere
    CKVector3 vSpot = m_pNode->GetWorldPosition();
    GetGrabHotSpot().GetWorldPosition(vSpot);
    const bool bNear = !m_pHero->IsInAir() && IsWithinDistanceXZ(m_pHero->GetPosition(), vSpot, m_fUseRadius);
    bool bStuck = false;
    if (bNear || m_pHero->UpdateOwnerPathMove(&bStuck))
        HopOn();
    return bStuck && !m_bHopping ? k_Idle : k_Approach;
}

void CKHkOrientableMirror::HopOn()
{
    constexpr f32 k_fArc = 1.0f, k_fSeconds = 0.4f, k_fTurnsFrom = 0.0f;
    CKMatrix spot = m_pNode->GetWorldMatrix();
    GetGrabHotSpot().GetWorldMatrix(spot);
    const CKVector3 vStart = m_pHero->GetPosition();
    CKHeroTrajectory way;
    way.m_avPoints = {vStart, MixVector3(vStart, spot.position, 0.25f) + k_vWorldUp * k_fArc,
                      MixVector3(vStart, spot.position, 0.75f) + k_vWorldUp * k_fArc, spot.position};
    way.m_vEndDirection = spot.at;
    way.m_fDuration = k_fSeconds;
    way.m_fTurnStart = k_fTurnsFrom;
    way.m_bJump = true;
    m_pHero->SetWallsIgnored(true);
    m_pHero->SetContactStepDisabled(true);
    m_pHero->StartOwnerTrajectory(way);
    m_bHopping = true;
}

u8 CKHkOrientableMirror::StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fFade = 0.2f;
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_pHero->SetOwnerSpeed(0.0f);
        m_pHero->SetWantedSpeed(0.0f);
        m_pHero->SetAnimationOwnerDriven(true);
        m_pHero->SetPlacementOwnerDriven(true);
        GetGrabHotSpot().AttachNode(*m_pHero->m_pNode);
        m_pHero->PlayOwnerAnimation(GetHeroClip(k_GrabClip), CAnimBlendDriver::k_FromRunningClip, k_fFade);
        m_GrabEvents.Send(this);
        return k_Grab;
    }
    if (m_pHero->IsAnimationEnding(a_pTimer->FrameTime()))
        return k_Operate;
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    return k_Grab;
}

u8 CKHkOrientableMirror::StateOperate(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
    {
        SetCamera(false);
        m_bSnapPending = false;
        if (m_bResetOnRelease)
            m_Pan.m_Angle.target = m_Tilt.m_Angle.target = 0.0f;
        return k_Operate;
    }
    if (!m_pHero)
        return k_Idle;
    SetCamera(m_pHero->IsControlled());
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bCrankBackwards = false;
        m_LeftBehind = {};
        PlayHeroClip(k_HoldClip);
        return k_Operate;
    }
    if (m_LeftBehind.Update(*m_pHero, m_pNode->GetWorldPosition()))
        return k_Release;
    const f32 seconds = a_pTimer->FrameTime();
    if (m_pHero->IsControlled() && !CKGrpHeroBase::Get()->IsInputLocked())
    {
        if (m_pHero->IsHitPressed()) // also out of the picture
        {
            m_pHero->ConsumeHit();
            return k_Release;
        }
        ReadTurnInput(seconds);
        if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, m_pHero->GetControllingPlayer());
    }
    AnimateCrank(seconds);
    return k_Operate;
}

// Once the mirror has come to rest, he steps down.
u8 CKHkOrientableMirror::StateRelease(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fSinks = 1.0f; // metres a second
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_ReleaseEvents.Send(this);
        return k_Release;
    }
    if (!m_pHero)
        return k_Idle;
    const gfx::Clip* pClip = GetHeroClip(k_LetGoClip);
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_pHero->SetOwnerAnimationNow(GetHeroClip(k_HoldClip));
        return k_Release;
    }
    const f32 seconds = a_pTimer->FrameTime();
    const bool bRests = m_fMaxTurnSpeed <= 0.0f || (m_Pan.HasArrived() && m_Tilt.HasArrived());
    if (bRests && !pClip)
        return k_Idle;
    if (bRests && m_pHero->GetAnimation() != pClip)
        StepDown();
    else if (bRests)
    {
        if (m_pHero->IsAnimationEnding(seconds))
            return k_Idle;
        CNode& rModel = *m_pHero->m_pNode;
        const CKVector3& v = rModel.GetPosition();
        rModel.SetPosition({v.x, MoveTowards(v.y, m_fGroundOffset, seconds * k_fSinks), v.z});
    }
    m_pHero->AdvanceOwnerAnimationTime(seconds);
    return k_Release;
}

// The clip takes him from the crank to where he stands then.
void CKHkOrientableMirror::StepDown()
{
    m_pHero->SetOwnerAnimationNow(GetHeroClip(k_LetGoClip));
    CNode& rModel = *m_pHero->m_pNode;
    if (m_pStandHotSpot && m_pStandHotSpot->AttachNode(rModel))
        rModel.RotateInPlace(k_vWorldUp, 180.0f);
    FindStandGround();
}

void CKHkOrientableMirror::FindStandGround()
{
    m_fGroundOffset = 0.0f;
    CKVector3 vStand;
    if (!m_pStandHotSpot || !m_pStandHotSpot->GetWorldPosition(vStand))
        return;
    CKVector3 vGround = vStand;
    if (CKGroundHit hit; ProbeGround(hit, vGround))
        m_fGroundOffset = vGround.y - vStand.y;
}

// --- To whoever stands behind it

void CKHkOrientableMirror::OfferToHeroes()
{
    constexpr f32 k_fSideways = 0.38268343f, k_fStep = 0.5f;
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pGame || !pTeam)
        return;
    const CKMatrix& rHere = m_pNode->GetWorldMatrix();
    const CKHeroAccess* pFirst = nullptr;
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
    {
        const CKVector3 vOffset = pHero->GetPosition() - rHere.position;
        if (!CanTurn(*pHero) || !pHero->m_pNode->IsInPicture() || DotVector3(vOffset, rHere.at) >= k_fSideways ||
            LengthVector3(FlattenXZ(vOffset)) > m_fUseRadius || std::abs(vOffset.y) > k_fStep)
            continue;
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, pHero->GetControllingPlayer());
        if (!pFirst)
            pFirst = pHero;
    }
    ShowUseIcon(pFirst);
}

// With his button; null: nobody is there.
void CKHkOrientableMirror::ShowUseIcon(const CKHeroAccess* a_pWho)
{
    if (!a_pWho)
    {
        if (CKInputIconNodeFx* pIcon = std::exchange(m_pIconFx, nullptr))
            pIcon->Release(this);
        return;
    }
    if (!m_pIconFx)
        m_pIconFx = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconFxData, this);
    if (!m_pIconFx)
        return;
    m_pIconFx->m_ui32Player = a_pWho->GetControllingPlayer();
    m_pIconFx->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}
