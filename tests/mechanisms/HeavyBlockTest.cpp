// A cart that takes a whole team.

#include "core/CKQuaternion.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "render/CSGHotSpot.h"
#include "tests/mechanisms/Mischief.h"
#include "tests/mechanisms/Rides.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{
using platform::Key;
using Cart = CKHkPushObstacle;
constexpr CKVector3 k_vAhead = {0, 0, 1}, k_vHome = {0.5f, 0, -4.0f};

// Three cells wide and two long; it is pushed along z.
Cart& AddCart(MecaMeadow& a_rBox)
{
    CAnimationDictionary* pClips = AddPushingClips(a_rBox.m_Draft);
    Cart& rCart = a_rBox.Add<Cart>(k_vHome);
    rCart.m_pStandingNode = rCart.m_pNode;
    rCart.m_pAnchorNode = &a_rBox.AddNode(k_vHome);
    rCart.m_pMainMesh = &AddSolidTo(a_rBox, *rCart.m_pNode, {2.9f, 3.0f, 1.9f});
    rCart.m_ui8SizeX = 3;
    rCart.m_ui8SizeZ = 2;
    rCart.m_ui8WhenUndone = Cart::k_FirstSide;
    rCart.m_i8DoneZ = 5;
    rCart.m_apHeroClips = {pClips, pClips};
    for (auto& rapSpots : rCart.m_aapSpots)
        rapSpots.resize(2);
    for (u32 i = 0; i < 2; ++i)
    {
        auto* pSpot = rCart.m_aapSpots[0][i] = a_rBox.m_Draft.New<CSGHotSpot>();
        pSpot->m_pOwner = rCart.m_pAnchorNode;
        pSpot->m_vPosition = {i == 0 ? 1.0f : -1.0f, 0, -1.5f};
    }
    for (CKEventList& rEvents : rCart.m_aEvents)
        a_rBox.Count(rEvents);
    return rCart;
}

class CartBox : public PushBox
{
public:
    Cart& GetCart() { return Get<Cart>(); }
    void TakeHoldOfCart()
    {
        GetHero().PlaceAt(m_vHome + CKVector3{1.0f, 0, -2.4f}, k_vAhead);
        Pages().m_pSrvCamera->OnLevelRestart();
        Wait(0.3f);
        PressKey(Key::F);
        Wait(2.0f);
    }

    Cart* m_pCart = nullptr; // before the level is there
    CKVector3 m_vHome = k_vHome;
};

TEST(HeavyBlock, ATeamMovesItCellByCell)
{
    struct Lane
    {
        const char* m_szName;
        i32 m_i32Cells;
        Cart::Event m_eEvent; // that comes once
        std::function<void(CartBox&)> m_Build = [](CartBox&) {};
        f32 m_fFriends = -3.0f; // ahead of the cart
        bool m_bToldToWait = false;
    };
    const Lane aLanes[] = {
        {"free", 3, Cart::k_ReadyEvent},
        {"wall", 1, Cart::k_ReadyEvent,
         [](CartBox& b) {
             b.AddSolid(b.AddNode(k_vHome + k_vAhead * 2.5f), {1, 2, 1});
         }},
        {"the friend stands far behind", 3, Cart::k_ReadyEvent, [](CartBox&) {}, -6.0f},
        {"nobody is near", 0, Cart::k_LetGoEvent, [](CartBox&) {}, -14.0f, true},
        {"the friends were told to wait", 0, Cart::k_LetGoEvent, [](CartBox&) {}, -3.0f, true},
        {"edge", 0, Cart::k_ToppledEvent,
         [](CartBox& b)
         {
             b.AddSolid(b.AddNode(k_vHome - k_vAhead * 3.0f), {9, 1, 8});
             b.m_vHome.y = 1.0f;
             for (CNode* pNode : {b.m_pCart->m_pStandingNode, b.m_pCart->m_pAnchorNode})
                 pNode->SetPosition(b.m_vHome);
             b.m_pCart->m_pFallenNode = &b.AddNode(k_vHome);
             b.m_pCart->m_ui8FallSizeX = 3;
             b.m_pCart->m_ui8FallSizeZ = 2;
             b.m_pCart->m_i8FallOffsetZ = 2;
         }},
    };
    const auto isClosed = [](const CKVector3& a_vCell)
    {
        constexpr u32 k_ui32Anybody =
            CKPFPassability::k_Kinds | CKPFPassability::k_Moves | CKPFPassability::k_AvoidsBlocked;
        CKPFPosition place = {a_vCell + k_vWorldUp * 0.1f};
        return Pages().m_pSrvPathFinding->LocateNode(place) &&
               !Pages().m_pSrvPathFinding->IsWalkable(place, {.m_ui32Flags = k_ui32Anybody});
    };
    for (const f32 rate : {15.0f, 60.0f, 144.0f})
        for (const Lane& rLane : aLanes)
        {
            SCOPED_TRACE(testing::Message() << rLane.m_szName << " at " << rate);
            CartBox box;
            box.m_pCart = &AddCart(box);
            rLane.m_Build(box);
            box.Open(rate);
            const std::size_t blocked = box.CountBlockedCells();
            EXPECT_EQ(blocked, 6u);
            for (const u32 i : {1u, 2u})
                box.GetHero(i).PlaceAt(box.m_vHome + CKVector3{-0.5f - f32(i), 0, rLane.m_fFriends}, k_vAhead);
            if (rLane.m_bToldToWait)
                box.LeaveFriends();
            box.TakeHoldOfCart();
            EXPECT_EQ(box.GetHero().GetOwner(), &box.GetCart());
            EXPECT_EQ(box.GetHero(1).GetOwner() != nullptr, !rLane.m_bToldToWait);
            box.Push(k_vAhead, 3.0f);
            box.Wait(1.2f);
            ReleaseKey(Key::F);
            box.Wait(0.5f);
            EXPECT_EQ(box.GetCart().GetCellZ(), rLane.m_i32Cells);
            const CKVector3 vPlace = box.m_vHome + k_vAhead * f32(rLane.m_i32Cells);
            EXPECT_LT(DistanceVector3(box.GetCart().m_pNode->GetPosition(), vPlace), 0.01f);
            EXPECT_EQ(box.CountEvents(rLane.m_eEvent), 1);
            EXPECT_FALSE(box.GetHero().GetOwner() || box.GetHero(1).GetOwner());
            EXPECT_FALSE(box.GetGroup().IsHeroSwitchLocked());
            EXPECT_EQ(box.CountBlockedCells(), blocked);
            const bool bLies = rLane.m_eEvent == Cart::k_ToppledEvent;
            EXPECT_TRUE(isClosed(vPlace + k_vAhead * (bLies ? 1.5f : 0.5f)));
        }
}

TEST(HeavyBlock, TwoPlayersPushTogether)
{
    CartBox box;
    AddCart(box);
    box.Open();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.Wait(0.3f);
    box.GetHero(1).PlaceAt(k_vHome + CKVector3{-1.0f, 0, -2.4f}, k_vAhead);
    box.TakeHoldOfCart();
    PressKey(Key::RightShift);
    box.Wait(1.5f);
    ASSERT_TRUE(box.GetHero(1).GetOwner());
    box.Push(k_vAhead, 1.5f);
    EXPECT_EQ(box.GetCart().GetCellZ(), 0) << "one can't do it";
    const Key eSame = PushBox::FindKeyOfSecond(k_vAhead);
    PressKey(eSame);
    box.Push(k_vAhead, 3.0f);
    ReleaseKey(eSame);
    EXPECT_GE(box.GetCart().GetCellZ(), 2);
    ReleaseKey(Key::F);
    ReleaseKey(Key::RightShift);
    box.Wait(2.0f);
    EXPECT_FALSE(box.GetHero().GetOwner() || box.GetHero(1).GetOwner());
}

TEST(HeavyBlock, StaysWhereProgressHasPutIt)
{
    CartBox box;
    AddCart(box);
    box.Open();
    Cart& rCart = box.GetCart();
    const auto expectCells = [&](i32 a_i32Cells, const char* a_szWhen)
    {
        box.Wait(0.1f);
        EXPECT_EQ(rCart.GetCellZ(), a_i32Cells) << a_szWhen;
        EXPECT_NEAR(rCart.m_pNode->GetPosition().z, k_vHome.z + f32(a_i32Cells), 0.01f) << a_szWhen;
    };
    expectCells(0, "at first");
    rCart.SetEnabled(true);
    box.Loop().OnLevelRestart();
    expectCells(5, "after a restart");
    box.Leave();
    box.Return();
    expectCells(5, "after a visit elsewhere");
    SendMessage(rCart, Cart::k_MsgHide);
    EXPECT_TRUE(rCart.m_pNode->IsHidden());
    box.Loop().OnLevelRestart();
    EXPECT_FALSE(rCart.m_pNode->IsHidden());
}

// One is enough for it here. The other player stands in its way, with a wall behind him.
TEST(HeavyBlock, CrushesWhomAWallHoldsUp)
{
    for (const bool bWall : {false, true})
    {
        SCOPED_TRACE(bWall);
        CartBox box;
        Cart& rDraft = AddCart(box);
        rDraft.m_apHeroClips.resize(1);
        for (auto& rapSpots : rDraft.m_aapSpots)
            rapSpots.resize(1);
        if (bWall)
            box.AddSolid(box.AddNode(k_vHome + k_vAhead * 2.6f), {5, 2, 1});
        box.Open();
        CKQ4GameManager::Get()->SetPlayerCount(2);
        box.GetHero(1).m_Tuning.m_fRejoinDelay = 60.0f; // nobody is seen here
        box.Wait(0.3f);
        box.GetHero(1).PlaceAt(k_vHome + CKVector3{5, 0, 0}, k_vAhead);
        box.TakeHoldOfCart();
        const Key eKey = PushBox::FindKey(k_vAhead);
        PressKey(eKey);
        for (u32 i = 0; i < 30 && box.GetCart().GetState() != Cart::k_Moves; ++i)
            box.Wait(0.1f);
        ASSERT_EQ(box.GetCart().GetState(), Cart::k_Moves);
        box.GetHero(1).PlaceAt(k_vHome + k_vAhead * 1.45f, k_vAhead);
        box.Wait(1.6f);
        EXPECT_EQ(CKQ4GameManager::Get()->GetPhase() == CKCommonGameManager::k_KnockOut, bWall);
        EXPECT_GT(box.GetHero(1).GetPosition().z, k_vHome.z + 1.4f);
        ReleaseKey(eKey);
        ReleaseKey(Key::F);
    }
}

// Two players who push it about, with all that may happen meanwhile.
TEST(HeavyBlock, IsInOrderWhoeverHasPushedIt)
{
    constexpr u32 k_ui32Rounds = 30;
    constexpr CKVector3 k_avWays[] = {{0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}}; // by side
    CartBox box;
    Cart& rDraft = AddCart(box);
    rDraft.m_ui8WhenUndone = rDraft.m_ui8WhenDone = Cart::k_FirstSide * 15;
    for (u32 side = 1; side < 4; ++side)
        for (const f32 aside : {0.5f, -0.5f})
        {
            auto* pSpot = rDraft.m_aapSpots[side][aside < 0.0f] = box.m_Draft.New<CSGHotSpot>();
            pSpot->m_pOwner = rDraft.m_pAnchorNode;
            const CKVector3& vWay = k_avWays[side];
            pSpot->m_vPosition =
                vWay.x == 0.0f ? CKVector3{2.0f * aside, 0, 1.5f} : CKVector3{-2.0f * vWay.x, 0, aside};
            QuatFromEulerDegrees(pSpot->m_qRotation, {0, vWay.x == 0.0f ? 180.0f : 90.0f * vWay.x, 0});
        }
    for (const auto& [x, z, width, depth] :
         {std::array{0.0f, 7.5f, 16.0f, 1.0f}, {0, -7.5f, 16, 1}, {7.5f, 0, 1, 16}, {-7.5f, 0, 1, 16}})
        box.AddSolid(box.AddNode(k_vHome + CKVector3{x, 0, z}), {width, 3, depth});
    box.Open(30.0f);
    Cart& rCart = box.GetCart();
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (const u32 hero : {0u, 1u})
        box.GetHero(hero).m_Tuning.m_fRejoinDelay = 600.0f; // nobody is seen here

    Mischief mischief(box, 10);
    const auto draw = [&](u32 a_ui32Count) { return mischief.Draw(a_ui32Count); };
    const auto& raaeKeys = Mischief::k_aaeKeys;
    for (u32 round = 0; round < k_ui32Rounds; ++round)
    {
        SCOPED_TRACE(round);
        rGame.SetPlayerCount(1 + draw(2));
        box.Wait(0.2f);
        const u32 side = draw(4);
        const CKVector3 vWay = k_avWays[side];
        const auto apPlayers = box.GetGroup().GetControlledHeroes();
        for (CKHeroAccess* pHero : box.GetGroup().GetAllHeroes())
        {
            CKVector3 vSpot;
            rCart.m_aapSpots[side][pHero->GetHeroIndex() % 2]->GetWorldPosition(vSpot);
            const bool bInItsWay = draw(8) == 0;
            pHero->PlaceAt(bInItsWay ? vSpot + vWay * 4.4f : vSpot - vWay * 0.5f, vWay);
        }
        Pages().m_pSrvCamera->OnLevelRestart();
        box.Wait(0.3f);
        mischief.HoldOn();
        box.Wait(1.5f);
        for (u32 push = 0; push < 3; ++push)
        {
            const u32 way = u32(std::ranges::find(raaeKeys[0], PushBox::FindKey(vWay)) - raaeKeys[0].begin());
            for (u32 player = 0; player < apPlayers.size(); ++player)
                PressKey(raaeKeys[player][draw(6) == 0 ? draw(4) : way]);
            box.Wait(0.6f + 0.1f * f32(draw(20)));
            switch (mischief.Disturb(12, rCart))
            {
            case 4:
                SendMessage(rCart, draw(2) == 0 ? Cart::k_MsgBeginUndone : Cart::k_MsgBeginDone);
                break;
            case 5:
                rGame.SetPlayerCount(1 + draw(2));
                break;
            }
            mischief.LetSticksGo();
        }
        mischief.LetGo();
        box.Wait(1.5f);
        const auto isOver = [&]
        { return rCart.GetState() == Cart::k_Waits && rGame.GetPhase() != CKCommonGameManager::k_KnockOut; };
        for (u32 i = 0; i < 20 && !isOver(); ++i)
            box.Wait(0.5f);

        ASSERT_EQ(rCart.GetState(), Cart::k_Waits);
        const CKVector3 vPlace = k_vHome + CKVector3{f32(rCart.GetCellX()), 0, f32(rCart.GetCellZ())};
        EXPECT_LT(DistanceVector3(rCart.m_pNode->GetPosition(), vPlace), 0.01f);
        EXPECT_EQ(box.CountBlockedCells(), 6u);
        EXPECT_FALSE(rCart.HasTeam() || box.GetGroup().IsHeroSwitchLocked());
        for (const CKHeroAccess* pHero : box.GetGroup().GetAllHeroes())
        {
            const CKVector3 vOffset = pHero->GetPosition() - vPlace;
            EXPECT_FALSE(pHero->GetOwner());
            EXPECT_FALSE(std::abs(vOffset.x) < 1.4f && std::abs(vOffset.z) < 0.9f && vOffset.y < 2.5f)
                << u32(pHero->GetHeroIndex()) << " is inside, " << vOffset.x << ", " << vOffset.z;
        }
    }
    i32 steps = 0;
    for (const u32 event : {Cart::k_FromXEvent, Cart::k_ToXEvent, Cart::k_FromZEvent, Cart::k_ToZEvent})
        steps += box.CountEvents(event);
    EXPECT_GT(steps, i32(k_ui32Rounds / 2));
}

// The player pushes for a while, and lets go.
class CartRide : public Ride
{
public:
    void Build(MecaMeadow& a_rBox) override
    {
        AddCart(a_rBox);
        for (const u32 hero : {0u, 1u})
            a_rBox.GiveClips(hero);
    }
    void Begin() override
    {
        SendMessage(GetNow(), Cart::k_MsgBeginUndone);
        m_pBox->GetHero().PlaceAt(k_vHome + CKVector3{1.0f, 0, -3.4f}, k_vAhead);
        m_pBox->GetHero(1).PlaceAt(k_vHome + CKVector3{-1.5f, 0, -3.6f}, k_vAhead);
        Pages().m_pSrvCamera->OnLevelRestart();
        m_fTime = 0.0f;
    }
    void Steer() override
    {
        m_fTime += f32(m_pBox->m_fFrame);
        if (m_fTime > 7.0f)
            return LetKeysGo();
        if (!m_pBox->GetHero().GetOwner())
            ReleaseKey(Key::F);
        if (m_fTime > 0.5f)
            PressKey(Key::F);
        if (m_fTime > 3.0f)
            PressKey(PushBox::FindKey(k_vAhead));
    }
    void LetKeysGo() override
    {
        for (const Key eKey : {Key::F, Key::W, Key::A, Key::S, Key::D})
            ReleaseKey(eKey);
    }
    bool IsAt(Moment a_eMoment) override
    {
        switch (a_eMoment)
        {
        case Moment::WalkingThere:
            return GetNow().HasTeam();
        case Moment::Seated:
            return m_pBox->CountEvents(Cart::k_ReadyEvent) > 0 && GetNow().HasTeam() && m_fTime > 2.8f;
        default:
            return GetNow().GetState() == Cart::k_Moves;
        }
    }
    bool Has(Moment a_eMoment) override { return a_eMoment != Moment::Leaving; }
    bool IsOver() override { return m_fTime > 7.0f && !GetNow().HasTeam() && GetNow().IsWaiting(); }

private:
    Cart& GetNow() { return m_pBox->Get<Cart>(); }

    f32 m_fTime = 0.0f;
};

TEST(HeavyBlock, GivesItsTeamBack)
{
    CartRide ride;
    EndRideAtEveryMoment(ride);
}
} // namespace
