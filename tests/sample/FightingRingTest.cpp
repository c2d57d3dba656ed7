// The ring of the proving grounds, fought in with keys.

#include "core/CKShapes.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKLoadingManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "hero/CKQ4HeroTwisterCpnt.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkQ4PotionSpawner.h"
#include "render/CSGHotSpot.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;

class FightingRing : public testing::Test
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({{0, 0, 8.0f}, 180.0f});
                           AddBonuses(a_rShop);
                           AddFightingRing(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
                           a_rShop.Finish();
                       });
        StartWrittenWorld(m_Data.m_Path);
        Play(0.2f);
    }

    void Play(f32 a_fSeconds) { m_Engine.Play(a_fSeconds); }
    CKHkQ4Hero& GetHero(u32 a_ui32Slot = 0) const
    {
        const auto& rHeroes = static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup);
        return static_cast<CKHkQ4Hero&>(rHeroes.GetHero(a_ui32Slot)->Self());
    }
    template <class T>
    static T& GetFirst()
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level).front());
    }

private:
    const TempFolder m_Data{"FightingRingTest"};
    EngineBox m_Engine{CKFullClassId(0)};
};

TEST_F(FightingRing, EachStrikeOfTheRowLandsWithTheFist)
{
    constexpr f32 k_fReach = 0.9f, k_fTheyCome = 2.0f;
    for (const u32 slot : {1u, 2u})
        GetHero(slot).SetFollowerHold(true);
    GetHero().PlaceAt({0, GetHero().GetPosition().y, 0}, {0, 0, -1});
    Play(k_fTheyCome);
    ASSERT_EQ(GetFirst<CKGrpQ4Enemy>().GetActiveEnemies().size(), 4u);
    auto& rDummy = static_cast<CKHkQ4Enemy&>(*GetFirst<CKGrpQ4Enemy>().GetActiveEnemies().front());
    const CKVector3 vFacing = rDummy.m_pNode->GetWorldMatrix().at;
    GetHero().PlaceAt(rDummy.m_vPosition + vFacing * 1.2f, -vFacing);
    GetHero().m_vWantedDirection = -vFacing;
    Play(0.2f);

    // The right fist, the left one, and both of the right again.
    constexpr HeroAnchor k_aeFists[] = {HeroAnchor::RightHand, HeroAnchor::LeftHand, HeroAnchor::RightHand,
                                        HeroAnchor::RightHand};
    for (u32 strike = 0; strike < std::size(k_aeFists); ++strike)
    {
        const i16 clip = static_cast<i16>(34 + strike);
        u32 before = rDummy.m_ui32HitPoints;
        for (u32 frame = 0; frame < 60 && rDummy.m_ui32HitPoints == before; ++frame)
        {
            if (frame % 8 == 0) // as players do
                TapKey(Key::F);
            if (GetHero().m_i16CurrentClip != clip)
                before = rDummy.m_ui32HitPoints;
            Play(0.001f);
        }
        ASSERT_LT(rDummy.m_ui32HitPoints, before) << strike;
        EXPECT_EQ(GetHero().m_i16CurrentClip, clip);
        CKVector3 vFist;
        ASSERT_TRUE(GetHero().FindAnchor(k_aeFists[strike])->GetWorldPosition(vFist));
        EXPECT_LT(DistanceXZ(vFist, rDummy.m_vPosition), k_fReach) << strike;
    }
    Play(0.5f);
    EXPECT_GT(DistanceXZ(GetHero().GetPosition(), rDummy.m_vPosition), 1.3f) << "the last one throws him";
}

TEST_F(FightingRing, TheBottleMakesAWhirlwindOfTwo)
{
    CKHkQ4PotionSpawner& rSpawner = GetFirst<CKHkQ4PotionSpawner>();
    CKQ4HeroTwisterCpnt& rTwister = GetFirst<CKQ4HeroTwisterCpnt>();
    CKGrpQ4LevelPotion& rEffect = GetFirst<CKGrpQ4LevelPotion>();
    rEffect.m_fDuration = 6.0f;
    rTwister.m_fDuration = 1.5f;
    rSpawner.m_fRespawnDelay = 1.0f;
    EXPECT_TRUE(rSpawner.HasPotion());
    GetHero().PlaceAt(rSpawner.m_vPosition, {0, 0, -1});
    Play(1.0f);
    EXPECT_TRUE(rEffect.IsActive());

    GetHero().PlaceAt({0, GetHero().GetPosition().y, 3}, {0, 0, -1}); // all moves are learned in the ring
    Play(2.0f);                                                       // he raises the bottle first
    for (const Key key : {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4})
    {
        TapKey(key);
        Play(0.1f);
    }
    Play(1.2f);
    EXPECT_EQ(GetHero().GetAct(), HeroAct::Twister);
    EXPECT_EQ(GetHero(1).GetAct(), HeroAct::Twister);
    EXPECT_FALSE(rTwister.m_pFunnelNode->IsHidden());

    EXPECT_FALSE(rSpawner.HasPotion()) << "one at a time";
    Play(3.0f);
    EXPECT_FALSE(rEffect.IsActive());
    EXPECT_EQ(GetHero().GetAct(), HeroAct::Idle);
    EXPECT_TRUE(rTwister.m_pFunnelNode->IsHidden());
    EXPECT_TRUE(rSpawner.HasPotion()) << "for the next one";
}

// Each of these fights has somebody of another kind, or in other colours. It goes on when a hero is thrown onto another
// plate, until he leaves.
TEST_F(FightingRing, EachPlateCallsItsFight)
{
    using Enemy = CKHkQ4Enemy;
    using Rules = CKQ4FightZoneCpnt;
    struct Plate
    {
        CKVector2 m_vPlace;
        Rules::Kind m_eKind;
        Enemy::Type m_eType;
    };
    constexpr Plate k_aPlates[] = {
        {{-3.4f, 8.2f}, Rules::k_AlertZone, Enemy::k_Rake},    {{-5.8f, 8.2f}, Rules::k_CountZone, Enemy::k_Barrel},
        {{-8.2f, 8.2f}, Rules::k_TimedZone, Enemy::k_Thrower}, {{5.9f, 8.2f}, Rules::k_MusicZone, Enemy::k_Rake},
        {{8.3f, 8.2f}, Rules::k_PlainZone, Enemy::k_Giant},    {{-9.6f, 5.8f}, Rules::k_PlainZone, Enemy::k_Barrel},
    };
    for (const Plate& rPlate : k_aPlates)
    {
        SCOPED_TRACE(rPlate.m_vPlace.x);
        GetHero().PlaceAt({rPlate.m_vPlace.x, GetHero().GetPosition().y, rPlate.m_vPlace.y}, {0, 0, -1});
        Play(0.6f);
        TapKey(Key::F);
        Play(0.6f);
        GetHero().PlaceAt({9.7f, GetHero().GetPosition().y, 5.8f}, {0, 0, -1});
        Play(0.6f);
        TapKey(Key::F);
        Play(0.3f);
        GetHero().PlaceAt({0, GetHero().GetPosition().y, 0}, {0, 0, -1});
        Play(2.2f);
        const CKGrpQ4Enemy& rEnemies = GetFirst<CKGrpQ4Enemy>();
        EXPECT_TRUE(rEnemies.IsZoneOfKind(rPlate.m_eKind));
        EXPECT_TRUE(std::ranges::count(rEnemies.GetActiveEnemies(), rPlate.m_eType, &CKHkEnemyBase::m_ui8Type));
        GetHero().PlaceAt({0, GetHero().GetPosition().y, 24.0f}, {0, 0, -1});
        Play(0.3f);
        EXPECT_TRUE(rEnemies.GetActiveEnemies().empty());
    }
}
} // namespace
