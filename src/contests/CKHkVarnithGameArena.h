#pragma once

// Two heroes on a stage above the water, and whoever comes to fight them. Blows bring points, and so does staying up
// there. Whoever throws an enemy at the target on the pillar counts more for a while.

#include "contests/CKArenaOpponent.h"
#include "contests/CKArenaPillar.h"
#include "contests/CKHkVarnithGameBase.h"
#include "events/CKEventList.h"
#include "hero/CKHeroActions.h"

class CKHkVarnithGameArena : public CKClass<CKHkVarnithGameArena, CKHkVarnithGameBase, 2, 135>
{
public:
    static constexpr std::size_t k_AttackCount = 34;
    enum Comment : u8
    {
        k_Ahead, // the first player; two of each, but of the falls
        k_Behind = 2,
        k_Fell = 4,
        k_StoryAhead, // only in the story
        k_StoryBehind = 7,
        k_CommentCount = 9
    };

    CKHkVarnithGameArena();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;

    // The fight tells.
    void ScoreHit(const CKHeroAccess& a_rHero, u8 a_ui8Type); // of whoever he has beaten
    void ScoreAttack(const CKHeroAccess& a_rHero, HeroAttack a_eAttack, bool a_bMore);
    void AddCombo(const CKHeroAccess& a_rThrower); // he has hit the target

    // --- From the level's file
    CKVector3 m_vFallPoint; // whoever is so low has fallen off: a metre below the stage
    f32 m_fTimeLimit = 90.0f;
    u8 m_ui8MoreMultiplier = 1;
    u8 m_ui8ComboStep = 2;
    f32 m_fComboTime = 8.0f;
    CKArenaPillar m_Pillar;
    CKArenaOpponent::Tuning m_Opponent;
    std::array<u16, k_AttackCount> m_aui16Points = {};
    CKEventList m_Over;
    std::array<CKEventList, 3> m_aOutcomes; // the first player has won, the second one, nobody
    CKEventList m_Started;
    std::array<CKEventList, 2> m_aFallen; // by player
    CKEventList m_BothFallen;
    u16 m_ui16CommentStep = 60; // points

protected:
    void SetUp() override;
    void Prepare() override;
    void Begin() override;
    void OnTimeUp() override { End(); }
    void Play(const CKContestTime& a_rTime) override;
    void TidyUp() override;

private:
    struct Fighter
    {
        bool m_bFallen = false;
        u32 m_ui32Multiplier = 1;
        f32 m_fComboLeft = 0.0f;
    };

    u32 GetPlayer(const CKHeroAccess& a_rHero) const { return &a_rHero == m_Heroes.Get(0) ? 0 : 1; }
    void Score(u32 a_ui32Player, u32 a_ui32Category, f32 a_fValue);
    void FollowWhoStands();
    void ProtectHeroes(bool a_bOn);
    void TakeFalls();
    void TakeFall(u32 a_ui32Player);
    void RunCombos(f32 a_fSeconds);
    void CommentOnLead();
    void SpeakOfLead(bool a_bAhead);
    void SayOne(Comment a_eFirst);
    void End();

    CKArenaOpponent m_Computer;
    bool m_bRunning = false;
    std::array<Fighter, 2> m_aFighters;
    i32 m_i32CommentMark = 0; // the first player's lead when somebody spoke last
};
