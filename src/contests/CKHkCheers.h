#pragma once

// Of two friends who compete by turns, the other one cheers: with his key, stars fly up beside his friend and the crowd
// shouts. It counts for nothing.

#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>

class CKHkVarnithGameBase;
class CKLocText;
class CKSoundList;
class CParticlesNodeFx;

class CKHkCheers : public CKClass<CKHkCheers, CKHkBase, 2, 480>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void Update(const CKTimer& a_rTimer) override;

    // --- From the level's file
    CKHkVarnithGameBase* m_pContest = nullptr;
    CKLocText* m_pPrompt = nullptr;
    std::array<CParticlesNodeFx*, k_ui32InputPlayerCount> m_apStars = {};
    CKSoundList* m_pSounds = nullptr;

private:
    void Cheer(u32 a_ui32Player);

    f32 m_fPause = 0.0f; // seconds, until he can cheer again
    bool m_bPressed = false;
};
