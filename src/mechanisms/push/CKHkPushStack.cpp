#include "mechanisms/push/CKHkPushStack.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "engine/CKSavingManager.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

static const CKClassDescriptor<CKHkPushStack> s_Descriptor;

const CKHkPushStack::Handler CKHkPushStack::k_aStates[k_StateCount] = {
    &CKHkPushStack::StateIdle,    &CKHkPushStack::StateGrab,       &CKHkPushStack::StateReady,
    &CKHkPushStack::StateSlide,   &CKHkPushStack::StateGatherTeam, &CKHkPushStack::StateTeamPush,
    &CKHkPushStack::StateBlocked, &CKHkPushStack::StateStrain,     &CKHkPushStack::StateFall,
    &CKHkPushStack::StateCarried, &CKHkPushStack::StateWobble,     &CKHkPushStack::StateRefuse,
    &CKHkPushStack::StateGlide,
};

void CKHkPushStack::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::LevelState)) // kept for those who read it: here it begins at home in each visit
    {
        CKVector3 vPlace = m_v3CurrentPosition;
        CKHkPushStack* pBelow = m_pBelow;
        a_rIo.Fields(vPlace, pBelow);
    }
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8StickThreshold, m_pPromptSet, m_fAnimationRangeSq, m_fIdleVariantRangeSq, m_fFallSpeed,
                 m_fFallAcceleration, m_fWobbleAmplitude, m_fWobbleRate, m_fWobbleBounce, m_fRigAnimSpeed,
                 m_fPushMoveRate, m_fBlockHeight, m_fTopHeight, m_fTeamEndRatio, m_fTeamPressGain, m_ui8TeamDivisor,
                 m_fTeamClipRate, m_fTeamMoveSpeed, m_fTeamMoveRate, m_fRespawnDelay, m_pGroup, m_pSounds,
                 m_pAnimationSet, m_pCollisionMesh, m_pMoveFx, m_pImpactFx, m_pAppearFx, m_pInitialBelow,
                 m_pCollisionNode, m_pLinkedObject);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_AnimBlend, m_aEvents, m_v3HomePosition, m_v3SolvedPosition, m_v3RightHint, m_pShadow,
                 m_pSekensLauncher);
}

void CKHkPushStack::CheckLinks()
{
    Super::CheckLinks();
    CutRing(this, &CKHkPushStack::m_pInitialBelow);
}

void CKHkPushStack::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_v3CurrentPosition = m_v3HomePosition;
}

void CKHkPushStack::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
    if (a_eSave == CKLoadContext::LevelState)
        Pages().m_pSavingManager->AddObject(this);
}

void CKHkPushStack::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- What it is told and asked

i32 CKHkPushStack::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const i32 base = Super::HandleMessage(a_ui16Message, a_rPayload);
    switch (a_ui16Message)
    {
    case k_MsgCarry:
        if (!m_pCarrier && a_rPayload.GetObject() && (GetState() == k_Idle || GetState() == k_Ready))
        {
            m_pCarrier = a_rPayload.GetObject();
            m_StateSwitch.SwitchTo(k_Carried);
        }
        break;
    case k_MsgPutDown:
        if (a_rPayload.GetObject() == m_pCarrier)
            m_pCarrier = nullptr;
        break;
    case k_MsgHeroGrab:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>(); pHero && pHero->IsControlled())
            m_pGrabRequest = pHero;
        break;
    case k_MsgHeroRelease:
        if (const auto* pHero = a_rPayload.GetObject<CKHeroAccess>(); pHero && pHero == m_pHero)
            LoseHero();
        else
            for (Helper& rHelper : m_aHelpers)
                if (pHero && pHero == rHelper.m_pHero)
                    ReleaseHelper(rHelper);
        break;
    case k_MsgHide:
    case k_MsgShow:
        m_bToldHidden = a_ui16Message == k_MsgHide;
        if (m_pNode && !IsDormant() && IsHidden() != *m_bToldHidden)
        {
            if (m_pHero)
                LoseHero();
            *m_bToldHidden ? Hide() : Show();
            m_bToBePlaced = true; // once it is there again
            if (m_pAbove && IsHidden())
                m_pAbove->LoseSupport();
        }
        break;
    case k_MsgGoHome:
        GoHome();
        break;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pPromptSet)
        {
            const CKLocText* pText = m_pPromptSet->GetText(GetPrompt());
            pPrompt->m_pPrompt = const_cast<CKLocText*>(pText ? pText : m_pPromptSet->GetText(k_HoldPrompt));
        }
        break;
    default:
        return base;
    }
    return CombineMessageResults(base, k_Handled);
}

const CKBaseObject* CKHkPushStack::GetKey() const
{
    return m_Support.m_pMesh;
}

CKHkPushStack::Prompt CKHkPushStack::GetPrompt() const
{
    if (GetState() == k_Idle || !IsHeldByPlayer())
        return k_HoldPrompt;
    return m_vLiftWay != CKVector3() && CountNeeded() == 2 ? k_LiftByThreePrompt : k_LiftPrompt;
}

bool CKHkPushStack::IsHeldByPlayer() const
{
    return m_pHero && m_pHero->IsControlled();
}

i32 CKHkPushStack::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    const u32 number = a_rDescriptor.m_ui32Number;
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (number)
    {
    case k_IsHeldByPlayer:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::IsHeldByPlayer>();
        return 0;
    case k_IsHeld:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::IsHeld>();
        return 0;
    case k_GoesToX:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::Goes<1, 0>>();
        return 0;
    case k_GoesFromX:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::Goes<-1, 0>>();
        return 0;
    case k_GoesToZ:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::Goes<0, 1>>();
        return 0;
    case k_GoesFromZ:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::Goes<0, -1>>();
        return 0;
    case k_CanBeLifted:
        a_rDescriptor.SetBoolCallback<&CKHkPushStack::CanBeLifted>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// When several go home, nobody may find the others where they have been.
void CKHkPushStack::GoHome()
{
    m_bGoesHome = true;
    m_bToldHidden.reset();
    if (IsDormant() || !m_pNode)
        return;
    ReleaseHero();
    if (m_pAbove)
        m_pAbove->StandOn(nullptr);
    StandOn(nullptr);
    if (m_pCollisionMesh)
        m_pCollisionMesh->m_ui16Flags &= u16(~CCollisionMeshBase::k_Enabled);
}

// --- Its life

void CKHkPushStack::Notify(u32)
{
    m_bDone = false;
}

void CKHkPushStack::SetEnabled(bool a_bDone)
{
    m_bDone = a_bDone;
}

void CKHkPushStack::OnLevelStart()
{
    m_pGrabIcon = m_pTeamIcon = nullptr;
    m_pAbove = m_pBelow = nullptr;
    m_bToBePlaced = m_bAtHome = m_bBegins = true;
    m_bGoesHome = false;
    m_bToldHidden.reset();
}

// It stays where the players have left it, unless it is meant to begin anew.
void CKHkPushStack::OnLevelRestart()
{
    m_pGrabIcon = m_pTeamIcon = nullptr; // the restart has taken them back
    m_pGrabRequest = nullptr;
    m_fStateTimer = 0.0f;
    m_bGoesHome = false;
    m_bToBePlaced = m_bBegins = true;
    m_bAtHome = m_ui32Flags & k_HomeAtRestart;
    if (IsDormant() || !m_pNode)
        return;
    ReleaseHero();
    m_bAtHome = m_bAtHome || IsHidden();
    ShowAsTold();
    m_StateSwitch.SwitchTo(k_Idle);
}

void CKHkPushStack::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_pHero = m_pGrabRequest = nullptr;
    m_pCarrier = nullptr;
    m_pStone = nullptr;
    m_aHelpers = {};
    m_Move = {};
    m_fStateTimer = 0.0f;
    m_ui8HeldCells = 0;
    m_bStoodOn = false;
    m_bToBePlaced = true;
    m_ShadowRecord = {};
    if (m_pAnimationSet)
        m_AnimBlend.SetActiveIndex(0);
    ShowAsTold();
}

void CKHkPushStack::Deactivate()
{
    Super::Deactivate();
    if (!m_pNode)
        return;
    ReleaseHero();
    m_StateSwitch.SwitchTo(k_Idle);
    if (m_pShadow && m_ShadowRecord.m_bRegistered && Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(m_ShadowRecord);
    StopListSound(m_pSounds, k_ScrapeSound);
    HideIcons();
    HoldCells({});
    Hide();
}

void CKHkPushStack::OnHold()
{
    if (m_pHero)
        LoseHero();
}

void CKHkPushStack::ShowAsTold()
{
    m_bToldHidden.value_or(m_ui32Flags & (m_bDone ? k_HiddenWhenDone : k_HiddenWhenUndone)) ? Hide() : Show();
}

bool CKHkPushStack::IsHidden() const
{
    return m_pNode && m_pNode->IsHidden();
}

void CKHkPushStack::Hide()
{
    m_pNode->SetHidden(true);
    if (m_pCollisionMesh)
        m_pCollisionMesh->SetEnabled(false);
}

void CKHkPushStack::Show()
{
    m_pNode->SetHidden(false);
    if (m_pCollisionMesh)
        m_pCollisionMesh->SetEnabled(true);
}

// --- Frame by frame

void CKHkPushStack::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pGroup || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    m_pLiftTarget = nullptr;
    if (std::exchange(m_bGoesHome, false))
    {
        m_bDone = false;
        m_bToBePlaced = m_bAtHome = true;
        m_fStateTimer = 0.0f;
        ShowAsTold();
    }
    if (IsHidden() && GetState() == k_Idle && m_fStateTimer == 0.0f)
        return HoldCells({});
    if (std::exchange(m_bToBePlaced, false))
        return PlaceAtStart();

    if (m_pHero && (m_pHero->GetOwner() != this || !m_pHero->IsControlled()))
        LoseHero(); // a friend wouldn't let go by himself
    HearHero(seconds);
    if (m_pGrabRequest && (!m_pGrabRequest->IsControlled() || m_pGrabRequest->GetHitHeldTime() <= 0.0f))
        m_pGrabRequest = nullptr;
    m_StateSwitch.Update(a_rTimer);
    if (m_pAnimationSet)
        m_AnimBlend.Update(seconds);
    if (m_pHero)
        m_pHero->SetWantedDirection(m_RigPlace.at);
    if (m_pShadow && Pages().m_pSrvShadow)
    {
        m_ShadowRecord.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
        m_pBelow ? Pages().m_pSrvShadow->RemoveCaster(m_ShadowRecord)
                 : Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowRecord);
    }
}
