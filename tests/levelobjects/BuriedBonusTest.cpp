#include "authoring/Effects.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"
#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"
#include "levelobjects/collectibles/CKHkQ4BurriedBonus.h"
#include "render/CKBoundingSphere.h"
#include "tests/levelobjects/BonusMeadow.h"
#include "tests/levelobjects/Fist.h"
#include "world/CKSrvPathFinding.h"

namespace
{
using platform::Key;

constexpr CKVector3 k_vSpot = {0, 0, 4};
constexpr u32 k_ui32Pennies = 4;

// One sack in a meadow.
class SackMeadow : public BonusMeadow
{
public:
    SackMeadow(f32 a_fRevealChance, f32 a_fTrapChance)
    {
        GiveClips(0);
        GiveClips(1);
        m_rManager.m_pEnemyGroup = m_Draft.NewGroup<CKGrpQ4Enemy>();
        auto& rSacks = *m_Draft.NewGroup<CKGrpQ4BurriedBonus>(m_Draft.m_pMecas);
        rSacks.m_MemberPool.m_pReference = &rSacks;
        auto* pKind = rSacks.m_apKinds.emplace_back(m_Draft.New<CKBurriedBonusCpnt>());
        pKind->m_fRevealChance = a_fRevealChance;
        pKind->m_fTrapChance = a_fTrapChance;
        pKind->m_fShowTime = 1.0f;
        pKind->m_ui8MinBonus = pKind->m_ui8MaxBonus = k_ui32Pennies;
        rSacks.m_pTrapNode = AddNode();
        rSacks.m_pTrapExplosion = m_Draft.New<CKExplosionFxData>();
        AddFxPool<CKExplosionNodeFx>(m_Draft, *rSacks.m_pTrapExplosion, 1);
        auto pDust = std::make_unique<gfx::Emitter>(8);
        pDust->m_i32PerEmission = 1;
        pDust->m_fLife = 0.5f;
        pDust->m_Points.emplace();
        rSacks.m_pDigFx = AddParticlesNode(m_Draft, *m_Draft.m_pSceneRoot, {}, std::move(pDust), {});
        rSacks.m_pDigFx->SetFlags(CParticlesNodeFx::k_UpdateUnseen | CParticlesNodeFx::k_PointsForOnce, true);

        auto* pSack = m_Draft.New<CKHkQ4BurriedBonus>();
        pSack->m_pGroup = &rSacks;
        pSack->m_pNode = AddNode();
        pSack->m_ui32Flags |= CKSectorObjectBase::k_Dead;
        auto* pVolume = m_Draft.New<CKBoundingSphere>();
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        pSack->m_pNode->AddChild(*pVolume);
        pSack->m_pHitVolume = pVolume;
        rSacks.AddMember(pSack);
        rSacks.m_MemberPool.m_apItems = {pSack};
        const BeaconPlace place = {k_vSpot, 0, 0, CKGrpQ4BurriedBonus::k_Buried};
        const BeaconKind kind = {.m_ui8Code = CKGrpQ4BurriedBonus::k_ui8BeaconKind,
                                 .m_ui8Bits = CKGrpQ4BurriedBonus::k_ui32BitsPerBeacon,
                                 .m_pOwner = &rSacks};
        m_Spot = AddBeacons(m_Draft, 0, kind, {&place, 1}).front();
        Start();
        Play(0.5);
    }

    template <class T>
    static T& Get()
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level).front());
    }
    static CKGrpQ4BurriedBonus& Sacks() { return Get<CKGrpQ4BurriedBonus>(); }
    static bool IsUp() { return !Get<CKHkQ4BurriedBonus>().m_pNode->IsHidden(); }
    static bool IsTrapUp() { return !Sacks().m_pTrapNode->IsHidden(); }
    bool IsTaken() const { return Pages().m_pSrvBeacon->GetState(m_Spot) & CKGrpQ4BurriedBonus::k_Taken; }
    bool IsWayOpen()
    {
        CKPFPosition position = {k_vSpot};
        return Pages().m_pSrvPathFinding->LocateNode(position) &&
               Pages().m_pSrvPathFinding->IsWalkable(position, GetHero(1).GetPathAgent());
    }

    void Dive(f32 a_fDistance, bool a_bWatched = false) // by an enemy beside the spot
    {
        constexpr f32 k_fWay = 0.5f; // that it takes him ahead
        GetHero().PlaceAt(k_vSpot + CKVector3{a_fDistance, 0, -k_fWay}, {0, 0, 1});
        Play(0.1);
        Hold({Key::Space}, 0.1);
        Play(0.2);
        Hold({Key::Space}, 0.1);
        Play(0.2);
        CKHkQ4Enemy enemy;
        enemy.m_pNode = Sacks().m_pTrapNode;
        enemy.m_vPosition = k_vSpot + CKVector3{1.5f, 0, 0};
        if (a_bWatched)
            CKGrpEnemyBase::Get()->RegisterActive(&enemy);
        PressKey(Key::R);
        for (u32 i = 0; i < 200 && !GetHero().HasDiveLanded(); ++i)
            StepFrame();
        ReleaseKey(Key::R);
        CKGrpEnemyBase::Get()->UnregisterActive(&enemy);
        ASSERT_TRUE(GetHero().HasDiveLanded());
        StepFrame();
    }
    void Strike(f64 a_fSeconds = 0.1)
    {
        const Fist fist(GetHero(), k_vSpot + k_vWorldUp * 0.6f);
        Play(a_fSeconds);
    }

private:
    CNode* AddNode()
    {
        CNode* pNode = m_Draft.New<CNode>();
        m_Draft.m_pSceneRoot->AddChild(*pNode);
        return pNode;
    }

    CKBeaconRef m_Spot;
};
} // namespace

TEST(BuriedBonusTest, ADiveBringsUpWhatIsNear)
{
    struct Case
    {
        f32 m_fDistance;
        f32 m_fChance;
        bool m_bUp;
        bool m_bMark;
        bool m_bWatched = false;
    };
    for (const Case& c : {Case{0.5f, 1.0f, true, false},
                          {0.5f, 0.0f, false, true},
                          {0.5f, 1.0f, false, true, true},
                          {3.0f, 1.0f, false, true},
                          {6.0f, 1.0f, false, false}})
    {
        SCOPED_TRACE(testing::Message() << c.m_fDistance << " m, chance " << c.m_fChance << ", " << c.m_bWatched);
        SackMeadow meadow(c.m_fChance, 0.0f);
        EXPECT_TRUE(meadow.IsWayOpen());
        meadow.Dive(c.m_fDistance, c.m_bWatched);
        EXPECT_EQ(meadow.IsUp(), c.m_bUp);
        EXPECT_EQ(meadow.IsWayOpen(), !c.m_bUp);
        EXPECT_EQ(meadow.Sacks().m_pDigFx->HasLiveParticles(), c.m_bMark);
    }
}

TEST(BuriedBonusTest, NobodyIsBoundToOpenIt)
{
    SackMeadow meadow(1.0f, 0.0f);
    for (u32 i = 0; i < 2; ++i)
    {
        meadow.Dive(1.2f);
        EXPECT_TRUE(meadow.IsUp());
        meadow.Play(3.0);
        EXPECT_FALSE(meadow.IsUp());
        EXPECT_TRUE(meadow.IsWayOpen());
        EXPECT_FALSE(meadow.IsTaken());
    }
    meadow.Dive(1.2f);
    meadow.GetHero().PlaceAt({0, 0, 12}, {0, 0, 1}); // out of sight
    meadow.Play(1.0);
    EXPECT_TRUE(meadow.IsWayOpen());
}

// The blow that goes on from the dive doesn't count. After that each moment is good, until it is gone.
TEST(BuriedBonusTest, ABlowOpensItWhileItIsUp)
{
    for (const f64 wait : {0.3, 1.9})
    {
        SCOPED_TRACE(wait);
        SackMeadow meadow(1.0f, 0.0f);
        {
            const Fist blast(meadow.GetHero(), k_vSpot);
            meadow.Dive(1.2f);
            meadow.Play(0.1);
        }
        EXPECT_TRUE(meadow.IsUp());
        meadow.Play(wait);
        meadow.Strike();
        EXPECT_TRUE(meadow.IsTaken());
        EXPECT_TRUE(meadow.IsWayOpen()) << "friends walk over the place";
        EXPECT_EQ(meadow.GetVisible().size() + meadow.GetMoney(), k_ui32Pennies);
    }
}

TEST(BuriedBonusTest, AnEmptySpotIsFullAgainAfterAMinute)
{
    SackMeadow meadow(1.0f, 0.0f);
    meadow.Dive(0.5f);
    meadow.Play(0.4);
    meadow.Strike();
    meadow.Play(50.0, 0.1);
    meadow.Dive(0.5f);
    EXPECT_FALSE(meadow.IsUp());
    meadow.Play(10.0, 0.1);
    meadow.Dive(0.5f);
    EXPECT_TRUE(meadow.IsUp());
}

TEST(BuriedBonusTest, ATrapLeavesNothingBehind)
{
    const std::function<void(SackMeadow&)> k_aEnds[] = {
        [](SackMeadow& r) { r.Play(1.7); }, [](SackMeadow& r) { r.Loop().OnLevelRestart(); },
        [](SackMeadow& r) { r.Sacks().OnSectorUnloaded(1); }, [](SackMeadow& r) { r.Loop().OnLevelStop(); }};
    for (std::size_t i = 0; i < std::size(k_aEnds); ++i)
    {
        SCOPED_TRACE(i);
        SackMeadow meadow(1.0f, 1.0f);
        meadow.Dive(1.2f);
        meadow.Play(0.4);
        meadow.Strike();
        EXPECT_TRUE(meadow.IsTrapUp());
        EXPECT_FALSE(meadow.IsWayOpen());
        const u8 ui8Health = CKQ4GameManager::Get()->GetHealth();
        k_aEnds[i](meadow);
        const bool bHurt = CKQ4GameManager::Get()->GetHealth() < ui8Health;
        EXPECT_EQ(bHurt, i == 0) << "its burst hurts who stands there";
        EXPECT_FALSE(meadow.IsTrapUp());
        EXPECT_TRUE(meadow.IsWayOpen());
        EXPECT_TRUE(meadow.GetVisible().empty());
        EXPECT_EQ(meadow.GetMoney(), 0u);
    }
}

TEST(BuriedBonusTest, ATrapAlwaysComesDown)
{
    SackMeadow meadow(1.0f, 1.0f);
    meadow.Sacks().m_apKinds.front()->m_fTrapSpeed = 1.0f;
    meadow.Sacks().m_apKinds.front()->m_fTrapDecel = 0.0f;
    meadow.Dive(1.2f);
    meadow.Play(0.4);
    meadow.Strike();
    ASSERT_TRUE(meadow.IsTrapUp());
    meadow.Play(3.0);
    EXPECT_FALSE(meadow.IsTrapUp());
}
