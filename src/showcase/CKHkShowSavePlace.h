#pragma once

// A place where the game is saved: for whoever stops there, or when a script switches it on. Who has saved there begins
// there again.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKGameSpawnPoint;

class CKHkShowSavePlace : public CKClass<CKHkShowSavePlace, CKHkBase, 2, 332>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn
    void OnLevelStart() override;
    void OnLevelRestart() override { OnLevelStart(); }
    void Update(const CKTimer& a_rTimer) override;

    CKGameSpawnPoint* m_pSpawnPoint = nullptr;
    CKVector3 m_vPlace; // on the ground
    CKVector3 m_vFacing = {0, 0, 1};
    f32 m_fRadius = 2.4f; // metres; with 0 it leaves saving to the scripts

private:
    void Save();

    bool m_bPlacesHeroes = false; // with the next frame
    bool m_bUsed = false;         // by whoever still is there
    f32 m_fRestTime = 0.0f;       // seconds that he has stood still there
};
