#include "events/CKSrvDetect.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKDetectedMovable.h"
#include "events/CKDetectorBase.h"
#include "events/CKSectorDetector.h"

static const CKClassDescriptor<CKSrvDetect> s_Descriptor;

CKSrvDetect::CKSrvDetect()
{
    m_ui32Priority = k_ServiceZones;
    Pages().m_pSrvDetect = this;
}

CKSrvDetect::~CKSrvDetect()
{
    Pages().m_pSrvDetect = nullptr;
}

void CKSrvDetect::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apFollowed);
    std::erase(m_apFollowed, nullptr); // a damaged file
}

// Also those of sectors that are away.
template <class Function>
void CKSrvDetect::ForEachDetector(Function a_Function) const
{
    for (const CKSector* pSector : Pages().m_pLevel->m_apSectors)
        if (pSector && pSector->m_pDetectors)
            for (CKDetectorBase* pDetector : pSector->m_pDetectors->m_apDetectors)
                a_Function(*pDetector);
}

void CKSrvDetect::Notify(u32 a_ui32Kind)
{
    ForEachDetector([=](CKDetectorBase& a_rDetector) { a_rDetector.Notify(a_ui32Kind); });
}

void CKSrvDetect::BeginAnew()
{
    ForEachDetector([](CKDetectorBase& a_rDetector) { a_rDetector.BeginAnew(); });
    for (CKDetectedMovable* pFollowed : m_apFollowed)
        pFollowed->RefreshPositions();
}

void CKSrvDetect::NotePlaced(const CSGLeaf& a_rNode)
{
    for (CKDetectedMovable* pFollowed : m_apFollowed)
        pFollowed->NotePlaced(a_rNode);
}

void CKSrvDetect::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    for (CKDetectedMovable* pFollowed : m_apFollowed)
        pFollowed->EnableSector(a_ui32Sector);
}

void CKSrvDetect::OnSectorUnloaded(u32 a_ui32Sector)
{
    for (CKDetectedMovable* pFollowed : m_apFollowed)
        pFollowed->DisableSector(a_ui32Sector);
}

void CKSrvDetect::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* pSector = rLevel.GetNextLoadedSector(nullptr); pSector;
         pSector = rLevel.GetNextLoadedSector(pSector))
        if (pSector->m_pDetectors)
            for (CKDetectorBase* pDetector : pSector->m_pDetectors->m_apDetectors)
                if ((pDetector->m_ui32Flags & CKDetectorBase::k_AskedByOwner) == 0)
                    pDetector->Evaluate();
    for (CKDetectedMovable* pFollowed : m_apFollowed)
        pFollowed->RefreshPositions();
}
