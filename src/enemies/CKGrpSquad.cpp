#include "enemies/CKGrpSquad.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKChoreography.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKFormationRecord.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKCoreManager.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKGrpSquad> s_Descriptor;

void CKSquadStep::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_StepFrame, m_ui8FollowMode, m_pFollowObject, m_ui8FollowIndex, m_bFaceHero, m_i8SpawnRuleSet,
                 m_ui32Type, m_vLookPoint, m_pLookObject, m_ui8WalkStyle, m_pChoreography, m_bDeadZone, m_fDeadZoneSq);
}

void CKSquadSpawnRule::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Mode, m_ui8Threshold);
    a_rIo.Counted<u32>(m_afDelays);
}

CKGrpSquad::CKGrpSquad()
{
    m_ui32Priority = k_GroupSquads;
}

void CKGrpSquad::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aSteps);
    a_rIo.CountedRecords<u32>(m_aSpawnRuleSets,
                              [](CKBodyIo& a_rRules, CKSquadSpawnRuleSet& a_raSet) { a_rRules.Counted<u32>(a_raSet); });
    a_rIo.Counted<u32>(m_aui8SpawnPointFlags);
    u32 ui32Types = static_cast<u32>(m_aTypeCounters.size());
    a_rIo.Fields(ui32Types, m_MemberKilledEvents, m_KeyElapsedEvents, m_CycleEvents);
    if (!a_rIo.IsReading())
        return;
    m_aTypeCounters.assign(std::min(ui32Types, k_ui32MostTypes), {});
    m_ui8CurrentStep = 0;
    m_Frame = GetStep().m_StepFrame;
}

void CKGrpSquad::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    m_ui8NextStep = 0;
    m_aSpawnTimers.reserve(m_aTypeCounters.size());
    Pages().m_pCoreManager->SetObjectActive(this, false);
}

i32 CKGrpSquad::ApplyState(const CKStateRecord& a_rState)
{
    constexpr u32 k_ui32NextStep = 9;
    if (a_rState.m_ui32Kind != k_ui32NextStep)
        return 0;
    SetNextStep(static_cast<u8>(a_rState.m_ui32Value));
    return 1;
}

i32 CKGrpSquad::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const u32 ui32Value = a_rPayload.GetValue().m_ui32;
    switch (a_ui16Message)
    {
    case k_MsgStartStep:
        StartStep(static_cast<u8>(ui32Value));
        return k_Handled;
    case k_MsgSetNextStep:
        SetNextStep(static_cast<u8>(ui32Value));
        return k_Handled;
    case k_MsgRefill:
        if (!IsDead())
            RequestRefill(ui32Value);
        return k_Handled;
    case k_MsgFillSlots:
        if (!IsDead())
            SpawnForSlots();
        return k_Handled;
    case k_MsgSendAway:
        if (!IsDead())
            ReleaseAllMembers();
        return k_Handled;
    case k_MsgSwitchFightOff:
        Pages().m_pCoreManager->SetObjectActive(this, false);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKGrpSquad::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_IsInStep:
        a_rDescriptor.SetBoolCallback<&CKGrpSquad::IsInStep>();
        return 0;
    case k_TypeTotal:
        a_rDescriptor.SetIntCallback<&CKGrpSquad::GetTypeTotal>();
        return 0;
    case k_Total:
        a_rDescriptor.SetIntCallback<&CKGrpSquad::GetTotal>();
        return 0;
    case k_SlotCount:
        a_rDescriptor.SetIntCallback<&CKGrpSquad::GetSlotCount>();
        return 0;
    case k_HeroDistance:
        a_rDescriptor.SetFloatCallback<&CKGrpSquad::GetHeroDistance>();
        return 0;
    case k_PointDistance:
        a_rDescriptor.SetFloatCallback<&CKGrpSquad::GetPointDistance>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// --- Steps

void CKGrpSquad::OnBirth()
{
    StartStep(m_ui8NextStep);
    ClearCounts();
}

void CKGrpSquad::OnDeath()
{
    StartStep(m_ui8NextStep);
    ReleaseAllMembers();
    ClearCounts();
}

void CKGrpSquad::ClearCounts()
{
    std::ranges::fill(m_aTypeCounters, CKSquadTypeCounter());
    m_aSpawnTimers.clear();
}

void CKGrpSquad::StartStep(u8 a_ui8Step)
{
    if (a_ui8Step >= m_aSteps.size())
        return;
    m_ui8CurrentStep = a_ui8Step;
    m_Frame = GetStep().m_StepFrame;
    if (GetStep().m_pChoreography)
        GetStep().m_pChoreography->Reset();
    ForEachMember([](CKHkEnemyBase& a_rMember)
                  { a_rMember.GetFormationRecord().m_i32Slot = CKFormationRecord::k_i32NoSlot; });
    m_aSpawnTimers.clear();
}

void CKGrpSquad::SetNextStep(u8 a_ui8Step)
{
    if (a_ui8Step < m_aSteps.size())
        m_ui8NextStep = a_ui8Step;
}

// Without any, they stand about where the world begins.
const CKSquadStep& CKGrpSquad::GetStep() const
{
    static const CKSquadStep s_None;
    return m_ui8CurrentStep < m_aSteps.size() ? m_aSteps[m_ui8CurrentStep] : s_None;
}

CKChoreoKey* CKGrpSquad::GetKey() const
{
    return GetStep().m_pChoreography ? GetStep().m_pChoreography->GetCurrentKey() : nullptr;
}

CKGrpFightZone* CKGrpSquad::GetZone() const
{
    return CastTo<CKGrpFightZone>(m_pParentGroup);
}

// --- A frame

void CKGrpSquad::Update(const CKTimer& a_rTimer)
{
    UpdateDeadMembers();
    if (HasPending() || !GetMemberList().IsEmpty())
    {
        UpdateChoreography(a_rTimer);
        MoveFrame();
    }
    SpawnPending();
    UpdateSpawnTimers(a_rTimer);
    ForEachMember([this](CKHkEnemyBase& a_rMember) { PlaceMember(a_rMember); });
}

void CKGrpSquad::UpdateChoreography(const CKTimer& a_rTimer)
{
    CKChoreography* pChoreography = GetStep().m_pChoreography;
    const bool bElapsed = pChoreography && pChoreography->Step(a_rTimer);
    ForEachMember([=](CKHkEnemyBase& a_rMember) { a_rMember.GetFormationRecord().m_bKeyElapsed = bElapsed; });
    if (!bElapsed)
        return;
    const bool bCycle = pChoreography->m_ui8CurrentKey == 0;
    m_KeyElapsedEvents.Send(this);
    if (bCycle)
        m_CycleEvents.Send(this);
}

void CKGrpSquad::MoveFrame()
{
    const CKSquadStep& rStep = GetStep();
    if (rStep.m_ui8FollowMode == 0)
        m_Frame = rStep.m_StepFrame;
    TurnFrame();
    CKMatrix source;
    if (rStep.m_ui8FollowMode != 1 || !GetSourceFrame(source))
        return;
    const f32 distanceSq = LengthSquaredVector3(source.position - m_Frame.position);
    const bool bStays = rStep.m_bDeadZone && distanceSq <= rStep.m_fDeadZoneSq;
    const CKVector3 vPosition = bStays ? m_Frame.position : source.position;
    if (rStep.m_ui32Type == CKSquadStep::k_TurnsLikeSource)
        m_Frame = source;
    SetMatrixPosition(m_Frame, vPosition);
}

bool CKGrpSquad::GetSourceFrame(CKMatrix& a_rFrame) const
{
    const CKSquadStep& rStep = GetStep();
    if (!rStep.m_pFollowObject)
    {
        const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
        return pEnemies && pEnemies->GetHeroFrame(rStep.m_ui8FollowIndex, a_rFrame);
    }
    if (rStep.m_pFollowObject->m_pNode)
        a_rFrame = rStep.m_pFollowObject->m_pNode->GetWorldMatrix();
    return rStep.m_pFollowObject->m_pNode;
}

// About the upright axis only.
void CKGrpSquad::TurnFrame()
{
    CKVector3 vTo = m_Frame.position;
    if (!FindPointToFace(vTo))
        return;
    const CKVector3 vWay = GetLevelWay(m_Frame.position, vTo);
    const CKVector3 vPosition = m_Frame.position;
    if (vWay != CKVector3() && MakeFrameFromAt(m_Frame, vWay, k_vWorldUp))
        SetMatrixPosition(m_Frame, vPosition);
}

bool CKGrpSquad::FindPointToFace(CKVector3& a_rvPoint) const
{
    const CKSquadStep& rStep = GetStep();
    const auto* pHeroes = CKGrpHeroBase::Get();
    switch (rStep.m_ui32Type)
    {
    case CKSquadStep::k_TurnsToHero:
        if (!pHeroes || pHeroes->GetControlledHeroes().empty())
            return false;
        a_rvPoint = pHeroes->GetControlledHeroes().front()->GetGroundPosition();
        return true;
    case CKSquadStep::k_TurnsToPoint:
        a_rvPoint = rStep.m_vLookPoint;
        return true;
    case CKSquadStep::k_TurnsToObject:
        if (!rStep.m_pLookObject || !rStep.m_pLookObject->m_pNode)
            return false;
        a_rvPoint = rStep.m_pLookObject->m_pNode->GetWorldMatrix().position;
        return true;
    case CKSquadStep::k_TurnsToCamera:
        a_rvPoint = Pages().m_pSrvCamera->m_vEye;
        return true;
    case CKSquadStep::k_TurnsToFollower:
    {
        if (!pHeroes || pHeroes->GetOtherHeroes().empty())
            return false;
        const auto getDistance = [this](const CKHeroAccess* a_pHero)
        { return DistanceXZ(a_pHero->GetPosition(), m_Frame.position); };
        a_rvPoint = (*std::ranges::min_element(pHeroes->GetOtherHeroes(), {}, getDistance))->GetPosition();
        return true;
    }
    default:
        return false;
    }
}

// --- What scripts ask

f32 CKGrpSquad::GetHeroDistance() const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || pHeroes->GetControlledHeroes().empty())
        return 0.0f;
    f32 nearest = std::numeric_limits<f32>::max();
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        nearest = std::min(nearest, DistanceXZ(pHero->GetGroundPosition(), m_Frame.position));
    return nearest;
}

f32 CKGrpSquad::GetPointDistance(u32 a_ui32Point) const
{
    const CKGrpFightZone* pZone = GetZone();
    return pZone && a_ui32Point < pZone->m_av3Points.size()
               ? DistanceXZ(pZone->m_av3Points[a_ui32Point], m_Frame.position)
               : 0.0f;
}
