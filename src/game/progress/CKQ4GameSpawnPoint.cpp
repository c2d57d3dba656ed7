#include "game/progress/CKQ4GameSpawnPoint.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/screen/CKHDRFx.h"
#include "world/CKSrvBeacon.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4GameSpawnPoint> s_Descriptor;

static void TransferStart(CKBodyIo& a_rIo, CKHeroStartRecord& a_rStart)
{
    u32 ui32HoldsPosition = a_rStart.m_bHoldsPosition;
    a_rIo.Fields(a_rStart.m_ui8ControlledIndex, a_rStart.m_ui8Player, ui32HoldsPosition, a_rStart.m_bSuspended);
    a_rStart.m_bHoldsPosition = ui32HoldsPosition != 0;
}

void CKQ4GameSpawnPoint::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_bMarkedStart);
}

void CKQ4GameSpawnPoint::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Fields(m_aStartBeacons);
    u8 ui8Count = k_StartCount;
    a_rIo.Fields(ui8Count);
    if (ui8Count > k_StartCount)
        a_rIo.MarkDamaged("has more heroes than can start there");
    for (std::size_t i = std::min<std::size_t>(ui8Count, k_StartCount); i-- > 0;)
        TransferStart(a_rIo, m_aStartRecords[i]);
    a_rIo.Fields(m_pStartObject);
    a_rIo.Unused<u8>();
}

void CKQ4GameSpawnPoint::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    m_aStartBeacons = {};
    m_aStartRecords = {};
    m_pStartObject = nullptr;
}

void CKQ4GameSpawnPoint::PlayArrival()
{
    if (!Pages().m_pSrvFx)
        return;
    auto* pLook = CastTo<CKHDRFxData>(m_pFxData);
    if (!pLook)
        Pages().m_pSrvFx->AcquireEffect(CastTo<CKFxDataBase>(m_pFxData), this);
    else if (pLook->IsVisible())
        pLook->MakeLevelsOwn(*this);
}

const CKHeroStartRecord* CKQ4GameSpawnPoint::GetStartRecord(u32 a_ui32Index)
{
    if (a_ui32Index >= k_StartCount || !Pages().m_pSrvBeacon)
        return nullptr;
    const auto place = Pages().m_pSrvBeacon->FindPlace(m_aStartBeacons[a_ui32Index]);
    if (!place)
        return nullptr;
    CKHeroStartRecord& rStart = m_aStartRecords[a_ui32Index];
    rStart.m_vPosition = place->m_vPosition;
    rStart.m_vDirection = place->m_vDirection;
    return &rStart;
}
