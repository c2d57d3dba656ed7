#pragma once

// Plays a melody against a lone player: he goes to whoever carries the next note and strikes him. Now and then he errs.

#include "core/CKMath.h"

#include <array>
#include <span>

class CKBodyIo;
class CKHeroAccess;
class CKHkQ4Enemy;
class CKHkQ4SoundActivator;

class CKMusicOpponent
{
public:
    struct Row // by difficulty; chances in percent
    {
        void TransferBody(CKBodyIo& a_rIo);

        u8 m_ui8MissPenalty = 1;      // notes, for both players
        u8 m_ui8ErrorChance = 55;     // that he isn't sure; as often he then errs
        u8 m_ui8KeepErrorChance = 60; // even when he stands before the wrong one
        f32 m_fParTime = 50.0f;       // seconds for all points
        f32 m_fAimDelay = 3.9f;       // of whoever isn't sure
        u8 m_ui8SweepChance = 20;
        f32 m_fDecisionDelay = 1.0f;
    };

    void Begin(CKHeroAccess& a_rHero, const CKHkQ4SoundActivator& a_rOrgan, std::span<const CKVector3> a_avSpots,
               const Row& a_rRow); // all of them stay
    void End() { m_pHero = nullptr; }
    void Update(f32 a_fSeconds);

private:
    enum class State : u8
    {
        Choose,
        Approach,
        Strike,
    };

    void Choose(f32 a_fSeconds);
    void Approach(f32 a_fSeconds);
    void Strike();
    bool ChooseTarget(bool a_bIsSure);
    CKHkQ4Enemy* FindNearest(bool a_bRight) const; // with the next note, or with any other
    void Wander();
    void Drop();
    bool IsRight() const;
    void Stand();

    CKHeroAccess* m_pHero = nullptr;
    const CKHkQ4SoundActivator* m_pOrgan = nullptr;
    const Row* m_pRow = nullptr;
    std::span<const CKVector3> m_avSpots;

    State m_eState = State::Choose;
    CKHkQ4Enemy* m_pTarget = nullptr;
    const CKVector3* m_pSpot = nullptr; // where he waits for somebody
    f32 m_fAimTimer = 0.0f;
    f32 m_fDecisionTimer = -1.0f;
    bool m_bErrs = false;
    bool m_bSweeps = false;
    bool m_bStruck = false;
};
