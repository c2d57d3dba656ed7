#include "mechanisms/push/CKHkPushObstacle.h"

#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKFxDataBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKHeroAccess.h"
#include "input/CKVibrationData.h"
#include "mechanisms/push/CKPushGone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKBoxVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <cmath>

static const CKClassDescriptor<CKHkPushObstacle> s_Descriptor;

const CKHkPushObstacle::Handler CKHkPushObstacle::k_aStates[k_StateCount] = {
    &CKHkPushObstacle::StateArrives, &CKHkPushObstacle::StateWaits,   &CKHkPushObstacle::StateMoves,
    &CKHkPushObstacle::StateStrains, &CKHkPushObstacle::StateTopples,
};

void CKHkPushObstacle::Unload()
{
    Super::Unload();
    m_aTeam.clear();
    m_apHeroClips.clear();
    m_aapSpots = {};
}

void CKHkPushObstacle::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    for (const Event eEvent : {k_ArrivedEvent, k_FromXEvent, k_ToXEvent, k_FromZEvent, k_ToZEvent, k_ToppledEvent,
                               k_TopplesEvent, k_ReadyEvent, k_LeftEvent, k_LetGoEvent, k_StrainsEvent})
        a_rIo.Fields(m_aEvents[eEvent]);
    u8 ui8Heroes = u8(m_apHeroClips.size());
    a_rIo.Fields(m_pUpperMesh, m_pMainMesh, m_pFallenMesh, m_pBodyVolume, m_pPushVolume, m_fPushVolumeHeight,
                 ui8Heroes);
    a_rIo.Elements(m_apHeroClips, ui8Heroes);
    a_rIo.Fields(m_pBodyClips, m_pFallenClips, m_pSounds, m_pStandingNode, m_pFallenNode);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_pAnchorNode, m_pMarkerNode);
    for (std::vector<CSGHotSpot*>& rapSpots : m_aapSpots)
        a_rIo.Elements(rapSpots, ui8Heroes);
    a_rIo.Fields(m_pTrailFx, m_pFallDustFx, m_pStrainDustFx, m_pImpactFxData, m_pQuakeLauncher, m_fFallSpread,
                 m_ui8SizeX, m_ui8SizeZ);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fGrabReach, m_fHeight, m_fGroundTolerance, m_fTakePositionTime, m_v3BodyExtents, m_ui8FallSizeX,
                 m_ui8FallSizeZ, m_i8FallOffsetX, m_i8FallOffsetZ, m_ui8StickThreshold, m_fStrainTime);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fArrivalImpactTime, m_fSightRange, m_fToppleImpactTime, m_ui8WhenUndone, m_ui8WhenDone, m_i8DoneX,
                 m_i8DoneZ, m_ui8Options, m_pSekensLauncher, m_pRumble, m_pIconData, m_pPromptSet);
}

void CKHkPushObstacle::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    m_aTeam.reserve(m_apHeroClips.size());
}

void CKHkPushObstacle::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- What it is told and asked

i32 CKHkPushObstacle::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const i32 base = Super::HandleMessage(a_ui16Message, a_rPayload);
    if (!m_pStandingNode)
        return base;
    const auto allow = [&](u32 a_ui32Side)
    {
        const u8 bit = u8(1 << a_ui32Side);
        m_ui8Sides = u8(a_rPayload.GetValue().m_ui32 != 0 ? m_ui8Sides | bit : m_ui8Sides & ~bit);
    };
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>())
            Grab(*pHero);
        break;
    case k_MsgHeroRelease:
        ReleaseTeam();
        break;
    case k_MsgArrive:
        if (GetState() == k_ui8NoState && !IsDormant())
            m_StateSwitch.SwitchTo(k_Arrives);
        break;
    case k_MsgAllowSide0:
        allow(0);
        break;
    case k_MsgAllowSide1:
        allow(1);
        break;
    case k_MsgAllowSide2:
        allow(2);
        break;
    case k_MsgAllowSide3:
        allow(3);
        break;
    case k_MsgBeginUndone:
    case k_MsgBeginDone:
        SetEnabled(a_ui16Message == k_MsgBeginDone);
        if (!IsDormant())
            BeginAnew();
        break;
    case k_MsgHalt:
        m_bHalted = m_bHalted || (HasTeam() && GetState() == k_Moves);
        break;
    case k_MsgGoOn:
        m_bHalted = false;
        break;
    case k_MsgHide:
    case k_MsgShow:
        if (m_bHidden == (a_ui16Message == k_MsgHide) || IsDormant())
            break;
        ReleaseTeam();
        HideIcon();
        StopListSound(m_pSounds, k_MoveSound);
        StopListSound(m_pSounds, k_StrainSound);
        m_bHidden = a_ui16Message == k_MsgHide;
        ShowAs(GetState() == k_ui8NoState && m_bHoldsCells, GetState() != k_ui8NoState && GetState() != k_Arrives);
        break;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pPromptSet)
            pPrompt->m_pPrompt = const_cast<CKLocText*>(m_pPromptSet->GetText(0));
        break;
    default:
        return base;
    }
    return CombineMessageResults(base, k_Handled);
}

i32 CKHkPushObstacle::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_CellsToX:
        a_rDescriptor.SetIntCallback<&CKHkPushObstacle::GetCellX>();
        return 0;
    case k_CellsToZ:
        a_rDescriptor.SetIntCallback<&CKHkPushObstacle::GetCellZ>();
        return 0;
    case k_IsWaiting:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::IsWaiting>();
        return 0;
    case k_IsLocked:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::IsLocked>();
        return 0;
    case k_IsOut:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::IsOut>();
        return 0;
    case k_HasTeam:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::HasTeam>();
        return 0;
    case k_HasHero:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::HasHero<0>>();
        return 0;
    case k_HasHero + 1:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::HasHero<1>>();
        return 0;
    case k_HasHero + 2:
        a_rDescriptor.SetBoolCallback<&CKHkPushObstacle::HasHero<2>>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// --- Its life

void CKHkPushObstacle::OnLevelRestart()
{
    m_pIcon = nullptr; // the restart has taken it back
    m_bHidden = false;
    if (!IsDormant())
        BeginAnew();
}

void CKHkPushObstacle::Activate()
{
    Super::Activate();
    if (!m_pStandingNode)
        return;
    m_pIcon = nullptr;
    m_bHidden = false;
    m_pStandingNode->UpdateWorldMatrix();
    m_v3Start = m_pStandingNode->GetWorldPosition();
    if (m_pBodyVolume)
        m_pBodyVolume->m_fRadius = LengthVector3(m_v3BodyExtents);
    if (auto* pBox = CastTo<CKBoxVolumeBase>(m_pBodyVolume))
        pBox->m_vHalfExtents = m_v3BodyExtents;
    BeginAnew();
}

void CKHkPushObstacle::Deactivate()
{
    Super::Deactivate();
    if (!m_pStandingNode)
        return;
    ReleaseTeam();
    HideIcon();
    StopListSound(m_pSounds, k_MoveSound);
    m_StateSwitch.SwitchTo(k_ui8NoState);
    FreeCells();
    Place(m_v3Start);
    m_bHidden = false;
    ShowAs(false, true);
}

// Where progress has put it.
void CKHkPushObstacle::BeginAnew()
{
    if (!m_pStandingNode)
        return;
    ReleaseTeam();
    HideIcon();
    const u8 situation = m_bDone ? m_ui8WhenDone : m_ui8WhenUndone;
    m_ui8Sides = situation / k_FirstSide & 15;
    m_i8CellX = m_bDone ? m_i8DoneX : i8{0};
    m_i8CellZ = m_bDone ? m_i8DoneZ : i8{0};
    m_bHalted = m_bSteps = m_bChained = false;
    m_fJoinDelay = m_fProgress = 0.0f;
    m_StateSwitch.SwitchTo(k_ui8NoState);
    Place(GetPlace(m_i8CellX, m_i8CellZ));
    if (situation & k_ToArrive)
    {
        PlayBodyClip(k_ArriveClip);
        ShowAs(false, false);
        FreeCells();
    }
    else if (situation & k_Toppled && m_pFallenNode)
    {
        ShowAs(true, true);
        HoldCells(GetFallenBox());
    }
    else
        m_StateSwitch.SwitchTo(k_Waits);
}

void CKHkPushObstacle::Update(const CKTimer& a_rTimer)
{
    if (!m_pStandingNode || m_bHidden || !a_rTimer.IsRunning())
        return;
    if (GetState() == k_ui8NoState)
    {
        auto* pFallen = CastTo<CAnimatedNode>(m_pFallenNode);
        const gfx::Clip* pClip = m_pFallenClips ? m_pFallenClips->GetEntry(0) : nullptr;
        if (pFallen && pClip && pFallen->GetAnimation() != pClip)
            pFallen->SetAnimationNow(pClip);
        else if (pFallen && pClip)
            pFallen->AdvanceAnimationTime(a_rTimer.FrameTime());
        return;
    }
    m_StateSwitch.Update(a_rTimer);
}
