#include "enemies/CKHkMovableCharacter.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "enemies/CKPathStepCpnt.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/CKBonusData.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKFlaggedPath.h"
#include "render/NodeAlpha.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKPFCellGrid.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkMovableCharacter> s_Descriptor;

void CKCharacterValues::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fStart, m_fMoveSpeed, m_fAcceleration, m_fTurnRate, m_fLegMinimum, m_fLegMaximum, m_fWanderAngle,
                 m_fPauseChance, m_fPauseMinimum, m_fPauseMaximum, m_fRunSpeed, m_fRunAcceleration, m_fRepelDistance,
                 m_fRadius);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fFadeTime, m_fSpinSpeed, m_fScale, m_fShadowFadeTime);
    a_rIo.Fields(m_fNoticeDistance, m_fGiveUpDistance, m_fStopDistance, m_fRoamDistance, m_fWatchTime, m_fReturnTime,
                 m_fWatchTurnRate, m_fApproachSpeed, m_fApproachAcceleration, m_fGroundReach, m_fStepHeight,
                 m_afClipSpeeds, m_fSpeechDistance, m_fPromptDistance);
}

void CKHkMovableCharacter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8MoveMode, m_ui32Behaviour, m_vPlacementLow, m_vPlacementHigh, m_vStartPosition, m_Values,
                 m_pAnimations, m_pSounds, m_pVolume, m_pShadow, m_Area.minimum, m_Area.maximum);
    a_rIo.Counted<u16>(m_aRepellers);
    a_rIo.Fields(m_pPath, m_pPathSteps, m_pSpeech, m_evOnAnimationEnd, m_evOnWalkCycle, m_evOnDestroyed, m_PathFinding,
                 m_pDestroyEffect, m_pBonus, m_pPromptIcon);
}

void CKHkMovableCharacter::Set(u32 a_ui32Flags, bool a_bOn)
{
    m_Run.m_ui32Flags = a_bOn ? m_Run.m_ui32Flags | a_ui32Flags : m_Run.m_ui32Flags & ~a_ui32Flags;
}

// --- What he is told and asked

i32 CKHkMovableCharacter::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const bool bOn = a_rPayload.GetValue().m_ui32 != 0;
    switch (a_ui16Message)
    {
    case k_MsgGetTargetPoint:
    case k_MsgCanBeTargeted:
        if (!Has(k_CanBeAimedAt) || !IsPresent())
            return k_Refused;
        if (auto* pCount = a_rPayload.GetRecord<CKAimCount>())
            pCount->m_ui8Count = 1;
        else if (!a_rPayload.GetRecord<CKAimRequest>())
            return k_BadPayload;
        return k_Handled;
    case k_MsgShow:
        Show(bOn, m_Values.m_fFadeTime);
        return k_Handled;
    case k_MsgShowNow:
        Show(bOn, 0.0f);
        return k_Handled;
    case k_MsgGoOn:
        GoOn();
        return k_Handled;
    case k_MsgGoToStart:
        m_Run.m_fPathDistance = 0.0f;
        m_Run.m_ui8PassedSteps = m_Run.m_ui8ReleasedSteps = 0;
        Set(k_IsPausing | k_WillPause | k_GoesBack, false);
        PlaceOnPath();
        return k_Handled;
    case k_MsgHideUnseen:
        Set(k_HidesUnseen);
        return k_Handled;
    case k_MsgShadowOn:
    case k_MsgShadowOff:
        FadeShadow(a_ui16Message == k_MsgShadowOn);
        return k_Handled;
    case k_MsgKeepBonus:
        Set(k_HasBonus | k_DropsBonus, false);
        return k_Handled;
    default:
        return k_NotHandled;
    }
}

i32 CKHkMovableCharacter::ApplyState(const CKStateRecord& a_rState)
{
    const bool bWasFrozen = std::exchange(m_bFrozen, a_rState.m_ui32Value != 0);
    if (m_bFrozen != bWasFrozen && !IsDormant())
        OnLevelRestart();
    return 1;
}

i32 CKHkMovableCharacter::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsShown)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkMovableCharacter::IsShown>();
    return 0;
}

// Scenes ask for it, and take care of it as long as they hold him.
CKShadowCasterInfo* CKHkMovableCharacter::GetComponent(CKFullClassId a_FullId)
{
    if (a_FullId != CKShadowCpnt::k_FullClassId)
        return Super::GetComponent(a_FullId);
    if (Is(k_CastsShadow) && IsPresent() && !IsDead() && !IsDormant())
        Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowInfo);
    return &m_ShadowInfo;
}

// --- When he begins and ends

void CKHkMovableCharacter::Activate()
{
    if (!m_pNode)
        return;
    m_ShadowInfo.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
    m_ui8FullShadow = m_pShadow ? m_pShadow->m_Colour.a : 0;
    m_pShownIcon = nullptr;
    AttachSoundsToNode(m_pSounds, m_pNode);
    if (m_pVolume)
        m_pNode->AddChild(*m_pVolume);
    OnLevelRestart();
}

void CKHkMovableCharacter::Deactivate()
{
    m_States.SwitchTo(k_ui8NoState);
    OnDeath();
    if (m_pVolume && m_pVolume->m_pParent)
        m_pVolume->m_pParent->RemoveChild(*m_pVolume);
    if (m_pShadow)
        m_pShadow->m_Colour.a = m_ui8FullShadow;
}

void CKHkMovableCharacter::OnLevelRestart()
{
    if (IsDormant() || !m_pNode)
        return;
    if (m_bFrozen)
        Vanish();
    else
        Restart();
}

void CKHkMovableCharacter::OnLevelStop()
{
    m_PathFinding.Stop();
    m_PathFinding.m_ui32Result = 0;
    m_pShownIcon = nullptr;
}

void CKHkMovableCharacter::OnDeath()
{
    Quieten();
    RemoveShadow();
    SetSolid(false);
}

void CKHkMovableCharacter::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    if (m_Run.m_pToucher && m_Run.m_pToucher->m_ui32Sector == a_ui32Sector)
        m_Run.m_pToucher = nullptr;
}

// A scene may have him: he is seen, and his shadow with him.
void CKHkMovableCharacter::OnHold()
{
    Quieten();
}

void CKHkMovableCharacter::Restart()
{
    m_States.SwitchTo(k_ui8NoState); // what he was doing ends where he is
    OnDeath();
    m_Run = {};
    m_Run.m_eGait = m_Run.m_ePlayingGait = m_Values.m_fMoveSpeed != 0.0f ? k_Walk : k_Stand;
    Set(k_CastsShadow, Has(k_HasShadow));
    if (m_pShadow)
        m_pShadow->m_Colour.a = m_ui8FullShadow;

    constexpr f32 k_fReach = 0.25f;
    const f32 reach = std::min(k_fReach, CKPFCellGrid::GetHalfCellSize());
    m_PathFinding.Stop();
    m_PathFinding.m_fReachSq = reach * reach;
    m_PathFinding.m_Passability = {.m_ui32Flags = CKPFPassability::k_AvoidsBlocked | 1, .m_fWidth = 0.5f};
    m_PathFinding.m_Passability.SetMoves(CKPFPassability::k_Walk);

    PlaceInitially();
    PickTarget(GetForward());
    SetAlpha(1.0f);
    m_pNode->SetHidden(Has(k_BeginsHidden));
    SetSolid(IsShown());
    if (CAnimatedNode* pFigure = GetFigure(); pFigure && Has(k_PlaysClips) && m_pAnimations)
        pFigure->SetAnimationNow(m_pAnimations->GetEntry(m_Run.m_eGait), ChooseClipStart());
    m_States.SwitchTo(k_WandersOnGround);
}

void CKHkMovableCharacter::PlaceInitially()
{
    if (m_pPath)
    {
        m_Run.m_fPathDistance = std::clamp(m_Values.m_fStart, 0.0f, std::max(m_pPath->GetLength(), 0.0f));
        return PlaceOnPath();
    }
    constexpr f32 k_fAnywhere = 1000.0f, k_fLeastReach = 0.2f;
    CKVector3 vPlace = m_vStartPosition;
    if (Has(k_OnGround))
        FindGround(vPlace, IsFree() ? k_fAnywhere : std::max(k_fLeastReach, m_vPlacementHigh.y - m_vPlacementLow.y));
    m_pNode->SetPosition(vPlace);
    Face({-std::sin(m_Values.m_fStart), 0.0f, std::cos(m_Values.m_fStart)});
    ApplyScale();
}

void CKHkMovableCharacter::Quieten()
{
    for (u32 i = 0; i < k_SoundCount; ++i)
        StopListSound(m_pSounds, i);
    HidePrompt();
}

void CKHkMovableCharacter::SetSolid(bool a_bOn)
{
    if (a_bOn && Has(k_MindsTouch | k_SolidWhenShown))
        Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
    else
        Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
}

// --- Seen and not seen

bool CKHkMovableCharacter::IsShown() const
{
    return m_pNode && !(m_pNode->m_ui32Flags & CSGLeaf::k_Hidden);
}

void CKHkMovableCharacter::Vanish()
{
    Show(false, 0.0f);
}

// In the middle of a fade he goes back the way he came.
void CKHkMovableCharacter::Show(bool a_bShown, f32 a_fFadeTime)
{
    f32& rfLeft = m_Run.m_fFadeLeft;
    if (a_bShown != IsPresent())
        rfLeft = rfLeft > 0.0f ? m_Values.m_fFadeTime - rfLeft : a_fFadeTime;
    rfLeft = std::clamp(rfLeft, 0.0f, std::max(a_fFadeTime, 0.0f));
    Set(k_FadesOut, !a_bShown);
    if (!a_bShown)
        OnDeath();
    else
    {
        Set(k_HidesUnseen, false);
        SetSolid(true);
    }
    if (rfLeft == 0.0f)
        return EndFade();
    if (m_pNode && !IsShown())
        SetAlpha(0.0f);
    if (m_pNode)
        m_pNode->SetHidden(false);
}

void CKHkMovableCharacter::EndFade()
{
    if (!m_pNode)
        return;
    SetAlpha(Is(k_FadesOut) ? 0.0f : 1.0f);
    m_pNode->SetHidden(Is(k_FadesOut));
}

void CKHkMovableCharacter::UpdateFade(f32 a_fFrameTime)
{
    if (m_Run.m_fFadeLeft <= 0.0f)
        return;
    m_Run.m_fFadeLeft = std::max(m_Run.m_fFadeLeft - a_fFrameTime, 0.0f);
    const f32 share = m_Run.m_fFadeLeft / m_Values.m_fFadeTime;
    SetAlpha(Is(k_FadesOut) ? share : 1.0f - share);
    if (m_Run.m_fFadeLeft == 0.0f)
        EndFade();
}

// With all that he carries.
void CKHkMovableCharacter::SetAlpha(f32 a_fShare)
{
    const u8 ui8Alpha = static_cast<u8>(255.0f * std::clamp(a_fShare, 0.0f, 1.0f));
    SetChildrenAlpha(m_pNode, ui8Alpha);
    if (const CAnimatedNode* pFigure = GetFigure())
        for (CSGLeaf* pCarried = pFigure->m_pFirstBoneChild; pCarried; pCarried = pCarried->m_pNextSibling)
            SetChildrenAlpha(CastTo<CNode>(pCarried), ui8Alpha);
}

void CKHkMovableCharacter::FadeShadow(bool a_bOn)
{
    if (!m_pShadow || a_bOn == (Is(k_CastsShadow) && m_Run.m_fShadowFade >= 0.0f))
        return;
    const f32 time = std::max(m_Values.m_fShadowFadeTime, 0.0f);
    m_Run.m_fShadowFade = a_bOn ? time : -time;
    Set(k_CastsShadow, a_bOn || time > 0.0f);
    m_pShadow->m_Colour.a = a_bOn == (time > 0.0f) ? 0 : m_ui8FullShadow;
}

// Where it lies is for its service to find.
void CKHkMovableCharacter::UpdateShadow(f32 a_fFrameTime)
{
    f32& rfLeft = m_Run.m_fShadowFade;
    if (m_pShadow && rfLeft != 0.0f)
    {
        const bool bGoes = rfLeft < 0.0f;
        rfLeft = MoveTowards(rfLeft, 0.0f, a_fFrameTime);
        const f32 share = std::abs(rfLeft) / m_Values.m_fShadowFadeTime;
        m_pShadow->m_Colour.a = static_cast<u8>(f32(m_ui8FullShadow) * (bGoes ? share : 1.0f - share));
        if (bGoes && rfLeft == 0.0f)
            Set(k_CastsShadow, false);
    }
    if (Is(k_CastsShadow) && IsPresent())
        Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowInfo);
    else
        RemoveShadow();
}

void CKHkMovableCharacter::RemoveShadow()
{
    if (m_ShadowInfo.m_bRegistered)
        Pages().m_pSrvShadow->RemoveCaster(m_ShadowInfo);
}
