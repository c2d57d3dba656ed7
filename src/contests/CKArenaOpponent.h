#pragma once

// Fights in the arena against a lone player, with the moves of any hero: he goes for an enemy, strikes him or takes
// hold of him, and throws him at another one, at the player, or at the pillar.

#include "core/CKMath.h"

#include <array>

class CKArenaPillar;
class CKBodyIo;
class CKHeroAccess;
class CKHkQ4Enemy;
struct CKContestTime;

class CKArenaOpponent
{
public:
    enum Move : u8
    {
        k_Strike,
        k_Sweep,
        k_AirSlam,
        k_AirAttack,
        k_Dive,
        k_MoveCount,
        k_FinishSweep = k_MoveCount,
        k_Grab,
    };
    enum Hold : u8 // what he does with whom he holds
    {
        k_Beat,
        k_Wait,
        k_Lift,
        k_Leap, // with him
        k_HoldCount
    };
    struct Tuning
    {
        struct Row // by difficulty; chances in percent
        {
            void TransferBody(CKBodyIo& a_rIo);

            u8 m_ui8Grab = 70;
            u8 m_ui8FollowUp = 0;
            f32 m_fNear = 3.0f; // an enemy whom he walks to instead of throwing at him
            u8 m_ui8AtPillar = 5;
            u8 m_ui8AtPlayer = 0;
            u8 m_ui8Charge = 0;
            f32 m_fReaction = 2.5f;
            f32 m_fReactionSpread = 0.8f;
        };
        template <std::size_t Count>
        using Weights = std::array<std::array<u8, 3>, Count>; // each by difficulty

        f32 m_fAirAttackJump = 3.0f; // how far from the enemy he jumps, by move
        f32 m_fAirSlamJump = 4.0f;
        f32 m_fDiveJump = 3.0f;
        f32 m_fSweepReach = 2.5f;
        Weights<k_MoveCount> m_aMoves = {{{95, 20, 5}, {5, 80, 95}, {}, {}, {}}};   // leaps end in the water
        Weights<k_HoldCount> m_aHolds = {{{1, 2, 3}, {98, 95, 92}, {1, 3, 5}, {}}}; // 60 times a second
        std::array<Row, 3> m_aRows = {Row{}, Row{15, 70, 3, 25, 10, 35, 0.12f, 0.05f},
                                      Row{3, 100, 3, 40, 20, 50, 0.06f, 0.03f}};
    };

    // All of them stay where they are.
    void Begin(CKHeroAccess& a_rHero, const CKHeroAccess& a_rPlayer, const CKArenaPillar& a_rPillar,
               const Tuning& a_rTuning, u8 a_ui8Difficulty);
    void End() { m_pHero = nullptr; }
    void Update(const CKContestTime& a_rTime);

private:
    enum class State : u8
    {
        Seek,
        Approach,
        Engage,
        Hold,
        Throw,
    };
    enum class Plan : u8 // while he carries somebody
    {
        None,
        WalkUp, // to another one
        Charge,
        AtEnemy,
        AtPlayer,
        AtPillar,
    };

    const Tuning::Row& GetRow() const { return m_pTuning->m_aRows[m_ui8Difficulty]; }
    template <std::size_t Count>
    u8 Draw(const Tuning::Weights<Count>& a_raWeights) const;
    f32 DrawReaction() const;
    f32 GetReach(const CKHkQ4Enemy& a_rEnemy) const;

    static bool IsThere(const CKHkQ4Enemy* a_pEnemy);
    bool KeepsTarget(); // false: he seeks again
    void ChooseMove();
    bool ChooseToGrab(); // or not; false: he can't be

    void Seek();
    void Approach();
    void Engage(f32 a_fSeconds);
    void Strike(bool a_bGrabs, f32 a_fSeconds);
    void Jump(f32 a_fDistance);
    void HandleHeld(u32 a_ui32Sixtieths);
    u8 ChooseHold() const;
    void ChoosePlan();
    void Throw(u32 a_ui32Sixtieths);
    void AimAt(const CKVector3& a_vPoint);

    CKHeroAccess* m_pHero = nullptr;
    const CKHeroAccess* m_pPlayer = nullptr;
    const CKArenaPillar* m_pPillar = nullptr;
    const Tuning* m_pTuning = nullptr;
    u8 m_ui8Difficulty = 0;

    State m_eState = State::Seek;
    CKHkQ4Enemy* m_pTarget = nullptr;
    CKHkQ4Enemy* m_pSecond = nullptr;
    u8 m_ui8Move = k_Strike;
    u8 m_ui8Hold = k_Wait;
    Plan m_ePlan = Plan::None;
    f32 m_fReactionLeft = 0.0f;
    bool m_bChosen = false;  // whether to grab him
    bool m_bTouches = false; // his target
    bool m_bJumpedTwice = false;
};
