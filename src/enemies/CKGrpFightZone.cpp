#include "enemies/CKGrpFightZone.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "engine/CKCoreManager.h"
#include "engine/CKUpdateOrder.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKGrpFightZone> s_Descriptor;

void CKFightZoneType::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pPool, m_ui8TuningIndex, m_i16Max);
}

void CKFightSpawnPoint::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vPosition, m_vDirection, m_ui8Flags);
}

void CKFightArrivalGroup::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vPosition, m_vDirection, m_eAppearance, m_ui8Type, m_ui8Count, m_bAtPlace, m_pSquad);
}

void CKFightTransferRule::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Mode, m_ui8Type, m_ui8Max, m_pSource, m_pDestination);
}

CKGrpFightZone::CKGrpFightZone()
{
    m_ui32Priority = k_GroupFightZones;
}

void CKGrpFightZone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ZoneBox, m_ActivationBox, m_ui32ResourceSet);
    a_rIo.Counted<u32>(m_apSquads);
    a_rIo.Counted<u32>(m_aTypes);
    a_rIo.Fields(m_ui32LevelCount, m_ui32StartLevel);
    a_rIo.Counted<u32>(m_aSpawnPoints);
    a_rIo.Counted<u32>(m_aArrivalGroups);
    a_rIo.Fields(m_i32MaxSpawns);
    a_rIo.Counted<u32>(m_aTransferRules);
    a_rIo.Counted<u32>(m_av3Points);
    a_rIo.Fields(m_bAutoArm, m_StartEvents, m_KillEvents, m_StopEvents, m_HeroEnterEvents, m_HeroLeaveEvents,
                 m_pComponent);
    if (!a_rIo.IsReading())
        return;
    std::erase(m_apSquads, nullptr);
    m_ui32StartLevel = std::min(m_ui32StartLevel, GetLastLevel());
}

void CKGrpFightZone::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
}
i32 CKGrpFightZone::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}
i32 CKGrpFightZone::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    return Super::BindAction(a_rDescriptor, a_ui32Kind);
}
bool CKGrpFightZone::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkEnemyBase>(a_pObject);
}
void CKGrpFightZone::AttachObject(CKBaseObject* a_pSquad) {}
void CKGrpFightZone::DetachObject(CKBaseObject* a_pSquad) {}
void CKGrpFightZone::OnLevelStart() {}
void CKGrpFightZone::Update(const CKTimer& a_rTimer) {}
void CKGrpFightZone::StopRunning() {}
void CKGrpFightZone::OnHold() {}
void CKGrpFightZone::OnRelease() {}

// --- How many may come

bool CKGrpFightZone::IsTypeExhausted(u32 a_ui32Type) const
{
    return a_ui32Type >= m_aTypes.size() || m_aTypes[a_ui32Type].IsExhausted() ||
           (m_i32MaxSpawns >= 0 && m_i32Spawned >= m_i32MaxSpawns);
}

i32 CKGrpFightZone::AddSpawned(u32 a_ui32Type, i32 a_i32Count)
{
    if (a_ui32Type >= m_aTypes.size())
        return 0;
    CKFightZoneType& rType = m_aTypes[a_ui32Type];
    i32 i32Count = std::max(a_i32Count, -i32{rType.m_i16Spawned});
    if (rType.m_i16Max >= 0)
        i32Count = std::min(i32Count, rType.m_i16Max - rType.m_i16Spawned);
    if (m_i32MaxSpawns >= 0)
        i32Count = std::min(i32Count, m_i32MaxSpawns - m_i32Spawned);
    rType.m_i16Spawned = static_cast<i16>(std::min(rType.m_i16Spawned + i32Count, 0x7FFF));
    m_i32Spawned = std::max(m_i32Spawned + i32Count, 0);
    return i32Count;
}
