#include "audio/CKSoundList.h"

#include "audio/CKSound.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKSoundList> s_Descriptor;

void CKSoundList::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Counted<u32>(m_apSounds);
}

void AttachSoundsToNode(const CKSoundList* a_pList, CSGMovable* a_pNode)
{
    if (!a_pList)
        return;
    for (CKSound* pSound : a_pList->m_apSounds)
        if (pSound)
            pSound->AttachToNode(a_pNode);
}

void PlayListSound(const CKSoundList* a_pList, std::size_t a_Index)
{
    if (CKSound* pSound = GetListItem(a_pList, a_Index))
        pSound->Play();
}

void PlayListSound(const CKSoundList* a_pList, std::size_t a_Index, f32 a_fPitch)
{
    if (CKSound* pSound = GetListItem(a_pList, a_Index))
        pSound->SetPitch(a_fPitch);
    PlayListSound(a_pList, a_Index);
}

void LoopListSound(const CKSoundList* a_pList, std::size_t a_Index)
{
    CKSound* pSound = GetListItem(a_pList, a_Index);
    if (!pSound || pSound->IsPlaying())
        return;
    pSound->SetLoop(true);
    pSound->Play();
}

void StopListSound(const CKSoundList* a_pList, std::size_t a_Index)
{
    if (CKSound* pSound = GetListItem(a_pList, a_Index))
        pSound->Stop(false);
}
