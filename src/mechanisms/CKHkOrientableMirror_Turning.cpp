#include "mechanisms/CKHkOrientableMirror.h"

#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInputActions.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimBlendDriver.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <cmath>

// The stick turns the crank, and the crank the mirror.

void CKHkOrientableMirror::UpdateTurning(f32 a_fSeconds)
{
    const bool bInertia = m_pLightCpnt && m_pLightCpnt->m_bInertia && m_StateSwitch.m_ui8Current != k_Release;
    for (Axis* pAxis : {&m_Tilt, &m_Pan})
    {
        pAxis->m_Angle.speed = bInertia ? GainSpeed(*pAxis, a_fSeconds) : m_fMaxTurnSpeed;
        ApproachValue(pAxis->m_Angle, a_fSeconds);
    }
    PlaceNodes();
}

f32 CKHkOrientableMirror::GainSpeed(Axis& a_rAxis, f32 a_fSeconds) const
{
    f32& rfRamp = a_rAxis.m_fRamp;
    if (a_rAxis.m_Angle.target != 0.0f)
    {
        rfRamp = std::min(rfRamp + a_fSeconds * m_fTurnAccel, m_fMaxTurnSpeed);
        return std::max(rfRamp, 0.0f);
    }
    rfRamp = std::max(rfRamp - a_fSeconds * m_fTurnBrake, -m_fReturnSpeedLimit);
    return std::max(-rfRamp, 0.0f);
}

// In the world, if it stood like that. Light leaves it along `at`, wherever it comes from.
CKMatrix CKHkOrientableMirror::FindMirrorPlace(const Angles& a_rAngles) const
{
    CKMatrix pan = m_PanRest, place = m_TiltRest;
    RotateMatrixInPlace(pan, m_PanRest.up, a_rAngles.m_fPan);
    RotateMatrixInPlace(place, m_TiltRest.right, a_rAngles.m_fTilt);
    ConcatMatrixAfter(place, pan);
    if (m_pPanNode->m_pParent)
        ConcatMatrixAfter(place, m_pPanNode->m_pParent->GetWorldMatrix());
    OrthonormalizeMatrix(place);
    return place;
}

CKHkOrientableMirror::Angles CKHkOrientableMirror::FindAnglesTo(const CKVector3& a_vPoint) const
{
    const CKMatrix ahead = FindMirrorPlace({});
    const CKVector3 vOffset = InverseTransformPoint(ahead, a_vPoint);
    Angles angles = {std::atan2(vOffset.x, vOffset.z) * k_fRadiansToDegrees};
    const CKVector3 v = InverseTransformPoint(FindMirrorPlace(angles), a_vPoint);
    angles.m_fTilt = -std::atan2(v.y, std::hypot(v.x, v.z)) * k_fRadiansToDegrees;
    angles.m_fPan = Confine(angles.m_fPan, -0.5f * m_fPanRange, 0.5f * m_fPanRange);
    angles.m_fTilt = Confine(angles.m_fTilt, -0.5f * m_fTiltRange, 0.5f * m_fTiltRange);
    return angles;
}

void CKHkOrientableMirror::PlaceNodes()
{
    constexpr f32 k_fBefore = 0.2f, k_fAbove = 0.1f;
    m_pPanNode->SetModellingMatrix(m_PanRest);
    m_pPanNode->RotateInPlace(m_PanRest.up, GetPan());
    m_pTiltNode->SetModellingMatrix(m_TiltRest);
    m_pTiltNode->RotateInPlace(m_TiltRest.right, GetTilt());
    m_pTiltNode->UpdateWorldMatrix();
    if (!m_pRay || !m_pRay->m_pNode)
        return;
    CKMatrix place = m_pTiltNode->GetWorldMatrix();
    OrthonormalizeMatrix(place);
    CKVector3 vFrom = place.position + place.at * k_fBefore;
    if (CKMatrix exit; m_pExitHotSpot && m_pExitHotSpot->GetWorldMatrix(exit))
        vFrom = exit.position + exit.up * k_fBefore + k_vWorldUp * k_fAbove;
    PlaceRay(*m_pRay, vFrom, place.at);
}

// --- The stick

bool CKHkOrientableMirror::IsAimFree() const
{
    return !m_pLightCpnt || m_pLightCpnt->m_bFreeAim;
}

void CKHkOrientableMirror::ReadTurnInput(f32 a_fSeconds)
{
    if (IsAimFree())
        return AimFreely(a_fSeconds);
    const Angles wanted = ReadWantedAngles();
    if (m_bSnapPending && IsSnapHeld(wanted))
        return;
    f32 &rfPan = m_Pan.m_Angle.target, &rfTilt = m_Tilt.m_Angle.target;
    if (std::abs(wanted.m_fPan - rfPan) <= m_fRetargetThreshold &&
        std::abs(wanted.m_fTilt - rfTilt) <= m_fRetargetThreshold)
        return;
    rfPan = wanted.m_fPan;
    rfTilt = wanted.m_fTilt;
}

// It turns as a view does.
void CKHkOrientableMirror::AimFreely(f32 a_fSeconds)
{
    constexpr f32 k_fFull = 255.0f;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const f32 x = m_pHero->GetInputStickX(), y = m_pHero->GetInputStickY();
    const auto turn = [&](Axis& a_rAxis, f32 a_fStick, f32 a_fRange)
    {
        const f32 dead = m_ui8DeadZone;
        const f32 share = std::clamp((std::abs(a_fStick) - dead) / std::max(k_fFull - dead, 1.0f), 0.0f, 1.0f);
        const f32 speed = a_fStick == 0.0f ? 0.0f : std::lerp(m_fMinStickSpeed, m_fMaxStickSpeed, share);
        a_rAxis.Set(Confine(a_rAxis.m_Angle.current + std::copysign(speed * a_fSeconds, a_fStick), -0.5f * a_fRange,
                            0.5f * a_fRange));
    };
    turn(m_Pan, pGame && pGame->IsInvertX() ? -x : x, m_fPanRange);
    turn(m_Tilt, pGame && pGame->IsInvertY() ? y : -y, m_fTiltRange);
}

// As far from its middle as the stick is from its own.
CKHkOrientableMirror::Angles CKHkOrientableMirror::ReadWantedAngles() const
{
    constexpr f32 k_fFull = 255.0f;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!pGame)
        return {};
    const u8 player = m_pHero->GetControllingPlayer();
    const auto getShare = [&](GameAction::Id a_ePlus, GameAction::Id a_eMinus)
    {
        f32 plus = pGame->GetPlayerActionState(a_ePlus, player), minus = pGame->GetPlayerActionState(a_eMinus, player);
        f32 most = k_fFull;
        if (!m_pLightCpnt->m_bInertia)
        {
            const f32 deadPlus = pGame->GetPlayerActionFilterLevel(a_ePlus, player),
                      deadMinus = pGame->GetPlayerActionFilterLevel(a_eMinus, player);
            plus = std::max(plus - deadPlus, 0.0f);
            minus = std::max(minus - deadMinus, 0.0f);
            most = std::max(most - (plus >= minus ? deadPlus : deadMinus), 1.0f);
        }
        return std::clamp((plus - minus) / most, -1.0f, 1.0f);
    };
    const f32 tilt = 0.5f * m_fTiltRange * getShare(GameAction::k_Up, GameAction::k_Down);
    return {0.5f * m_fPanRange * getShare(GameAction::k_Left, GameAction::k_Right), pGame->IsInvertY() ? tilt : -tilt};
}

// What the light has met keeps it, until the stick asks for another place, or a while after it was let go.
bool CKHkOrientableMirror::IsSnapHeld(const Angles& a_rWanted)
{
    const CKHkLightBase* pAimed = m_pRay ? m_pRay->GetAimedElement() : nullptr;
    if (!pAimed)
        return false;
    if (a_rWanted.m_fPan != 0.0f || a_rWanted.m_fTilt != 0.0f)
        m_fLastInputTime = GetNow();
    else if (GetNow() - m_fLastInputTime <= m_fSnapHoldTime)
        return true;
    const CKMatrix place = FindMirrorPlace(a_rWanted);
    const CKVector3 vSpot = pAimed->GetAimSpot();
    const CKVector3 vTilt = m_pTiltNode->GetWorldPosition();
    CKVector3 vExit = vTilt;
    if (m_pExitHotSpot)
        m_pExitHotSpot->GetWorldPosition(vExit);
    return IsWithinDistance(place.position + place.at * DistanceVector3(place.position, vSpot), vSpot,
                            pAimed->m_fAimRadius + DistanceVector3(vTilt, vExit));
}

// One round of the crank with each clip.
void CKHkOrientableMirror::AnimateCrank(f32 a_fSeconds)
{
    constexpr f32 k_fLowest = 0.9f, k_fSpread = 0.2f, k_fFullTurn = 360.0f, k_fFade = 0.1f;
    const gfx::Clip *const pPan = GetHeroClip(k_PanClip), *const pTilt = GetHeroClip(k_TiltClip);
    const auto turns = [&] { return m_pHero->GetAnimation() == pPan || m_pHero->GetAnimation() == pTilt; };
    const auto isOver = [&]
    {
        return m_bCrankBackwards ? m_pHero->GetAnimationLocalTime() - a_fSeconds <= 0.0f
                                 : m_pHero->IsAnimationEnding(a_fSeconds);
    };
    if (!turns() || isOver())
    {
        const f32 x = m_pHero->GetInputStickX(), y = m_pHero->GetInputStickY();
        const f32 pan = IsAimFree() ? x : m_Pan.m_Angle.target - GetPan();
        const f32 tilt = IsAimFree() ? -y : m_Tilt.m_Angle.target - GetTilt();
        const bool bPans = IsAimFree() ? x != 0.0f : std::abs(pan) >= std::abs(tilt);
        const f32 way = (bPans ? x : y) == 0.0f ? 0.0f : bPans ? pan : tilt; // it comes round by itself, too
        m_bCrankBackwards = way < 0.0f;
        if (const gfx::Clip* pClip = bPans ? pPan : pTilt; pClip && m_pHero->IsControlled() && way != 0.0f)
        {
            m_pHero->PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromRunningClip, k_fFade,
                                        m_bCrankBackwards ? pClip->m_fDuration : 0.0f);
            PlayListSound(m_pSounds, 0, k_fLowest + k_fSpread * RandFraction());
        }
        else if (turns())
            PlayHeroClip(k_HoldClip);
    }
    m_pHero->AdvanceOwnerAnimationTime(m_bCrankBackwards && turns() ? -a_fSeconds : a_fSeconds);
    const f32 duration = m_pHero->GetAnimationDuration();
    const f32 angle = duration > 0.0f ? m_pHero->GetAnimationLocalTime() / duration * k_fFullTurn : 0.0f;
    const gfx::Clip* pNow = m_pHero->GetAnimation();
    const auto place = [](CNode* a_pCrank, CSGHotSpot* a_pSpot, f32 a_fAngle)
    {
        if (!a_pCrank)
            return;
        if (!a_pSpot || !a_pSpot->AttachNode(*a_pCrank))
            a_pCrank->ResetMatrix();
        a_pCrank->RotateInPlace(a_pCrank->m_Frame.m_Modelling.up, a_fAngle);
    };
    place(m_pPanCrankNode, m_pPanCrankHotSpot, pNow == pPan ? -angle : 0.0f);
    place(m_pTiltCrankNode, m_pTiltCrankHotSpot, pNow == pTilt ? angle : 0.0f);
}
