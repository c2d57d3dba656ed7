// Brawl in Tune: whoever turns to a note strikes it, however far away he does so, and none at his side.

#include "authoring/stage/Place.h"
#include "contests/CKHkVarnithGameBase.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKGameLoop.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "tests/sample/PageRoad.h"
#include "tests/support/Hands.h"

namespace
{
constexpr u32 k_ui32Event = 7, k_ui32Level = 12;

class TuneBlows : public PageRoad
{
protected:
    TuneBlows() : PageRoad({k_ui32Level, 1, 3, 0}) {}

    void Play(f32 a_fSeconds, f32 a_fRate = 30.0f)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 1.0f / a_fRate)
            m_Engine->StepFrame(1.0f / a_fRate);
    }
    static CKHkQ4Hero& GetHero()
    {
        return static_cast<CKHkQ4Hero&>(Game().m_Contests.m_apEvents[k_ui32Event]->m_Heroes.Get(0)->Self());
    }
    static CKHkQ4Enemy* FindNote()
    {
        for (CKHkEnemyBase* pActive : CKGrpQ4Enemy::Get()->GetActiveEnemies())
            if (auto* pNote = CastTo<CKHkQ4Enemy>(pActive); pNote && pNote->IsTargetable())
                return pNote;
        return nullptr;
    }
};
} // namespace

TEST_F(TuneBlows, ReachWhomHeTurnsTo)
{
    Play(0.1f);
    Game().SetFlag(CKQ4GameManager::k_EventGame, true);
    Game().m_EventWay.Choose(k_ui32Event);
    Game().SetPlayerCount(2); // or the computer strikes them, too
    m_Engine->Loop().OnLevelRestart();
    ASSERT_TRUE(
        WalkUntil({{Screen::k_Explanation, 0}}, [] { return Game().m_EventWay.IsPlaying() && !GetHero().GetOwner(); }));
    Play(6.0f);                     // until they stand
    constexpr f32 k_fTooFar = 3.2f; // but he doesn't strike another one instead
    for (const f32 distance : {0.9f, 1.5f, 2.2f, 2.6f, k_fTooFar})
        for (const f32 bearing : {0.0f, 135.0f, 270.0f})
        {
            SCOPED_TRACE(testing::Message() << distance << " m, " << bearing);
            CKHkQ4Enemy* pNote = FindNote();
            ASSERT_TRUE(pNote);
            const CKVector3 vWay = GetBearing(bearing);
            GetHero().PlaceAt(pNote->m_vPosition - vWay * distance, vWay);
            Play(0.3f);
            EXPECT_EQ(GetHero().GetStrikeTarget(), pNote);
            TapKey(platform::Key::F);
            Play(0.6f);
            EXPECT_EQ(pNote->IsTargetable(), distance == k_fTooFar);
            Play(0.6f);
        }
    const struct
    {
        f32 m_fDistance, m_fAside;
        bool m_bStruck;
    } aCases[] = {{0.9f, -60.0f, true}, {0.9f, 60.0f, true},   {0.9f, 180.0f, false}, {2.2f, -60.0f, true},
                  {2.2f, 60.0f, true},  {2.2f, 110.0f, false}, {2.2f, 180.0f, false}};
    for (const f32 rate : {15.0f, 144.0f})
        for (const auto& [distance, aside, bStruck] : aCases)
        {
            SCOPED_TRACE(testing::Message() << distance << " m, " << aside << " aside, " << rate);
            CKHkQ4Enemy* pNote = FindNote();
            ASSERT_TRUE(pNote);
            GetHero().PlaceAt(pNote->m_vPosition - GetBearing(135.0f) * distance, GetBearing(135.0f + aside));
            Play(0.3f, rate);
            TapKey(platform::Key::F);
            Play(0.6f, rate);
            EXPECT_EQ(pNote->IsTargetable(), !bStruck);
            Play(0.6f);
        }
}
