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
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkEnemyBase.h"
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
    if (m_aSteps.empty())
        m_aSteps.emplace_back();
    m_aTypeCounters.assign(std::min(ui32Types, k_ui32MostTypes), {});
    m_ui8CurrentStep = 0;
    m_Frame = GetStep().m_StepFrame;
}

void CKGrpSquad::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
}
i32 CKGrpSquad::ApplyState(const CKStateRecord& a_rState)
{
    return 0;
}
i32 CKGrpSquad::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}
i32 CKGrpSquad::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    return Super::BindAction(a_rDescriptor, a_ui32Kind);
}
bool CKGrpSquad::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkEnemyBase>(a_pObject);
}
void CKGrpSquad::Update(const CKTimer& a_rTimer) {}
void CKGrpSquad::OnBirth() {}
void CKGrpSquad::OnDeath() {}
void CKGrpSquad::OnHold() {}
void CKGrpSquad::OnRelease() {}

CKChoreoKey* CKGrpSquad::GetKey() const
{
    return GetStep().m_pChoreography ? GetStep().m_pChoreography->GetCurrentKey() : nullptr;
}

CKGrpFightZone* CKGrpSquad::GetZone() const
{
    return CastTo<CKGrpFightZone>(m_pParentGroup);
}
