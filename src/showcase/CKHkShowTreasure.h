#pragma once

// Something precious that turns and sways until a player's hero touches it. Then he has it for good: switched off, it
// is gone. He stops and lifts it, facing as it did in its place: whatever the view does meanwhile, nobody runs on.
//
// Its node hangs from nothing that comes and goes.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CAnimationDictionary;
class CKGameModule;
class CKHeroAccess;
class CKLocText;
class CKSound;

class CKHkShowTreasure : public CKClass<CKHkShowTreasure, CKHkMecaBase, 2, 410>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void SetEnabled(bool a_bEnabled) override; // at once
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void OnHold() override { LetTakerGo(); }
    void Update(const CKTimer& a_rTimer) override;

    CKLocText* m_pNotice = nullptr;        // what it is
    std::vector<CKGameModule*> m_apSeries; // one of these is done with it; the notice counts them
    CKSound* m_pSound = nullptr;
    CKEventList m_TakenEvents;
    std::vector<CAnimationDictionary*> m_apClips; // by hero: how he lifts it
    f32 m_fFoot = 0.0f;                           // how far it reaches down, from its node to his hands

private:
    CKHeroAccess* FindTaker() const;
    void Take(CKHeroAccess& a_rTaker);
    void HoldTaker(f32 a_fSeconds);
    void LetTakerGo();
    void ShowNotice() const;
    void Pose();

    bool m_bThere = true;
    f32 m_fTime = 0.0f;  // of its swaying
    f32 m_fTaken = 0.0f; // 1: it has flown away
    CKHeroAccess* m_pTaker = nullptr;
    CKMatrix m_Rest;
};
