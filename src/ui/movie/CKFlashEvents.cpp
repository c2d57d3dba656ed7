#include "ui/movie/CKFlashEvents.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "ui/movie/CKFlashUI.h"

static const CKClassDescriptor<CKFlashPlaySoundEvent> s_PlaySound;
static const CKClassDescriptor<CKFlashStartEventEvent> s_StartEvent;

void CKFlashPlaySoundEvent::Unload()
{
    m_pElement = nullptr;
}

void CKFlashPlaySoundEvent::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pElement, m_i32Sound);
}

void CKFlashPlaySoundEvent::Fire()
{
    const CKFlashUI* pInterface = m_pElement ? m_pElement->m_pOwner : nullptr;
    if (CKSound* pSound = pInterface ? GetListItem(pInterface->m_pSoundList, u32(m_i32Sound)) : nullptr)
    {
        pSound->m_ui32Flags |= CKSound::k_MultiVoice;
        pSound->SetPanMode(true);
        pSound->Play();
    }
}

void CKFlashStartEventEvent::Unload()
{
    m_pElement = nullptr;
    m_Events = {};
}

void CKFlashStartEventEvent::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pElement, m_Events);
}
