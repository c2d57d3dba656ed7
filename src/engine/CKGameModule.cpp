#include "engine/CKGameModule.h"

#include "core/CKClass.h"
#include "core/CKLastFirst.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "engine/CKGameLevel.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKTriggerSynchro.h"

static const CKClassDescriptor<CKGameModule> s_Descriptor;

void CKGameModule::Change::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pObject, m_ui32Kind, m_ui32FirstValue, m_ui32SecondValue);
}

void CKGameModule::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_pOwner, m_bCounted);
}

void CKGameModule::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    TransferLastFirst<u32>(a_rIo, m_aChanges);
}

void CKGameModule::ResetData()
{
    Super::ResetData();
    m_pOwner = nullptr;
}

void CKGameModule::ReleaseLevelData()
{
    Super::ReleaseLevelData();
    m_aChanges.clear();
    m_pTriggerSynchro = nullptr;
}

void CKGameModule::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level && !IsResident())
        SetDone(false);
}

i32 CKGameModule::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_SetDone)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetDone((a_rPayload.GetValue().m_ui32 & 0xFF) != 0);
    UpdateTriggerDomains();
    return 0;
}

i32 CKGameModule::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsDone)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKGameDataBase::IsDone>();
    return 0;
}

bool CKGameModule::IsActive() const
{
    return m_pOwner && m_pOwner->IsActive();
}

void CKGameModule::ApplyData()
{
    if (IsDone())
        ApplySecondValues();
    else
        ApplyFirstValues();
}

void CKGameModule::ApplyValues(u32 Change::*a_pValue) const
{
    for (const Change& rChange : m_aChanges)
        if (rChange.m_pObject)
            rChange.m_pObject->ApplyState({rChange.m_ui32Kind, rChange.*a_pValue});
}

void CKGameModule::UpdateTriggerDomains()
{
    if (!m_pTriggerSynchro)
        return;
    for (const bool bDone : {false, true})
        if (CKTriggerSynchroEntry* pEntry = m_pTriggerSynchro->FindEntry(bDone))
            pEntry->SetDomainsActive(IsDone() == bDone);
}
