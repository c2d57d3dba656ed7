#include "engine/CKGameSpawnPoint.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocText.h"
#include "engine/CKPlayerBase.h"
#include "events/CKCallbackDescriptor.h"
#include "world/CKSrvBeacon.h"

static const CKClassDescriptor<CKGameSpawnPoint> s_Descriptor;

void CKGameSpawnPoint::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_i32Sector, m_pTitle);
}

void CKGameSpawnPoint::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Fields(m_Beacon, m_pFxData, m_Events);
}

void CKGameSpawnPoint::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    m_Beacon.Clear();
    m_pFxData = nullptr;
    m_Events = {};
}

// What has happened, while the program runs.
static void KeepProgress(CKGameManagerBase& a_rGame)
{
    a_rGame.m_LevelStates.Store();
    a_rGame.GetCurrentPlayer()->UpdateProfile();
    a_rGame.GetCopyPlayer()->CopyFrom(*a_rGame.GetCurrentPlayer());
}

i32 CKGameSpawnPoint::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    CKGameStructureBase* pStructure = GetStructure();
    if (a_ui16Message < k_MakeCurrent || a_ui16Message > k_MakeCurrentAndSave || !pStructure)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (a_ui16Message == k_GoThere && (m_ui32Flags & k_KeepsProgress) && GetLevel() != pStructure->GetCurrentLevel())
        KeepProgress(*Pages().m_pGameManager);
    pStructure->SetCurrentSpawnPoint(this);
    if (a_ui16Message == k_GoThere)
        pStructure->GoToCurrentSpawnPoint();
    else if (a_ui16Message == k_MakeCurrentAndSave)
        Pages().m_pGameManager->RequestSaveIfAllowed(true, m_ui32Flags & k_SavesQuietly);
    return 0;
}

i32 CKGameSpawnPoint::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsCurrent)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKGameSpawnPoint::IsCurrent>();
    return 0;
}

CKGameLevel* CKGameSpawnPoint::GetLevel() const
{
    return CastTo<CKGameLevel>(m_pOwner);
}

CKGameStructureBase* CKGameSpawnPoint::GetStructure() const
{
    const CKGameLevel* pLevel = GetLevel();
    return pLevel ? pLevel->m_pOwner : nullptr;
}

bool CKGameSpawnPoint::IsCurrent() const
{
    const CKGameStructureBase* pStructure = GetStructure();
    return pStructure && pStructure->m_pCurrentSpawnPoint == this;
}

CKVector3 CKGameSpawnPoint::GetPosition() const
{
    const auto place = HasBeacon() && Pages().m_pSrvBeacon ? Pages().m_pSrvBeacon->FindPlace(m_Beacon) : std::nullopt;
    return place ? place->m_vPosition : CKVector3();
}

bool CKGameSpawnPoint::Trigger()
{
    PlayArrival();
    m_Events.Send(this);
    return Pages().m_pLevel->IsSectorLoaded(m_i32Sector);
}
