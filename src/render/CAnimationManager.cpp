#include "render/CAnimationManager.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "render/CSectorAnimation.h"

static const CKClassDescriptor<CAnimationManager> s_Descriptor;

void CAnimationManager::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_apDictionaries);
}

void CAnimationManager::RegisterForSave(CKLoadContext a_eSave)
{
    Pages().m_pSavingManager->AddObject(this);
}

const gfx::Clip* CAnimationManager::GetAnimation(u32 a_ui32Reference) const
{
    const u32 ui32Bank = a_ui32Reference >> 24;
    const u32 ui32Index = a_ui32Reference & 0xFFFFFF;
    const CSectorAnimation* pBank = ui32Bank < m_apDictionaries.size() ? m_apDictionaries[ui32Bank] : nullptr;
    return pBank && ui32Index < pBank->m_apAnimations.size() ? pBank->m_apAnimations[ui32Index].get() : nullptr;
}
