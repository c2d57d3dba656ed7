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
#include "mechanisms/CKHkLightRay.h"
#include "render/CAnimBlendDriver.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>

// He walks to the crank, turns it, and lets go.

const CKHkOrientableMirror::Handler CKHkOrientableMirror::k_aStates[5] = {
    &CKHkOrientableMirror::StateIdle, &CKHkOrientableMirror::StateApproach, &CKHkOrientableMirror::StateGrab,
    &CKHkOrientableMirror::StateRelease, &CKHkOrientableMirror::StateOperate};

void CKHkOrientableMirror::TakeHero(CKHeroAccess& a_rHero)
{
    if (!a_rHero.AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
        return;
    m_pHero = &a_rHero;
    ShowUseIcon(false);
    if (m_pSekensLauncher)
        m_pSekensLauncher->PlaySekens(0);
    m_StateSwitch.SwitchTo(k_Approach);
}

void CKHkOrientableMirror::ReleaseHero()
{
    m_bAligned = false;
    SetCamera(false);
    if (CKHeroAccess* pHero = std::exchange(m_pHero, nullptr); pHero && pHero->GetOwner() == this)
        pHero->DetachFromOwner();
}

void CKHkOrientableMirror::SetCamera(bool a_bOn)
{
    if (m_pCameraSector)
        m_pCameraSector->SetActive(a_bOn);
}

void CKHkOrientableMirror::PlayHeroClip(HeroClip a_eClip)
{
    constexpr f32 k_fFade = 0.2f;
    const u8 slot = m_pHero->GetHeroIndex();
    const CAnimationDictionary* pClips = slot < m_ppHeroAnims.size() ? m_ppHeroAnims[slot] : nullptr;
    const gfx::Clip* pClip = pClips ? pClips->GetAnimation(a_eClip, 0) : nullptr;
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
    if (a_ePhase == CKStatePhase::Update)
        return m_pHero->UpdateOwnerPathMove() ? k_Grab : k_Approach;
    const u8 slot = m_pHero->GetHeroIndex();
    const CSGHotSpot* pSpot =
        slot < m_ppGrabHotSpots.size() && m_ppGrabHotSpots[slot] ? m_ppGrabHotSpots[slot] : m_pStandHotSpot;
    CKMatrix place = m_pNode->GetWorldMatrix();
    if (pSpot)
        pSpot->GetWorldMatrix(place);
    m_pHero->SetMovementOwnerDriven(true);
    m_pHero->StartOwnerPathMove(place.position, -place.at, k_fLongest, true);
    return k_Approach;
}

u8 CKHkOrientableMirror::StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave || !m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_pHero->SetOwnerSpeed(0.0f);
        m_pHero->SetWantedSpeed(0.0f);
        m_pHero->SetAnimationOwnerDriven(true);
        PlayHeroClip(k_GrabClip);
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
        if (m_bResetOnRelease)
            m_fPan = m_fTilt = 0.0f;
        return k_Operate;
    }
    if (!m_pHero)
        return k_Idle;
    SetCamera(m_pHero->IsControlled());
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayHeroClip(k_HoldClip);
        return k_Operate;
    }
    if (m_pHero->IsControlled() && !CKGrpHeroBase::Get()->IsInputLocked())
    {
        if (m_pHero->IsHitPressed()) // also out of the picture
        {
            m_pHero->ConsumeHit();
            return k_Release;
        }
        ReadTurnInput(a_pTimer->FrameTime());
        if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, m_pHero->GetControllingPlayer());
    }
    AnimateCrank(a_pTimer->FrameTime());
    return k_Operate;
}

u8 CKHkOrientableMirror::StateRelease(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
    {
        m_ReleaseEvents.Send(this);
        return k_Release;
    }
    if (!m_pHero)
        return k_Idle;
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayHeroClip(k_LetGoClip);
        return k_Release;
    }
    if (m_pHero->IsAnimationEnding(a_pTimer->FrameTime()))
        return k_Idle;
    m_pHero->AdvanceOwnerAnimationTime(a_pTimer->FrameTime());
    return k_Release;
}

// --- The stick turns it as it turns a view: slowly at first, and where the light meets something.

void CKHkOrientableMirror::ReadTurnInput(f32 a_fSeconds)
{
    constexpr f32 k_fFull = 255.0f, k_fRamp = 0.7f, k_fWhereItMeets = 0.4f;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const f32 x = m_pHero->GetInputStickX(), y = m_pHero->GetInputStickY();
    m_fTurnTime = x != 0.0f || y != 0.0f ? m_fTurnTime + a_fSeconds : 0.0f;
    f32 force = std::min(m_fTurnTime / k_fRamp, 1.0f);
    if (m_pRay && m_pRay->GetAimedElement())
        force *= k_fWhereItMeets;
    const auto turn = [&](f32& a_rfAngle, f32 a_fStick, f32 a_fRange)
    {
        const f32 dead = m_ui8DeadZone;
        const f32 share = std::clamp((std::abs(a_fStick) - dead) / (k_fFull - dead), 0.0f, 1.0f);
        const f32 speed = a_fStick == 0.0f ? 0.0f : std::lerp(m_fMinStickSpeed, m_fMaxStickSpeed, share * force);
        a_rfAngle =
            std::clamp(a_rfAngle + std::copysign(speed * a_fSeconds, a_fStick), -0.5f * a_fRange, 0.5f * a_fRange);
    };
    turn(m_fPan, pGame && pGame->IsInvertX() ? -x : x, m_fPanRange);
    turn(m_fTilt, pGame && pGame->IsInvertY() ? y : -y, m_fTiltRange);
}

void CKHkOrientableMirror::AnimateCrank(f32 a_fSeconds)
{
    constexpr f32 k_fTurnsPerDegree = 4.0f, k_fLowest = 0.9f, k_fSpread = 0.2f;
    const f32 x = m_pHero->GetInputStickX(), y = m_pHero->GetInputStickY();
    const bool bTurns = m_pHero->IsControlled() && (x != 0.0f || y != 0.0f);
    const HeroClip eClip = !bTurns ? k_HoldClip : std::abs(x) >= std::abs(y) ? k_PanClip : k_TiltClip;
    if (bTurns && m_pHero->IsAnimationEnding(a_fSeconds))
        PlayListSound(m_pSounds, 0, k_fLowest + k_fSpread * RandFraction());
    PlayHeroClip(eClip);
    m_pHero->AdvanceOwnerAnimationTime(a_fSeconds);
    for (const auto& [pCrank, angle] : {std::pair(m_pPanCrankNode, m_fPan), {m_pTiltCrankNode, m_fTilt}})
        if (pCrank)
        {
            const CKVector3 vPlace = pCrank->GetPosition();
            pCrank->SetRotation({0.0f, 0.0f, 1.0f}, angle * k_fTurnsPerDegree);
            pCrank->SetPosition(vPlace);
        }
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
    bool bOffered = false;
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
    {
        const CKVector3 vOffset = pHero->GetPosition() - rHere.position;
        if (!pHero->m_pNode->IsInPicture() || DotVector3(vOffset, rHere.at) >= k_fSideways ||
            LengthVector3(FlattenXZ(vOffset)) > m_fUseRadius || std::abs(vOffset.y) > k_fStep)
            continue;
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, pHero->GetControllingPlayer());
        bOffered = true;
    }
    ShowUseIcon(bOffered);
}

void CKHkOrientableMirror::ShowUseIcon(bool a_bOn)
{
    if (!a_bOn)
    {
        if (CKInputIconNodeFx* pIcon = std::exchange(m_pIconFx, nullptr))
            pIcon->Release(this);
        return;
    }
    if (!m_pIconFx)
        m_pIconFx = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconFxData, this);
    if (m_pIconFx)
        m_pIconFx->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}
