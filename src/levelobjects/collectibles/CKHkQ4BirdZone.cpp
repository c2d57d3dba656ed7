#include "levelobjects/collectibles/CKHkQ4BirdZone.h"

#include "core/CKClass.h"
#include "enemies/CKPathStepCpnt.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "render/CKFlaggedPath.h"

static const CKClassDescriptor<CKHkQ4BirdZone> s_Descriptor;

void CKHkQ4BirdZone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vBoxCentre, m_vBoxHalfSize, m_RecordUid);
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef);
    a_rIo.Fields(m_pCluster, m_pMainPath, m_pPathSteps, m_Events);
    u8 ui8ExtraPaths = 0; // for pairs of birds, which nobody makes
    a_rIo.Fields(ui8ExtraPaths);
    for (u32 i = 0; i < ui8ExtraPaths; ++i)
    {
        a_rIo.Unused<CKFlaggedPath*>();
        a_rIo.Unused<f32>(); // where it begins, along the main path
    }
}

i32 CKHkQ4BirdZone::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_IsAllFree)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkQ4BirdZone::IsAllFree>();
    return 0;
}

CKQ4GameBirdZone* CKHkQ4BirdZone::FindRecord() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && !Refills() ? pGame->FindLevelBirdRecord(m_RecordUid) : nullptr;
}

bool CKHkQ4BirdZone::IsInHintBox(const CKVector3& a_vPoint) const
{
    const CKVector3 v = a_vPoint - m_vBoxCentre;
    return std::abs(v.x) < m_vBoxHalfSize.x && std::abs(v.y) < m_vBoxHalfSize.y && std::abs(v.z) < m_vBoxHalfSize.z;
}
