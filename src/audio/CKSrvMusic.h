#pragma once

// Chooses the music: keeps one play list a priority level and plays the one of the highest level.

#include "core/CKBaseObject.h"

#include <array>
#include <vector>

class CKDetectorMusic;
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

    std::vector<CKMusicPlayList*> m_apPlayLists; // of the level
    std::vector<CKDetectorMusic*> m_apDetectors; // its music zones
    bool m_bChangedThisUpdate = false;           // by a zone; no other is asked then

private:
    void AskDetectors();
    void PlayHighest(u8 a_ui8Option);

    std::array<CKMusicPlayList*, k_ui32LevelCount> m_apKept{};
    CKMusicPlayList* m_pCurrent = nullptr;
    u8 m_ui8WaitingOption = k_CrossFade;
};
