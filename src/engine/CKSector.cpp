#include "engine/CKSector.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKLevel.h"
#include "engine/CKSas.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKSectorDetector.h"
#include "render/CSGSectorRoot.h"
#include "world/CKBeaconKluster.h"
#include "world/CKMeshKluster.h"

static const CKClassDescriptor<CKSector> s_Descriptor;

void CKSector::Unload()
{
    m_pMeshKlusters = nullptr;
    m_pBeaconKlusters = nullptr;
    m_pDetectors = nullptr;
    m_apAirlocks.clear();
}

void CKSector::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_StreamingEvents, m_CurrentEvents, m_pSceneRoot, m_ui16Index, m_ui16Flags);
    if (a_rIo.IsReading())
        SetCurrent(false);
    a_rIo.Counted<u32>(m_apAirlocks);
    a_rIo.Fields(m_pDetectors, m_pBeaconKlusters, m_pMeshKlusters, m_Bounds, m_pLastRef);
}

i32 CKSector::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgRequest:
        Pages().m_pLevel->RequestSector(m_ui16Index, false);
        return 0;
    case k_MsgRequestAndWait:
        Pages().m_pLevel->RequestSectorWithMessage(m_ui16Index);
        return 0;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKSector::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32CurrentValue)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKSector::IsCurrent>();
    return 0;
}

void CKSector::SetCurrent(bool a_bCurrent)
{
    m_ui16Flags = static_cast<u16>(a_bCurrent ? m_ui16Flags | k_Current : m_ui16Flags & ~k_Current);
}

// The last airlock counts first.
i32 CKSector::FindTriggerSector(const CKVector3& a_vPosition) const
{
    for (std::size_t i = m_apAirlocks.size(); i-- > 0;)
    {
        const CKSas* pAirlock = m_apAirlocks[i];
        if (pAirlock && IsPointInBox(pAirlock->m_BoxA, a_vPosition))
            return pAirlock->m_i32SectorA;
        if (pAirlock && IsPointInBox(pAirlock->m_BoxB, a_vPosition))
            return pAirlock->m_i32SectorB;
    }
    return CKLevel::k_i32NoSector;
}

void CKSector::OnLevelStart()
{
    m_ui16Flags = static_cast<u16>((m_ui16Flags | k_NotAnnounced) & ~k_NotRestarted);
}

void CKSector::OnLevelRestart()
{
    if ((m_ui16Flags & k_NotAnnounced) == 0)
        m_ui16Flags |= k_NotRestarted;
}

void CKSector::OnAnnounced()
{
    m_ui16Flags &= static_cast<u16>(~(m_ui16Flags & k_NotAnnounced ? k_NotAnnounced : k_NotRestarted));
}

void CKSector::OnSectorLoadedEarly()
{
    for (CKMeshKluster* pKluster = m_pMeshKlusters; pKluster; pKluster = pKluster->m_pNext)
        pKluster->OnSectorIn();
}

void CKSector::OnSectorUnloadedLate()
{
    for (CKMeshKluster* pKluster = m_pMeshKlusters; pKluster; pKluster = pKluster->m_pNext)
        pKluster->OnSectorOut();
}

void CKSector::UpdateObjects(const CKTimer& a_rTimer)
{
    for (CKMeshKluster* pKluster = m_pMeshKlusters; pKluster; pKluster = pKluster->m_pNext)
        pKluster->Refresh(a_rTimer);
}
