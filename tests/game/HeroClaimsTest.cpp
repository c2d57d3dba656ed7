// What the game offers to heroes, and how it goes on when one is down.

#include "game/progress/CKQ4Player.h"
#include "hero/CKHeroAccess.h"
#include "render/CColorizedScreenFx.h"
#include "tests/hero/HeroMeadow.h"

namespace
{
class Bench : public CKClass<Bench, CKBaseObject, 12, 1210>
{
};
class Lever : public CKClass<Lever, CKBaseObject, 12, 1211>
{
};
class Sign : public CKClass<Sign, CKBaseObject, 12, 1212>
{
};

class HeroClaimsTest : public testing::Test
{
protected:
    HeroClaimsTest()
    {
        m_Meadow.Start();
        m_Meadow.Play(0.5);
    }
    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static bool Offer(CKBaseObject& a_rObject)
    {
        return Game().ClaimHeroForInteraction(a_rObject, CKHeroAccess::k_AttachIdle, 0);
    }

    HeroMeadow m_Meadow;
};
} // namespace

TEST_F(HeroClaimsTest, AHeroHearsTheMostImportantOffer)
{
    Game().m_Claims.m_ClassPriorityList = {Lever::k_FullClassId, Bench::k_FullClassId};
    Bench bench, otherBench;
    Lever lever;
    Sign sign;
    EXPECT_TRUE(Offer(sign));
    EXPECT_TRUE(Offer(bench));
    EXPECT_FALSE(Offer(sign));
    EXPECT_FALSE(Offer(otherBench)) << "who comes first";
    EXPECT_TRUE(Offer(lever));
    EXPECT_FALSE(Offer(bench));
    EXPECT_EQ(Game().GetHeroClaim(0).m_pObject, &lever);
    EXPECT_EQ(Game().GetHeroClaim(1).m_pObject, nullptr);
    EXPECT_FALSE(Game().ClaimHeroForInteraction(bench, 0, 1)) << "nobody drives a second hero";

    m_Meadow.StepFrame();
    EXPECT_EQ(Game().GetHeroClaim(0).m_pObject, nullptr);
    ASSERT_TRUE(m_Meadow.GetHero().AttachToOwner(bench, CKHeroAccess::k_AttachAlways));
    EXPECT_FALSE(Offer(lever));
    EXPECT_TRUE(Offer(bench));
    m_Meadow.GetHero().DetachFromOwner();
}

TEST_F(HeroClaimsTest, WhoIsDownBeginsAgainWithNewHealth)
{
    const CKVector3 vStart = m_Meadow.GetHero().GetPosition();
    const CNode& rOther = *m_Meadow.GetHero(1).m_pNode;
    CColorizedScreenFx tint;
    CColorizedScreenData tintData;
    Game().m_KnockOut.m_pEntryOverlay = &tint;
    Game().m_KnockOut.m_pEntryOverlayFx = &tintData;
    for (const u8 variant : {0, 1})
    {
        m_Meadow.Hold({platform::Key::W}, 1.0);
        EXPECT_GT(DistanceXZ(m_Meadow.GetHero().GetPosition(), vStart), 2.0f);
        Game().GetCurrentPlayer()->m_ui8Health = 0;
        PressKey(platform::Key::F);
        m_Meadow.Play(0.1);
        for (const u8 hero : {1, 0}) // with the same blow
            Game().SetEntrySequence(variant, hero);
        m_Meadow.Play(0.5);
        EXPECT_TRUE(Game().IsLevelStarting());
        EXPECT_EQ(m_Meadow.GetHero().GetOwner(), &Game());
        EXPECT_FALSE(m_Meadow.GetHero().m_pNode->IsHidden());
        EXPECT_TRUE(rOther.IsHidden());
        EXPECT_EQ(tint.IsOn(), variant == 1) << "only who sinks sees it";
        TapKey(platform::Key::Return); // too early
        m_Meadow.Play(1.0);
        EXPECT_TRUE(Game().IsLevelStarting()) << "one still holds a key from the fight";
        ReleaseKey(platform::Key::F);
        m_Meadow.Play(2.25);
        EXPECT_TRUE(Game().IsInPlay());
        EXPECT_EQ(Game().GetHealth(), Game().GetHealthMaximum());
        EXPECT_EQ(m_Meadow.GetHero().GetOwner(), nullptr);
        EXPECT_FALSE(rOther.IsHidden());
        EXPECT_FALSE(tint.IsOn());
        EXPECT_LT(DistanceVector3(m_Meadow.GetHero().GetPosition(), vStart), 0.5f);
    }
}

TEST_F(HeroClaimsTest, TwoWhoStillLackAPadAreAskedForIt)
{
    for (const auto& [i32Players, bBack, bAsked] : {std::tuple(2, false, true), {2, true, false}, {1, false, false}})
    {
        const VirtualPad first;
        std::optional<VirtualPad> second(std::in_place);
        m_Meadow.StepFrame();
        Game().SetPlayerCount(2);
        Game().FreezeWorld();
        second.reset();
        m_Meadow.StepFrame();
        if (bBack)
            second.emplace();
        Game().SetPlayerCount(u32(i32Players));
        m_Meadow.StepFrame();
        testing::internal::CaptureStderr();
        Game().UnfreezeWorld();
        m_Meadow.Play(0.1);
        EXPECT_EQ(!testing::internal::GetCapturedStderr().empty(), bAsked) << i32Players << bBack;
    }
}
