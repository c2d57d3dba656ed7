#pragma once

// Chooses the music: keeps one play list a priority level and plays the one of the highest level.

#include "core/CKBaseObject.h"

#include <array>
#include <vector>

class CKMusicPlayList;

class CKSrvMusic : public CKClass<CKSrvMusic, CKSrvBase, 1, 20>
{
public:
    static constexpr u32 k_ui32LevelCount = 8;
    enum Option : u8
    {
        k_CrossFade,
        k_AtOnce // any other value too
    };

    i32 Init() override;
    void Shutdown() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    void OnLevelStop() override { ForgetKeptPlayLists(); }
    void Update(const CKTimer& a_rTimer) override;

    CKMusicPlayList* GetPlayList(u32 a_ui32Index) const; // null past the end
    CKMusicPlayList* GetCurrentPlayList() const { return m_pCurrent; }

    // While the streams are suspended, requests wait.
    void RequestPlayList(CKMusicPlayList* a_pList, u8 a_ui8Option); // one that plays already goes on
    void ReleasePlayList(CKMusicPlayList* a_pList);
    void StopPriorityLevel(u32 a_ui32Level, u8 a_ui8Option);
    void ForgetKeptPlayLists();

    bool m_bChangedThisUpdate = false; // by a detector; no other is asked then

private:
    void PlayHighest(u8 a_ui8Option);

    std::vector<CKMusicPlayList*> m_apPlayLists;
    std::vector<CKBaseObject*> m_apDetectors;
    std::array<CKMusicPlayList*, k_ui32LevelCount> m_apKept{};
    CKMusicPlayList* m_pCurrent = nullptr;
    u8 m_ui8WaitingOption = k_CrossFade;
};
