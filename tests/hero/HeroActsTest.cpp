#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "tests/hero/FightRing.h"
#include "tests/hero/HeroTaker.h"

#include <optional>

// Whatever he does, and however it ends: afterwards his player has him as before.

namespace
{
using platform::Key;

struct KeyPress
{
    Key m_eKey;
    f64 m_fSeconds; // until the next one
};

struct Case
{
    const char* m_pName;
    HeroAct m_eAct; // that he gets to
    bool m_bStrikes;
    f32 m_fDistance; // of the enemy
    std::vector<KeyPress> m_aPresses;
    std::optional<Key> m_eLetsGo = {}; // of whom he has in his hands
};

const Case k_aCases[] = {
    {"strikes", HeroAct::Combo, true, 1.0f, {{Key::F, 0.3}}},
    {"spins", HeroAct::Spin, false, 1.0f, {{Key::Q, 0.3}}},
    {"dives", HeroAct::Dive, true, 1.2f, {{Key::Space, 0.3}, {Key::Space, 0.3}, {Key::R, 0.6}}},
    {"slams into him", HeroAct::AirSlamRebound, true, 1.4f, {{Key::Space, 0.4}, {Key::R, 1.0}}},
    {"strikes in the air", HeroAct::AirAttack, true, 1.4f, {{Key::Space, 0.4}, {Key::F, 0.6}}},
    {"sweeps", HeroAct::SweepLeftOn, true, 3.0f, {{Key::R, 1.0}}},
    {"sweeps and finishes", HeroAct::SweepLeftFinish, true, 3.0f, {{Key::R, 0.45}, {Key::F, 0.6}}},
    {"beats", HeroAct::Beat, true, 1.0f, {{Key::E, 0.5}, {Key::F, 0.9}}, Key::R},
    {"throws", HeroAct::Throw, false, 1.0f, {{Key::E, 0.5}, {Key::R, 0.5}}},
    {"swings", HeroAct::Swing, false, 1.0f, {{Key::E, 0.5}, {Key::E, 0.5}, {Key::R, 0.4}}, Key::E},
    {"slams him down",
     HeroAct::JumpSlam,
     false,
     1.0f,
     {{Key::E, 0.5}, {Key::E, 0.5}, {Key::Space, 0.3}, {Key::Space, 0.4}}},
    {"aims", HeroAct::AimCursor, false, 1.0f, {{Key::C, 0.3}}},
};

class ActRing : public FightRing
{
public:
    ActRing() { GetGroup().m_pVolleyLauncher = &m_Launcher; }

    // True: he has got to the act.
    bool Do(const Case& a_rCase, f64 a_fFrame, bool a_bStopThere = false)
    {
        constexpr f64 k_fPress = 0.1;
        FillStock(1);
        FaceDizzyFoe(a_rCase.m_fDistance);
        const auto isAtIt = [&] // to either side
        {
            const HeroAct act = GetHero().GetAct();
            return act == a_rCase.m_eAct || (act == HeroAct::SweepRightOn && a_rCase.m_eAct == HeroAct::SweepLeftOn) ||
                   (act == HeroAct::SweepRightFinish && a_rCase.m_eAct == HeroAct::SweepLeftFinish);
        };
        bool bDone = false;
        for (const KeyPress& rPress : a_rCase.m_aPresses)
        {
            PressKey(rPress.m_eKey);
            for (f64 time = 0.0; time < rPress.m_fSeconds && !(bDone && a_bStopThere); time += a_fFrame)
            {
                StepFrame(a_fFrame);
                bDone |= isAtIt();
                if (time > k_fPress)
                    ReleaseKey(rPress.m_eKey);
            }
            ReleaseKey(rPress.m_eKey);
        }
        return bDone;
    }

    void ExpectHisPlayerHasHim()
    {
        constexpr f64 k_fFrame = 1.0 / 30.0;
        CKHkQ4Hero& rHero = GetHero();
        EXPECT_EQ(rHero.GetAct(), HeroAct::Idle);
        EXPECT_FALSE(GetGroup().IsAnyHeroCarrying());
        rHero.PlaceOnGround({-5.0f, 0.0f, -5.0f}, k_vAhead);
        PressKey(Key::D);
        Play(0.5, k_fFrame);
        EXPECT_NEAR(rHero.GetSpeed(), 5.5f, 0.1f);
        TapKey(Key::Space);
        Play(0.2, k_fFrame);
        EXPECT_TRUE(rHero.IsInAir());
        ReleaseKey(Key::D);
        Play(1.2, k_fFrame);
        EXPECT_FALSE(rHero.IsInAir());
        for (const u8 leader : {1, 0})
        {
            TapKey(Key::Tab);
            Play(0.7, k_fFrame);
            EXPECT_EQ(GetGroup().m_ui8LeaderIndex, leader);
        }
    }

private:
    CKProjectileTypeBase m_Launcher;
};

TEST(HeroActsTest, AfterEveryActHisPlayerHasHimBack)
{
    for (const f64 rate : {15.0, 30.0, 100.0})
    {
        ActRing ring;
        for (const Case& rCase : k_aCases)
        {
            SCOPED_TRACE(testing::Message() << "He " << rCase.m_pName << " at " << rate << " frames a second");
            EXPECT_TRUE(ring.Do(rCase, 1.0 / rate));
            EXPECT_TRUE(!rCase.m_bStrikes || ring.GetFoe().m_ui32BlowsTaken > 0);
            if (rCase.m_eLetsGo)
                TapKey(*rCase.m_eLetsGo);
            ring.Play(3.5, 1.0 / 30.0);
            ring.ExpectHisPlayerHasHim();
        }
    }
}

TEST(HeroActsTest, WhoeverTakesHimFromAnActHasAllOfHim)
{
    ActRing ring;
    HeroTaker taker;
    for (const Case& rCase : k_aCases)
    {
        SCOPED_TRACE(testing::Message() << "He " << rCase.m_pName);
        EXPECT_TRUE(ring.Do(rCase, FightRing::k_fFrameTime, true));
        taker.Lead(ring, ring.GetHero(), {-6.0f, 0.0f, -3.0f});
        ring.ExpectHisPlayerHasHim();
        ring.Play(2.5, 1.0 / 30.0); // until the enemy has got up
    }
}

TEST(HeroActsTest, TheCompanionGetsOffAnEnemysBackForOthers)
{
    for (const HeroAct act : {HeroAct::AssistRun, HeroAct::AssistLeap, HeroAct::AssistCling})
        for (const bool bEnemyGoes : {false, true})
        {
            SCOPED_TRACE(testing::Message() << u32(act) << (bEnemyGoes ? ", the enemy is sent away" : ", he is taken"));
            FightRing ring;
            HeroTaker taker;
            CKHkQ4Hero& rCompanion = ring.GetHero(2);
            CKQ4GameManager::Get()->SetPlayerCount(2);
            ring.FaceFoe(2.0f, 1);
            rCompanion.SetFollowerHold(false);
            TapKey(Key::M);
            for (u32 i = 0; i < 256 && rCompanion.GetAct() != act; ++i)
                ring.StepFrame();
            ASSERT_EQ(rCompanion.GetAct(), act);
            const CKVector3 vBefore = rCompanion.GetPosition();
            if (bEnemyGoes)
            {
                ring.GetFoe().Despawn();
                ring.GetFoe().m_pNode->SetHidden(true);
                ring.Play(0.1);
                EXPECT_LT(DistanceXZ(rCompanion.GetPosition(), vBefore), 2.5f);
            }
            taker.Lead(ring, rCompanion, {-6.0f, 0.0f, -3.0f});
        }
}
} // namespace
