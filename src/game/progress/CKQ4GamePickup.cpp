#include "game/progress/CKQ4GamePickup.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "events/CKCallbackDescriptor.h"
#include "world/CKSrvBeacon.h"

static const CKClassDescriptor<CKQ4GameBirdlime> s_Birdlime;
static const CKClassDescriptor<CKQ4GameShield> s_Shield;
static const CKClassDescriptor<CKQ4GameTalc> s_Talc;

void CKQ4GamePickup::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Fields(m_Beacon, m_CollectedEvents);
}

void CKQ4GamePickup::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    m_Beacon.Clear();
    m_CollectedEvents = {};
}

i32 CKQ4GamePickup::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsCollected)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKGameDataBase::IsDone>();
    return 0;
}

void CKQ4GamePickup::ApplyData()
{
    if (CKSrvBeacon* pBeacons = Pages().m_pSrvBeacon)
        pBeacons->SetState(m_Beacon, (pBeacons->GetState(m_Beacon) & ~1u) | (IsDone() ? 1u : 0u));
}

void CKQ4GamePickup::MarkCollected()
{
    SetDone(true);
    m_CollectedEvents.Send(this);
}
