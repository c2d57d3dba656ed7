// A cart that takes a whole team.

#include "mechanisms/push/CKHkPushObstacle.h"
#include "render/CSGHotSpot.h"
#include "tests/mechanisms/PushBox.h"
#include "tests/mechanisms/Rides.h"

#include <array>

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
        bool m_bAlone = false;
    };
    const Lane aLanes[] = {
        {"free", 3, Cart::k_ReadyEvent},
        {"wall", 1, Cart::k_ReadyEvent,
         [](CartBox& b) {
             b.AddSolid(b.AddNode(k_vHome + k_vAhead * 2.5f), {1, 2, 1});
         }},
        {"nobody helps", 0, Cart::k_LetGoEvent, [](CartBox&) {}, true},
        {"edge", 0, Cart::k_ToppledEvent,
         [](CartBox& b)
         {
             b.AddSolid(b.AddNode(k_vHome - k_vAhead * 3.0f), {9, 1, 8});
             b.m_vHome.y = 1.0f;
             for (CNode* pNode : {b.m_pCart->m_pStandingNode, b.m_pCart->m_pAnchorNode})
                 pNode->SetPosition(b.m_vHome);
             b.m_pCart->m_pFallenNode = &b.AddNode(k_vHome);
         }},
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
                box.GetHero(i).PlaceAt(box.m_vHome + CKVector3{-0.5f - f32(i), 0, rLane.m_bAlone ? -14.0f : -3.0f},
                                       k_vAhead);
            if (rLane.m_bAlone)
                box.LeaveFriends();
            box.TakeHoldOfCart();
            EXPECT_EQ(box.GetHero().GetOwner(), &box.GetCart());
            EXPECT_EQ(box.GetHero(1).GetOwner() != nullptr, !rLane.m_bAlone);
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
    const Key eKey = PushBox::FindKey(k_vAhead);
    const Key eSame = eKey == Key::W ? Key::Up : eKey == Key::S ? Key::Down : eKey == Key::A ? Key::Left : Key::Right;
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
