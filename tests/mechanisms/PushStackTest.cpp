// Blocks that are pushed by keys, at any frame rate.

#include "engine/CKMessages.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKHkPushStackType1.h"
#include "tests/mechanisms/Mischief.h"

#include <algorithm>
#include <array>

namespace
{
using platform::Key;
using Block = PushBox::Block;
constexpr std::array k_afFrameRates = {15.0f, 30.0f, 60.0f, 144.0f};
constexpr CKVector3 k_vToX = {1, 0, 0}, k_vFromX = {-1, 0, 0}, k_vToZ = {0, 0, 1}, k_vFromZ = {0, 0, -1};

TEST(PushStack, AHeroMovesItFromCellToCellAtAnyFrameRate)
{
    struct Lane
    {
        const char* m_szName;
        CKVector3 m_vWay;
        CKVector3 m_vEnd; // from where it began
        std::function<void(PushBox&, const CKVector3&)> m_Build = [](PushBox&, const CKVector3&) {};
        f32 m_fHeight = 0.0f; // where it begins
        f32 m_fSeconds = 2.1f;
    };
    const auto addTerrace = [](PushBox& b, const CKVector3& v) {
        b.AddSolid(b.AddNode(v + CKVector3{0, 0, -1.5f}), {3, 1, 4});
    }; // half a metre beyond the block
    const Lane aLanes[] = {
        {"push", k_vToZ, {0, 0, 3}},
        {"pull", k_vFromZ, {0, 0, -3}},
        {"left", k_vToX, {3, 0, 0}},
        {"right", k_vFromX, {-3, 0, 0}},
        {"wall",
         k_vToZ,
         {0, 0, 1},
         [](PushBox& b, const CKVector3& v) {
             b.AddSolid(b.AddNode(v + k_vToZ * 2.0f), {3, 2, 1});
         }},
        {"kerb",
         k_vToZ,
         {0, 0, 1},
         [](PushBox& b, const CKVector3& v) {
             b.AddSolid(b.AddNode(v + k_vToZ * 2.0f), {3, 0.4f, 1});
         }},
        {"another block", k_vToZ, {0, 0, 1}, [](PushBox& b, const CKVector3& v) { b.AddBlock(v + k_vToZ * 2.0f); }},
        {"edge", k_vToZ, {0, -1, 1}, addTerrace, 1.0f},
        {"edge aside", k_vToX, {2, -1, 0}, addTerrace, 1.0f},
        {"onto another block",
         k_vToZ,
         {0, 0, 1},
         [&](PushBox& b, const CKVector3& v)
         {
             addTerrace(b, v);
             b.AddBlock(v + k_vToZ);
         },
         1.0f,
         0.7f}, // or it would go on, over the other edge
        {"plate",
         k_vToZ,
         {0, 0, 3},
         [](PushBox& b, const CKVector3& v)
         {
             auto& rStone = b.Add<CKHkPressionStone>(v + k_vToZ * 3.0f);
             rStone.m_pButtonNode = &b.AddNode(v + k_vToZ * 3.0f);
             rStone.m_apKeyObjects[0] = &b.AddTop(*rStone.m_pButtonNode, 0.8f, 0.08f);
             rStone.m_ui32Flags |= CKHkPressionStone::k_FeelsThings;
         }},
        {"a friend", k_vToZ, {0, 0, 3}},
        {"ground without a bottom",
         k_vToZ,
         {}, // it is back at home, and he runs after it
         [](PushBox& b, const CKVector3& v)
         {
             b.AddSolid(b.AddNode(v + CKVector3{0, -0.05f, 3}), {3, 0.1f, 3}).m_ui16StateFlags =
                 CCollisionMeshBase::k_Bottomless;
         }},
    };
    constexpr u32 k_ui32Onto = 9, k_ui32Friend = 11, k_ui32Swallowed = 12; // a hero falls there, too: it comes last
    const auto getStart = [](u32 a_ui32Lane)
    {
        return a_ui32Lane == k_ui32Swallowed
                   ? CKVector3{-9.5f, 0, -5.5f} // in between
                   : CKVector3{f32(a_ui32Lane % 4) * 10.0f - 14.5f, 0, f32(a_ui32Lane / 4) * 12.0f - 11.5f};
    };
    for (const f32 rate : k_afFrameRates)
    {
        PushBox box;
        for (u32 i = 0; i < std::size(aLanes); ++i)
        {
            aLanes[i].m_Build(box, getStart(i));
            box.AddBlock(getStart(i) + k_vWorldUp * aLanes[i].m_fHeight);
        }
        box.Open(rate);
        box.LeaveFriends();
        for (u32 i = 0; i < std::size(aLanes); ++i)
        {
            SCOPED_TRACE(testing::Message() << aLanes[i].m_szName << " at " << rate);
            const CKVector3 vStart = getStart(i) + k_vWorldUp * aLanes[i].m_fHeight;
            Block& rBlock = box.FindBlock(vStart);
            box.TakeHold(k_vToZ, rBlock);
            ASSERT_EQ(rBlock.GetHero(), &box.GetHero());
            if (i == k_ui32Friend)
                box.GetHero(1).PlaceAt(vStart + k_vToZ * 2.0f, k_vFromZ);
            box.Push(aLanes[i].m_vWay, aLanes[i].m_fSeconds);
            box.Wait(0.8f);
            ReleaseKey(Key::F);
            box.Wait(i == k_ui32Swallowed ? 2.0f : 1.0f);
            const CKVector3 vMoved = rBlock.GetFoot() - vStart;
            EXPECT_LT(DistanceVector3(vMoved, aLanes[i].m_vEnd), 0.02f)
                << vMoved.x << ", " << vMoved.y << ", " << vMoved.z;
            EXPECT_EQ(rBlock.GetState(), Block::k_Idle);
            EXPECT_FALSE(rBlock.GetHero() || box.GetHero().GetOwner());
            EXPECT_EQ(rBlock.GetBelow() != nullptr, i == k_ui32Onto);
            const CKVector3 vFriend = box.GetHero(1).GetPosition() - rBlock.GetFoot();
            EXPECT_FALSE(std::abs(vFriend.x) < 0.45f && std::abs(vFriend.z) < 0.45f && vFriend.y < 0.9f);
        }
        EXPECT_EQ(box.CountBlockedCells(), 14u); // of fifteen blocks, one stands on another
        EXPECT_TRUE(box.Get<CKHkPressionStone>().IsPressedByThing());
    }
}

// He gets free on every way, and the block lies in a cell.
TEST(PushStack, NobodyStaysAttached)
{
    PushBox box;
    box.AddBlock({0.5f, 0, 0.5f});
    box.Open();
    box.LeaveFriends();
    Block& rBlock = box.GetBlock();
    CKHkQ4Hero& rHero = box.GetHero();
    const std::pair<const char*, std::function<void()>> aWays[] = {
        {"a hit",
         [&] {
             rHero.ApplyKnockBack({4, 3, 1}, {0, 0, 9}, CKHitQuery::Facing::AsHeStands, false);
         }},
        {"another hero", [&] { box.GetGroup().SwitchControl(0, 1, {.m_bAtOnce = true}); }},
        {"somebody more important",
         [&]
         {
             EXPECT_TRUE(rHero.AttachToOwner(*CKQ4GameManager::Get(), CKHeroAccess::k_AttachAlways));
             rHero.DetachFromOwner();
         }},
        {"it is hidden", [&] { SendMessage(rBlock, Block::k_MsgHide); }},
        {"it goes home", [&] { SendMessage(rBlock, Block::k_MsgGoHome); }},
        {"a restart", [&] { box.Loop().OnLevelRestart(); }},
        {"its sector goes", [&] { box.Leave(); }},
    };
    for (const f32 moment : {0.0f, 0.35f}) // while he stands, and on the way
        for (const auto& [szName, lose] : aWays)
        {
            SCOPED_TRACE(testing::Message() << szName << ", " << moment);
            box.TakeHold(k_vToZ, rBlock);
            ASSERT_EQ(rBlock.GetHero(), &rHero);
            const CKVector3 vFrom = rBlock.GetFoot();
            const Key eKey = box.FindKey(k_vToZ);
            if (moment > 0.0f)
                PressKey(eKey);
            box.Wait(moment);
            lose();
            ReleaseKey(eKey);
            ReleaseKey(Key::F);
            box.Return();
            SendMessage(rBlock, Block::k_MsgShow);
            if (box.GetGroup().GetLeader() != &rHero)
                box.GetGroup().SwitchControl(1, 0, {.m_bAtOnce = true});
            box.Wait(1.5f);
            EXPECT_FALSE(rHero.GetOwner() || rBlock.GetHero());
            EXPECT_EQ(rBlock.GetState(), Block::k_Idle);
            const bool bTaken = std::string_view(szName) == "another hero";
            EXPECT_TRUE(!bTaken || DistanceVector3(rBlock.GetFoot(), vFrom) < 0.02f) << "its move began there";
            const CKVector3 vFoot = rBlock.GetFoot() + CKVector3{100.5f, 0, 100.5f};
            EXPECT_LT(std::abs(std::round(vFoot.x) - vFoot.x) + std::abs(std::round(vFoot.z) - vFoot.z), 0.01f);
            EXPECT_EQ(box.CountBlockedCells(), 1u);
        }
}

TEST(PushStack, AFriendHelpsToLiftATallOne)
{
    for (const f32 rate : {15.0f, 144.0f})
    {
        SCOPED_TRACE(rate);
        PushBox box;
        box.AddBlock({0.5f, 0, 0.5f}).m_ui32Flags |= Block::k_TwoHigh;
        box.AddSolid(box.AddNode({0.5f, 0, 2.5f}), {3, 1, 3});
        box.Open(rate);
        Block& rBlock = box.GetBlock();
        box.TakeHold(k_vToZ, rBlock);
        ASSERT_EQ(rBlock.GetHero(), &box.GetHero());
        const auto tap = [&]
        {
            ReleaseKey(Key::F);
            box.Wait(0.1f);
            PressKey(Key::F);
            box.Wait(0.15f);
        };
        tap();
        EXPECT_EQ(rBlock.GetState(), Block::k_GatherTeam);
        for (u32 i = 0; i < 20 && rBlock.GetState() == Block::k_GatherTeam; ++i)
            box.Wait(0.3f);
        EXPECT_EQ(box.GetHero(1).GetOwner(), &rBlock);
        for (u32 i = 0; i < 12; ++i)
            tap();
        ReleaseKey(Key::F);
        box.Wait(2.0f);
        EXPECT_LT(DistanceVector3(rBlock.GetFoot(), {0.5f, 1, 1.5f}), 0.02f) << rBlock.GetFoot().y;
        for (const u32 hero : {0u, 1u})
            EXPECT_FALSE(box.GetHero(hero).GetOwner());
        EXPECT_EQ(box.CountBlockedCells(), 1u);
    }
}

// It has gone up a kerb, from which it would glide back as soon as it lies there.
TEST(PushStack, ATallOneOnItsWayBackForgetsThatWithARestart)
{
    constexpr CKVector3 k_vHome = {0.5f, 0.3f, 0.5f};
    PushBox box;
    box.AddBlock(k_vHome).m_ui32Flags |= Block::k_TwoHigh | Block::k_HomeAtRestart;
    box.AddTop(box.AddNode(FlattenXZ(k_vHome)), 0.9f, k_vHome.y);
    box.AddSolid(box.AddNode({0.5f, 0, 1.5f}), {1, 0.7f, 1});
    box.Open();
    Block& rBlock = box.GetBlock();
    box.TakeHold(k_vToZ, rBlock);
    for (u32 i = 0; i < 40 && rBlock.GetState() != Block::k_Fall; ++i)
    {
        ReleaseKey(Key::F);
        box.Wait(0.1f);
        PressKey(Key::F);
        for (u32 step = 0; step < 5 && rBlock.GetState() != Block::k_Fall; ++step)
            box.Wait(0.03f);
    }
    ReleaseKey(Key::F);
    ASSERT_EQ(rBlock.GetState(), Block::k_Fall);
    box.Loop().OnLevelRestart();
    box.Wait(0.3f);
    ASSERT_LT(DistanceVector3(rBlock.GetFoot(), k_vHome), 0.01f);
    CastTo<CDynamicGround>(const_cast<CKBaseObject*>(rBlock.GetKey()))->SetEnabled(false);
    box.Wait(1.5f);
    EXPECT_LT(DistanceVector3(rBlock.GetFoot(), FlattenXZ(k_vHome)), 0.01f);
}

TEST(PushStack, WhoeverPullsItFromUnderAnotherOneKeepsHoldAndTakesThatAlong)
{
    PushBox box;
    for (const f32 height : {0.0f, 1.0f})
        box.AddBlock({0.5f, height, 0.5f});
    box.Open();
    box.LeaveFriends();
    Block& rBlock = box.FindBlock({0.5f, 0, 0.5f});
    box.TakeHold(k_vToZ, rBlock);
    ASSERT_TRUE(rBlock.GetAbove());
    box.Push(k_vFromZ, 4.0f);
    box.Wait(1.0f);
    EXPECT_EQ(rBlock.GetHero(), &box.GetHero());
    EXPECT_LT(rBlock.GetFoot().z, -1.4f);
    EXPECT_LT(DistanceVector3(rBlock.GetAbove()->GetFoot(), rBlock.GetFoot() + k_vWorldUp), 0.01f);
    ReleaseKey(Key::F);
}

TEST(PushStack, WhoeverMovesItAsideStepsAlongOverUnevenGround)
{
    PushBox box;
    box.AddBlock({0.5f, 0, 0.5f});
    box.AddTop(box.AddNode({1.5f, 0, -0.5f}), 1.0f, 0.4f);
    box.Open();
    box.LeaveFriends();
    box.TakeHold(k_vToZ, box.GetBlock());
    box.Push(k_vToX, 0.5f);
    box.Wait(1.0f);
    EXPECT_NEAR(box.GetBlock().GetFoot().x, 1.5f, 0.01f);
    EXPECT_LT(DistanceXZ(box.GetHero().GetPosition(), {1.5f, 0, -0.5f}), 0.4f) << "he is still before the same side";
    EXPECT_NEAR(box.GetHero().GetPosition().y, 0.4f, 0.05f);
    ReleaseKey(Key::F);
}

TEST(PushStack, NobodyCallsForHelpOnceHeHasLetGo)
{
    PushBox box;
    box.AddBlock({0.5f, 0, 0.5f}).m_ui32Flags |= Block::k_TwoHigh;
    box.AddSolid(box.AddNode({0.5f, 0, 2.5f}), {3, 1, 3});
    box.m_pGroup->m_pSounds = box.AddTone();
    box.Open();
    Block& rBlock = box.GetBlock();
    const CKSound& rCall = *box.Get<CKGrpPushStack>().m_pSounds->m_apSounds.front();
    const std::pair<const char*, std::function<void()>> aWays[] = {
        {"he runs away", [&] { box.Push(k_vFromZ, 1.0f); }},
        {"somebody more important", [&] { SendMessage(rBlock, k_MsgHeroRelease, &box.GetHero()); }},
        {"it goes home", [&] { SendMessage(rBlock, Block::k_MsgGoHome); }},
        {"its sector goes", [&] { box.Leave(); }},
    };
    for (const auto& [szName, lose] : aWays)
    {
        SCOPED_TRACE(szName);
        box.GetHero(1).PlaceAt({-9.5f, 0, -9.5f}, k_vToZ);
        box.TakeHold(k_vToZ, rBlock);
        ReleaseKey(Key::F);
        box.Wait(0.1f);
        PressKey(Key::F);
        box.Wait(0.3f);
        ASSERT_EQ(rBlock.GetState(), Block::k_GatherTeam);
        ASSERT_TRUE(rCall.IsPlaying());
        ReleaseKey(Key::F);
        lose();
        box.Wait(0.2f);
        EXPECT_FALSE(rBlock.GetHero());
        EXPECT_FALSE(rCall.IsPlaying());
        box.Return();
    }
}

// Whoever comes second has his back to it, and doesn't stand where he has to hold on.
TEST(PushStack, TwoPlayersLiftATallOne)
{
    for (const f32 rate : {15.0f, 144.0f})
    {
        SCOPED_TRACE(rate);
        PushBox box;
        box.AddBlock({0.5f, 0, 0.5f}).m_ui32Flags |= Block::k_TwoHigh;
        box.AddBlock({0.5f, 0, 1.5f});
        box.Open(rate);
        CKQ4GameManager::Get()->SetPlayerCount(2);
        box.Wait(0.3f);
        Block& rBlock = box.FindBlock({0.5f, 0, 0.5f});
        box.GetHero(1).PlaceAt({-1.6f, 0, -0.6f}, k_vFromX);
        box.TakeHold(k_vToZ, rBlock);
        EXPECT_TRUE(rBlock.CanBeLifted());
        PressKey(Key::RightShift);
        box.Wait(2.5f);
        ASSERT_EQ(box.GetHero(1).GetOwner(), &rBlock);
        ASSERT_EQ(rBlock.GetState(), Block::k_TeamPush);
        for (u32 i = 0; i < 12; ++i)
            for (const Key eKey : {Key::F, Key::RightShift})
            {
                ReleaseKey(eKey);
                box.Wait(0.1f);
                PressKey(eKey);
                box.Wait(0.1f);
            }
        for (const Key eKey : {Key::F, Key::RightShift})
            ReleaseKey(eKey);
        box.Wait(2.0f);
        EXPECT_LT(DistanceVector3(rBlock.GetFoot(), {0.5f, 1, 1.5f}), 0.02f) << rBlock.GetFoot().y;
        EXPECT_LT(DistanceXZ(box.GetHero().GetPosition(), {0.5f, 0, 0.5f}), 0.3f) << "he has gone with it";
        for (const u32 hero : {0u, 1u})
            EXPECT_FALSE(box.GetHero(hero).GetOwner());
        EXPECT_FALSE(rBlock.CanBeLifted());
    }
}

TEST(PushStack, APressTakesItAndAnotherOneLetsGoUnlessTheButtonHoldsIt)
{
    PushBox box;
    box.AddBlock({0.5f, 0, 0.5f}).m_ui32Flags &= ~Block::k_HeldByButton;
    box.Open();
    box.LeaveFriends();
    const Block& rBlock = box.GetBlock();
    box.TakeHold(k_vToZ, box.GetBlock());
    ReleaseKey(Key::F);
    box.Wait(1.0f);
    EXPECT_EQ(rBlock.GetHero(), &box.GetHero());
    PressKey(Key::F);
    box.Wait(1.5f);
    EXPECT_FALSE(rBlock.GetHero()) << "the same press doesn't take it again";
    ReleaseKey(Key::F);
}

TEST(PushStack, IsWhereItBelongsAfterARestartAndAnotherSector)
{
    constexpr CKVector3 k_vHome = {0.5f, 2, 0.5f};
    PushBox box;
    box.AddBlock(k_vHome);
    box.AddSolid(box.AddNode({0.5f, 0, -1.0f}), {3, 2, 4});
    box.AddSolid(box.AddNode({0.5f, -0.05f, 3.0f}), {3, 0.1f, 3}).m_ui16StateFlags = CCollisionMeshBase::k_Bottomless;
    box.Open();
    box.LeaveFriends();
    Block& rBlock = box.GetBlock();
    const std::pair<const char*, std::function<void()>> aWays[] = {{"a restart", [&] { box.Loop().OnLevelRestart(); }},
                                                                   {"another sector", [&]
                                                                    {
                                                                        box.Leave();
                                                                        box.Return();
                                                                    }}};
    for (const auto& [szName, happen] : aWays)
    {
        SCOPED_TRACE(szName);
        for (const f32 fallen : {0.1f, 1.2f}) // on its way, and swallowed
        {
            box.TakeHold(k_vToZ, rBlock);
            PressKey(box.FindKey(k_vToZ));
            for (u32 i = 0; i < 60 && rBlock.GetState() != Block::k_Fall; ++i)
                box.Wait(0.05f);
            ReleaseKey(box.FindKey(k_vToZ));
            ReleaseKey(Key::F);
            ASSERT_EQ(rBlock.GetState(), Block::k_Fall);
            box.Wait(fallen);
            happen();
            box.Wait(0.5f);
            EXPECT_LT(DistanceVector3(rBlock.GetFoot(), k_vHome), 0.01f) << rBlock.GetFoot().y;
            EXPECT_FALSE(rBlock.IsHidden());
        }
        SendMessage(rBlock, Block::k_MsgHide);
        happen();
        box.Wait(0.1f);
        EXPECT_TRUE(rBlock.IsHidden());
        SendMessage(rBlock, Block::k_MsgShow);
        box.Wait(0.1f);
    }
    rBlock.m_v3SolvedPosition = {-4.5f, 0, 0.5f};
    rBlock.SetEnabled(true);
    for (const bool bBegins : {false, true}) // only then it is where progress has put it
    {
        aWays[bBegins ? 0 : 1].second();
        box.Wait(0.1f);
        EXPECT_LT(DistanceVector3(rBlock.GetFoot(), bBegins ? rBlock.m_v3SolvedPosition : k_vHome), 0.01f);
    }
    for (const Block::Message eMessage : {Block::k_MsgGoHome, Block::k_MsgHide}) // in one frame
        SendMessage(rBlock, eMessage);
    box.Wait(0.1f);
    EXPECT_TRUE(rBlock.IsHidden());
}

TEST(PushStack, ARunawayFleesUntilItIsCornered)
{
    using Runaway = CKHkPushStackType1;
    for (const f32 rate : {15.0f, 144.0f})
    {
        SCOPED_TRACE(rate);
        PushBox box;
        box.AddBlock<Runaway>({0.5f, 0, 0.5f});
        for (const auto& [x, z, width, depth] :
             {std::array{0.5f, 5.5f, 3.0f, 1.0f}, {2.0f, 3.0f, 1, 6}, {-1.0f, 3.0f, 1, 6}})
            box.AddSolid(box.AddNode({x, 0, z}), {width, 2, depth});
        box.Open(rate);
        box.LeaveFriends();
        auto& rBlock = static_cast<Runaway&>(box.GetBlock());
        box.GetHero().PlaceAt({0.5f, 0, -1.8f}, k_vToZ);
        box.Wait(0.4f);
        EXPECT_GT(rBlock.GetFoot().z, 0.6f);
        box.GetHero().PlaceAt({0.5f, 0, 1.6f}, k_vToZ);
        box.Wait(1.2f);
        EXPECT_TRUE(rBlock.IsCornered());
        EXPECT_LT(DistanceVector3(rBlock.GetFoot(), {0.5f, 0, 4.5f}), 0.02f) << rBlock.GetFoot().z;
        box.TakeHold(k_vToZ, rBlock);
        EXPECT_EQ(rBlock.GetHero(), &box.GetHero());
        ReleaseKey(Key::F);
        box.Wait(1.0f);
        EXPECT_FALSE(box.GetHero().GetOwner());
        EXPECT_EQ(box.CountBlockedCells(), 1u);
    }
}

TEST(PushStack, WhoeverPushesARunawayStaysWithItAndWhoeverPullsItLosesIt)
{
    PushBox box;
    box.AddBlock<CKHkPushStackType1>({0.5f, 0, 0.5f});
    box.AddSolid(box.AddNode({0, 0, 6}), {13, 2, 1});
    for (const f32 x : {-6.0f, 6.0f})
        box.AddSolid(box.AddNode({x, 0, 0}), {1, 2, 13});
    box.Open();
    box.LeaveFriends();
    const Block& rBlock = box.GetBlock();
    box.GetHero().PlaceAt({0.5f, 0, -1.5f}, k_vToZ);
    box.Wait(1.5f);
    ASSERT_NEAR(rBlock.GetFoot().z, 4.5f, 0.02f);
    box.TakeHold(k_vToX, box.GetBlock());
    for (const auto& [vWay, end] : {std::pair(k_vToX, 4.5f), {k_vFromX, -4.5f}})
    {
        SCOPED_TRACE(end);
        box.Push(vWay, 0.5f);
        box.Wait(3.5f);
        EXPECT_NEAR(rBlock.GetFoot().x, end, 0.02f);
        EXPECT_EQ(rBlock.GetHero() != nullptr, end > 0.0f);
    }
    ReleaseKey(Key::F);
}

// Two players who push whatever is near, with all that may happen meanwhile.
TEST(PushStack, AFieldIsInOrderWhoeverHasPlayedThere)
{
    constexpr u32 k_ui32Blocks = 8, k_ui32Rounds = 24;
    PushBox box;
    box.AddSolid(box.AddNode({3, 0, 3}), {4, 1, 4});
    for (u32 i = 0; i < k_ui32Blocks; ++i)
        box.AddBlock(i < 2 ? CKVector3{2.5f + f32(i), 1, 2.5f}
                           : CKVector3{f32(i % 3) * 2 - 3.5f, 0, f32(i / 3) * 2 - 2.5f});
    for (const auto& [x, z, width, depth] :
         {std::array{0.0f, 7.5f, 16.0f, 1.0f}, {0, -7.5f, 16, 1}, {7.5f, 0, 1, 16}, {-7.5f, 0, 1, 16}})
        box.AddSolid(box.AddNode({x, 0, z}), {width, 3, depth});
    box.Open(30.0f);
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.Wait(0.3f);

    Mischief mischief(box, 5);
    for (u32 round = 0; round < k_ui32Rounds; ++round)
    {
        for (u32 player = 0; player < 2; ++player)
        {
            const CKVector3 vBlock = box.GetBlock(mischief.Draw(k_ui32Blocks)).GetFoot();
            const CKVector3 vWay = std::array{k_vToX, k_vFromX, k_vToZ, k_vFromZ}[mischief.Draw(4)];
            if (!box.GetHero(player).GetOwner())
                box.GetHero(player).PlaceAt(vBlock - vWay * 0.9f, vWay);
        }
        box.Wait(0.1f);
        mischief.HoldOn();
        box.Wait(0.6f);
        for (u32 push = 0; push < 3; ++push)
        {
            for (const auto& raeKeys : Mischief::k_aaeKeys)
                PressKey(raeKeys[mischief.Draw(4)]);
            box.Wait(0.2f + 0.1f * f32(mischief.Draw(14)));
            if (mischief.Disturb(16, box.GetBlock(mischief.Draw(k_ui32Blocks))) == 4)
                for (u32 i = 0; i < k_ui32Blocks; ++i)
                    SendMessage(box.GetBlock(i), Block::k_MsgGoHome);
            mischief.LetSticksGo();
        }
        mischief.LetGo();
        box.Wait(2.5f);

        SCOPED_TRACE(round);
        for (u32 i = 0; i < 3; ++i)
            ASSERT_FALSE(box.GetHero(i).GetOwner()) << i;
        u32 grounded = 0;
        for (u32 i = 0; i < k_ui32Blocks; ++i)
        {
            SCOPED_TRACE(i);
            const Block& rBlock = box.GetBlock(i);
            const CKVector3 vFoot = rBlock.GetFoot();
            ASSERT_EQ(rBlock.GetState(), Block::k_Idle);
            grounded += !rBlock.GetBelow();
            if (const Block* pBelow = rBlock.GetBelow())
            {
                EXPECT_EQ(pBelow->GetAbove(), &rBlock);
                EXPECT_LT(DistanceVector3(pBelow->GetFoot() + k_vWorldUp, vFoot), 0.01f);
            }
            else
                EXPECT_NEAR(vFoot.y, vFoot.x > 1 && vFoot.x < 5 && vFoot.z > 1 && vFoot.z < 5 ? 1.0f : 0.0f, 0.01f);
            for (u32 other = 0; other < i; ++other)
                EXPECT_GT(DistanceVector3(box.GetBlock(other).GetFoot(), vFoot), 0.99f) << other;
        }
        EXPECT_EQ(box.CountBlockedCells(), grounded);
    }
}
} // namespace
