#pragma once

// Its node makes one of some sounds, is silent for a while, and makes another. A sound that loops goes on for good.

#include "engine/CKHkBase.h"

class CKSound;
class CKSoundList;

class CKHkShowSoundSource : public CKClass<CKHkShowSoundSource, CKHkBase, 2, 371>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn
    void OnLevelStart() override { m_bSings = !m_bWaits; }
    void OnBirth() override { BeginPause(); }
    void OnDeath() override { FallSilent(); }
    void Deactivate() override { FallSilent(); }
    void Update(const CKTimer& a_rTimer) override;

    CKSoundList* m_pSounds = nullptr;
    f32 m_fShortestPause = 0.0f; // seconds
    f32 m_fLongestPause = 0.0f;
    bool m_bWaits = false; // to be switched on

private:
    void BeginPause();
    void FallSilent();

    bool m_bSings = true;
    CKSound* m_pSound = nullptr; // the last one played
    f32 m_fPauseLeft = 0.0f;
};
