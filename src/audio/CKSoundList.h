#pragma once

// The sounds of an object, known by their place in the list.

#include "core/CKBaseObject.h"

#include <vector>

class CKSound;
class CSGMovable;

class CKSoundList : public CKClass<CKSoundList, CKBaseObject, 12, 243>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_apSounds.clear(); }

    std::vector<CKSound*> m_apSounds;
};

// Null past the list's end, and without a list.
inline CKSound* GetListItem(const CKSoundList* a_pList, std::size_t a_Index)
{
    return a_pList && a_Index < a_pList->m_apSounds.size() ? a_pList->m_apSounds[a_Index] : nullptr;
}

// These pass over sounds that the list lacks.
void AttachSoundsToNode(const CKSoundList* a_pList, CSGMovable* a_pNode); // all of them
void PlayListSound(const CKSoundList* a_pList, std::size_t a_Index);
void PlayListSound(const CKSoundList* a_pList, std::size_t a_Index, f32 a_fPitch);
void LoopListSound(const CKSoundList* a_pList, std::size_t a_Index); // unless it plays
void StopListSound(const CKSoundList* a_pList, std::size_t a_Index); // it fades out
