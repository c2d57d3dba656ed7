#pragma once

// Plays melodies for the displays of notes: for everybody, then for each player. A listener repeats them by himself.

#include "engine/CKHkBase.h"

#include <array>

class CKQ4InGameSoundActivator;

class CKHkShowMelody : public CKClass<CKHkShowMelody, CKHkBase, 2, 396>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void OnLevelRestart() override { m_bOn = false; }
    void Update(const CKTimer& a_rTimer) override;

private:
    template <class Function>
    void ForEachDisplay(Function a_Function) const;
    void Begin();

    bool m_bOn = false;
    bool m_bForPlayers = false;
    u32 m_ui32Note = 0;
    f32 m_fUntilNext = 0.0f;
};
