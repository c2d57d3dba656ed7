// The organ by the lake, played on the hats of its band.

#include "core/CKAngles.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "sample/ui/Screens.h"
#include "script/CKSrvCinematic.h"
#include "showcase/CKHkShowMover.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/WrittenWorld.h"
#include "world/CCollisionMeshBase.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace
{
using Organ = CKHkQ4SoundActivator;

class OrganTest : public testing::Test
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfValleys)},
                       [](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes(GetLakeStage().At(0, 7.0f));
                           AddStageWagon(a_rShop);
                           Screens screens(a_rShop.m_rWorld, a_rShop.m_rLevel,
                                           MakeLook(a_rShop.m_rWorld, a_rShop.m_rLevel));
                           AddMusicDisplays(screens);
                           a_rShop.Finish();
                       });
        StartWrittenWorld(m_Data.m_Path);
        Wait(0.5f);
        GetHero().SetInvulnerable(GetOrgan(), true); // he only stands there
    }

    void Wait(f32 a_fSeconds, bool a_bDraws = false) // unseen, nobody's arm moves
    {
        constexpr f32 k_fStep = 1.0f / 16.0f;
        for (; a_fSeconds > 0.0f; a_fSeconds -= k_fStep)
        {
            if (!a_bDraws)
                Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine.StepFrame(k_fStep);
        }
    }
    // Until it listens.
    bool WaitForTurn(f32 a_fAtMost = 30.0f)
    {
        for (; a_fAtMost > 0.0f && GetOrgan().GetCurrentGroup() == Organ::k_ui32Groups; a_fAtMost -= 0.25f)
            Wait(0.25f);
        return GetOrgan().GetCurrentGroup() < Organ::k_ui32Groups;
    }
    // As if a hero had struck somebody with such a lamp.
    void Strike(u32 a_ui32Group)
    {
        GetOrgan().OnNoteInput(a_ui32Group, false, GetHero().GetPosition(), &GetHero());
        Wait(1.5f);
    }

    // By their colours.
    static std::map<u32, CKVector3> GetBand()
    {
        std::map<u32, CKVector3> places;
        for (const CKHkEnemyBase* pEnemy : CKGrpQ4Enemy::Get()->GetActiveEnemies())
            if (const auto* pPlayer = CastTo<CKHkQ4Enemy>(pEnemy); pPlayer->m_ui32HitPoints != 0)
                places[pPlayer->m_ui32LightState] = pPlayer->m_vPosition;
        return places;
    }

    template <class T>
    static auto GetAll()
    {
        return Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level);
    }
    static CKHeroAccess& GetHero() { return *CKQ4GameManager::Get()->GetHeroGroup()->GetControlledHeroes().front(); }
    static Organ& GetOrgan() { return static_cast<Organ&>(*GetAll<Organ>().front()); }
    static bool IsWagonAway()
    {
        for (CKBaseObject* pObject : GetAll<CKHkShowMover>())
            if (const auto& rMover = static_cast<CKHkShowMover&>(*pObject); rMover.m_pNode && rMover.m_pBarrier)
                return (rMover.m_pBarrier->m_ui16Flags & CCollisionMeshBase::k_Enabled) == 0;
        return false;
    }

private:
    const TempFolder m_Data{"OrganTest"};
    EngineBox m_Engine{CKFullClassId(0)};
};

TEST_F(OrganTest, OnlyItsMelodiesMoveTheWagon)
{
    constexpr f32 k_fIdle = 8.0f; // a note lasts as long as the hero's movement, and here he only stands
    f32 patience = 10.0f;
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    for (const Organ::Melody& rMelody : GetOrgan().m_aMelodies)
    {
        ASSERT_TRUE(WaitForTurn(patience));
        patience = 3.0f; // nobody likes to wait for the next one
        Strike(GetOrgan().GetCurrentGroup());
        Wait(k_fIdle);
        Strike((GetOrgan().GetCurrentGroup() + 1) % Organ::k_ui32Groups); // wrong: it wants all of it again
        for (u32 i = 0; i < 10 && GetOrgan().GetCurrentGroup() != GetOrgan().GetNoteGroup(0); ++i)
            Wait(1.0f);
        EXPECT_EQ(GetOrgan().GetCurrentGroup(), GetOrgan().GetNoteGroup(0));
        EXPECT_FALSE(IsWagonAway());
        for (std::size_t i = 0; i < rMelody.m_aui8Notes.size(); ++i)
            Strike(GetOrgan().GetCurrentGroup());
        EXPECT_EQ(GetOrgan().GetCurrentGroup(), Organ::k_ui32Groups) << "it plays along";
    }
    Wait(1.5f);
    EXPECT_TRUE(Pages().m_pSrvCinematic->HidesHud()) << "nobody likes to wait for the wagon either";
    Wait(37.0f); // with the fireworks
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
    EXPECT_TRUE(IsWagonAway());
    CKQ4GameManager::Get()->RequestLevel(1);
    Wait(1.0f);
    EXPECT_TRUE(IsWagonAway()) << "for good";
}

// All four colours are there while it wants them, and nobody stays when it is given up.
TEST_F(OrganTest, TheBandComesAndGoesWithIt)
{
    const CKGrpQ4Enemy& rEnemies = *CKGrpQ4Enemy::Get();
    EXPECT_TRUE(rEnemies.GetActiveEnemies().empty());
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    Wait(12.0f);
    std::set<u32> colours;
    for (const CKHkEnemyBase* pEnemy : rEnemies.GetActiveEnemies())
        colours.insert(static_cast<const CKHkQ4Enemy*>(pEnemy)->m_ui32LightState);
    EXPECT_EQ(colours, (std::set<u32>{0, 1, 2, 3}));
    constexpr f32 k_fNoBlowReachesTwo = 5.4f;
    for (const CKHkEnemyBase* pEnemy : rEnemies.GetActiveEnemies())
        for (const CKHkEnemyBase* pOther : rEnemies.GetActiveEnemies())
            EXPECT_TRUE(pEnemy == pOther ||
                        DistanceVector3(pEnemy->m_vPosition, pOther->m_vPosition) > k_fNoBlowReachesTwo);
    ASSERT_TRUE(WaitForTurn());
    SendMessage(GetOrgan(), k_MsgSetStart);
    Wait(8.0f);
    EXPECT_FALSE(GetOrgan().IsRunning());
    EXPECT_TRUE(rEnemies.GetActiveEnemies().empty());
}

// It has to listen before it can be given up.
TEST_F(OrganTest, WhoeverRunsOffWhileItBeginsLeavesItSilent)
{
    const CKVector3 vBefore = GetHero().GetPosition();
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    Wait(0.5f);
    GetHero().PlaceAt(Land(GetLieOfValleys).Drop(GetRoad().At(GetRoad().GetPass(k_Lakeside))).m_vPoint, {0, 0, 1});
    Wait(15.0f);
    EXPECT_FALSE(GetOrgan().IsRunning());
    GetHero().PlaceAt(vBefore, {0, 0, 1});
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    EXPECT_TRUE(WaitForTurn());
}

TEST_F(OrganTest, WhoeverIsStruckFirstEachColourKeepsItsPlace)
{
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    Wait(12.0f);
    const std::map<u32, CKVector3> before = GetBand();
    ASSERT_EQ(before.size(), Organ::k_ui32Groups);
    const CKVector3 vMiddle = (before.at(0) + before.at(3)) * 0.5f;
    for (const u32 colour : {3u, 2u})
    {
        const CKVector3 vWay = GetLevelWay(vMiddle, before.at(colour));
        GetHero().PlaceAt(before.at(colour) - vWay, vWay);
        GetHero().Self().m_vWantedDirection = vWay;
        Wait(0.1f, true);
        TapKey(platform::Key::F);
        Wait(0.5f, true);
    }
    EXPECT_EQ(GetBand().size(), Organ::k_ui32Groups - 2);
    Wait(12.0f);
    const std::map<u32, CKVector3> after = GetBand();
    ASSERT_EQ(after.size(), Organ::k_ui32Groups);
    for (const auto& [colour, vPlace] : before)
        EXPECT_LT(DistanceXZ(after.at(colour), vPlace), 0.6f) << colour;
}

TEST_F(OrganTest, ABlowFindsWhoeverIsNearAndHeStaysAwayForAWhile)
{
    SendMessage(GetOrgan(), k_MsgSwitchOn);
    Wait(12.0f);
    const CKVector3 vAway = GetLevelWay(GetBand().at(2), GetBand().at(1));
    for (const f32 distance : {1.0f, 2.3f})
    {
        SCOPED_TRACE(distance);
        GetHero().PlaceAt(GetBand().at(1) + vAway * distance, {-vAway.z, 0, vAway.x}); // he looks past him
        Wait(0.1f, true);
        TapKey(platform::Key::F);
        Wait(3.5f, true);
        EXPECT_FALSE(GetBand().contains(1));
        Wait(6.0f);
        EXPECT_TRUE(GetBand().contains(1));
    }

    // On the way from one to another, no blow meets whoever stands beside it.
    const CKVector3 vFrom = GetBand().at(2), vWay = GetLevelWay(vFrom, GetBand().at(0));
    GetHero().PlaceAt(vFrom + vWay * DotVector3(GetBand().at(1) - vFrom, vWay), vWay);
    Wait(0.1f, true);
    TapKey(platform::Key::F);
    Wait(1.0f, true);
    EXPECT_EQ(GetBand().size(), Organ::k_ui32Groups);
}
} // namespace
