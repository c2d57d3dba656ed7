#pragma once

// Bird zones that are counted together, and what happens once all their birds are free.

#include "engine/CKGameDataBase.h"
#include "events/CKEventList.h"

#include <vector>

class CKGrpQ4BirdCage;
class CKLocText;
class CKQ4GameBirdZone;
class CKVideoPlayerBase;

class CKQ4GameBirdCluster : public CKClass<CKQ4GameBirdCluster, CKGameDataBase, 12, 114>
{
public:
    enum Condition : u32 // for scripts
    {
        k_IsAllFreed = 1,
        k_CagedBirds = 4, // their number
    };

    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    u32 CountBirds() const;
    u32 CountRemainingBirds() const;
    bool IsAllFreed() const { return CountRemainingBirds() == 0; }
    bool HasCagedBirds() const { return !IsAllFreed(); }
    i32 GetCagedBirds() const { return static_cast<i32>(CountRemainingBirds()); }
    void FireIfAllFreed();
    void ResetCages(); // all of them empty

    std::vector<CKQ4GameBirdZone*> m_Cages;
    CKLocText* m_pCounterText = nullptr;
    CKLocText* m_pEndNoticeText = nullptr;
    CKEventList m_AllFreedEvents;
    CKEventList m_EndEvents; // when the camera has shown it
    CKVideoPlayerBase* m_pVideo = nullptr;
    CKGrpQ4BirdCage* m_pCageGroup = nullptr; // while the level is loaded

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;
};
