#pragma once

// Teaches each player who he is, and his first steps, where a new game begins: a prompt for each, until he has done it
// or has read it for long enough.
// Whoever hangs from a ledge for the first time reads how to get up and down.

#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>

class CKHeroAccess;
class CKLocTextAccessor;

class CKHkShowLesson : public CKClass<CKHkShowLesson, CKHkBase, 2, 442>
{
public:
    enum Step : u8
    {
        k_Run,
        k_Jump,
        k_Over,
        k_SecondRuns = k_Over, // a prompt: the first one calls a hero by his name
        k_JumpAlone,           // two prompts, by hero: whoever has no friend may play the other one
        k_Hang = k_JumpAlone + 2,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void OnLevelStart() override;
    void Update(const CKTimer& a_rTimer) override;

    CKLocTextAccessor* m_pPrompts = nullptr; // by Step

private:
    struct Pupil
    {
        u8 m_ui8Step = k_Over;
        f32 m_fDone = 0.0f;  // seconds, like the next one
        f32 m_fAsked = 0.0f; // to jump
        u8 m_ui8Hero = 0;
        bool m_bHangs = false; // and hasn't read it for long enough
        f32 m_fHung = 0.0f;    // seconds

        void Learn(const CKHeroAccess& a_rHero, f32 a_fSeconds);
        bool NeedsPrompt() const { return m_bHangs || m_ui8Step < k_Over; }
    };
    std::array<Pupil, k_ui32InputPlayerCount> m_aPupils;
};
