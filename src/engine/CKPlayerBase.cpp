#include "engine/CKPlayerBase.h"

#include "core/CKClass.h"
#include "engine/CKGameState.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CKDefaultPlayer> s_Descriptor;

void CKPlayerBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
        a_rIo.Fields(m_pProfileData);
    else if (a_rIo.IsIn(CKLoadContext::Profile))
        a_rIo.Fields(m_ui32StoredLevels, m_bUsed, m_fPlayTime);
}

void CKPlayerBase::RegisterForSave(CKLoadContext a_eSave)
{
    CKSavingManager& rSaving = *Pages().m_pSavingManager;
    if (a_eSave == CKLoadContext::Level || a_eSave == CKLoadContext::Game || a_eSave == CKLoadContext::LevelState)
        rSaving.AddObject(this);
    else if (a_eSave == CKLoadContext::Profile)
    {
        rSaving.AddObject(this);
        if (m_pProfileData)
            rSaving.AddObject(m_pProfileData);
    }
}

void CKPlayerBase::CopyFrom(const CKPlayerBase& a_rOther)
{
    m_ui32StoredLevels = a_rOther.m_ui32StoredLevels;
    m_fPlayTime = a_rOther.m_fPlayTime;
    if (m_pProfileData && a_rOther.m_pProfileData)
        m_pProfileData->CopyFrom(*a_rOther.m_pProfileData);
}

void CKPlayerBase::Reset()
{
    m_ui32StoredLevels = 0;
    m_bUsed = false;
    m_fPlayTime = 0.0f;
}

void CKPlayerBase::UpdateProfile()
{
    if (m_pProfileData)
        m_pProfileData->CaptureStates();
}
