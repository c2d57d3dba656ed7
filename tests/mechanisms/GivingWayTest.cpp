// Crumbling zones, ledges that fall, bridges, and a hero on a rope.

#include "camera/CKCameraFollow.h"
#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkFoldawayBridge.h"
#include "mechanisms/CKHkLedge.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGHotSpot.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKPFGraphTransition.h"
#include "world/CKVolumeMask.h"

namespace
{
using platform::Key;
using Zone = CKHkCrumblyZone;

class GivingWay : public testing::TestWithParam<f32>
{
protected:
    Zone& AddZone(const CKVector3& a_vPlace)
    {
        auto& rZone = m_Box.Add<Zone>(a_vPlace);
        rZone.m_pIntactNode = &m_Box.AddNode(a_vPlace);
        rZone.m_pCrumbledNode = &m_Box.AddNode(a_vPlace);
        rZone.m_pIntactMesh = &m_Box.AddTop(*rZone.m_pIntactNode, 2.0f, 0.3f);
        rZone.m_ui16HitPoints = 3;
        rZone.m_ui32TouchHeroesStart = 3;
        m_Box.Count(rZone.m_evCrumbled);
        m_Box.Count(rZone.m_evShaken);
        return rZone;
    }
    template <class T>
    T& AddBridge(u32 a_ui32Parts)
    {
        T& rBridge = m_Box.Add<T>({0, 0, 5});
        CNode* pParent = rBridge.m_pNode;
        for (u32 i = 0; i < 3; ++i)
        {
            const auto add = [&]
            {
                auto& rNode = *m_Box.m_Draft.New<CNode>();
                pParent->AddChild(rNode);
                return std::pair(&m_Box.AddTop(rNode, 1.6f, 0.3f), &rNode);
            };
            const auto [pMesh, pNode] = add();
            rBridge.m_aSegments.push_back({pMesh, pNode});
            pParent = pNode;
            for (u32 part = 0; part < a_ui32Parts; ++part)
            {
                const auto [pPartMesh, pPartNode] = add();
                rBridge.m_aParts.push_back({pPartMesh, pPartNode});
            }
        }
        for (CKPFGraphElement*& rpLink : rBridge.m_apPathLinks)
            rpLink = m_Box.m_Draft.New<CKPFGraphTransition>();
        rBridge.m_bNotifyHeroes = true;
        m_Box.Count(rBridge.m_evExtended);
        return rBridge;
    }
    void AddRope(const CKVector3& a_vPlace)
    {
        auto& rBar = m_Box.Add<CKHkBar>(a_vPlace);
        const auto addSpot = [&](CNode& a_rNode, f32 a_fHeight)
        {
            auto* pSpot = m_Box.m_Draft.New<CSGHotSpot>();
            pSpot->m_pOwner = &a_rNode;
            pSpot->m_vPosition = {0, a_fHeight, 0};
            return pSpot;
        };
        rBar.m_pFrameNode = &m_Box.AddNode(a_vPlace);
        rBar.m_pRopeNode = &m_Box.AddNode(a_vPlace);
        rBar.m_pHandleNode = &m_Box.AddNode(a_vPlace);
        rBar.m_pAnchor = addSpot(*rBar.m_pFrameNode, 4.0f);
        rBar.m_ppHeroAnimSets.resize(2);
        rBar.m_ppHoldSpots = {addSpot(*rBar.m_pHandleNode, -1.9f), addSpot(*rBar.m_pHandleNode, -1.9f)};
        rBar.m_pui8Priorities = {1, 1};
        rBar.m_pCamera = m_Box.m_Draft.New<CKCameraFollow>();
        rBar.m_ppSekensLaunchers.resize(2);
        auto* pGrip = m_Box.m_Draft.New<CKBoundingSphere>();
        pGrip->m_fRadius = 0.35f;
        pGrip->m_pOwner = &rBar;
        rBar.m_pHandleNode->AddChild(*pGrip);
        rBar.m_pGrabVolume = pGrip;
        for (CKEventList& rEvents : rBar.m_aEvents)
            m_Box.Count(rEvents);
    }
    // He falls past the handle.
    void HangUp(u32 a_ui32Slot = 0)
    {
        CKHkQ4Hero& rHero = m_Box.GetHero(a_ui32Slot);
        rHero.PlaceAt({0, 2.4f, 5}, {0, 0, 1});
        for (u32 i = 0; i < 150 && m_Box.Get<CKHkBar>().GetHangingHeroIndex() < 0; ++i)
            m_Box.Wait(f32(m_Box.m_fFrame));
        ASSERT_EQ(m_Box.Get<CKHkBar>().GetHangingHeroIndex(), i32(a_ui32Slot));
    }
    void Send(CKBaseObject& a_rObject, u16 a_ui16Message) { SendMessage(a_rObject, a_ui16Message); }
    template <class Function>
    f32 Measure(Function a_IsThere)
    {
        f32 time = 0.0f;
        for (; !a_IsThere() && time < 20.0f; time += f32(m_Box.m_fFrame))
            m_Box.Wait(f32(m_Box.m_fFrame));
        return time;
    }

    MecaMeadow m_Box;
};
INSTANTIATE_TEST_SUITE_P(FrameRates, GivingWay, testing::Values(15.0f, 144.0f));

TEST_F(GivingWay, AZoneIsFoundAsItWasLeft)
{
    AddZone({5, 0, 5});
    m_Box.Open();
    auto& rZone = m_Box.Get<Zone>();
    const auto expect = [&](bool a_bWhole, const char* a_szWhen)
    {
        EXPECT_EQ(rZone.IsWhole(), a_bWhole) << a_szWhen;
        EXPECT_EQ(rZone.m_pIntactNode->IsHidden(), !a_bWhole) << a_szWhen;
        EXPECT_EQ(rZone.m_pCrumbledNode->IsHidden(), a_bWhole) << a_szWhen;
        EXPECT_EQ((rZone.m_pIntactMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled) != 0, a_bWhole) << a_szWhen;
    };
    expect(true, "at first");
    i32 events = 0;
    for (const auto& [message, bWhole, event] : {std::tuple(u16(Zone::k_MsgCrumble), false, 1),
                                                 {u16(Zone::k_MsgCrumble), false, 0},
                                                 {u16(Zone::k_MsgRearm), true, 0},
                                                 {u16(Zone::k_MsgCollapse), false, 0},
                                                 {u16(Zone::k_MsgRestore), true, 0}})
    {
        Send(rZone, message);
        m_Box.Wait(0.1f);
        expect(bWhole, "once it has been told");
        m_Box.Leave();
        m_Box.Return();
        expect(bWhole, "when its sector is back");
        EXPECT_EQ(m_Box.CountEvents(0), events += event);
    }
    m_Box.Leave();
    Send(rZone, Zone::k_MsgCrumble); // while nobody is there
    m_Box.Return();
    expect(false, "after a visit elsewhere");
    rZone.ApplyState({1, 0});
    rZone.OnLevelRestart();
    expect(true, "by the game's progress");
}

TEST_F(GivingWay, ABlowCountsOnceAndPellsDont)
{
    AddZone({5, 0, 5});
    m_Box.Open();
    auto& rZone = m_Box.Get<Zone>();
    std::array<CKBoundingSphere, 3> aFists;
    const auto touch = [&](std::initializer_list<u32> a_aFists)
    {
        std::vector<CKContactAccessorBase> aContacts(a_aFists.size());
        std::vector<CKContactAccessorBase*> apContacts;
        std::size_t i = 0;
        for (const u32 fist : a_aFists)
        {
            aContacts[i].m_pVolumeA = aContacts[i].m_pVolumeB = &aFists[fist];
            apContacts.push_back(&aContacts[i++]);
        }
        CKContactList contacts = apContacts;
        SendRecord(rZone, k_MsgContacts, contacts);
        m_Box.Wait(1.0f / 60.0f);
    };
    for (u32 i = 0; i < 3; ++i)
    {
        aFists[i].m_ui8VolumeKind = VolumeKind::k_Hero;
        aFists[i].m_ui16VolumeMask = VolumeMask::k_Touches;
        aFists[i].m_pOwner = &m_Box.GetHero(i);
    }
    for (u32 i = 0; i < 5; ++i)
        touch({0, 1}); // the second one is heard a frame later
    EXPECT_EQ(rZone.GetHitsLeft(), 1);
    touch({2});
    EXPECT_EQ(rZone.GetHitsLeft(), 1);
    m_Box.Wait(0.4f);
    touch({0});
    EXPECT_TRUE(rZone.IsCrumbled());
}

TEST_F(GivingWay, ZonesInARingGoAndComeTogether)
{
    Zone &a = AddZone({5, 0, 5}), &b = AddZone({8, 0, 5});
    a.m_ppLinkedZones = {&b};
    b.m_ppLinkedZones = {&a};
    a.m_ui32Options = b.m_ui32Options = Zone::k_LinksRearm | Zone::k_LinksShake;
    m_Box.Open();
    Send(m_Box.Get<Zone>(0), Zone::k_MsgCrumble);
    EXPECT_TRUE(m_Box.Get<Zone>(1).IsCrumbled());
    Send(m_Box.Get<Zone>(1), Zone::k_MsgRearm);
    EXPECT_TRUE(m_Box.Get<Zone>(0).IsWhole());
    m_Box.Get<Zone>(0).Shake(true, {}, false);
    m_Box.Wait(0.1f);
    for (const u32 event : {0u, 1u, 2u, 3u})
        EXPECT_EQ(m_Box.CountEvents(event), 1) << event;
}

TEST_P(GivingWay, ALedgeFallsAndReturnsInTime)
{
    auto& rLedge = m_Box.Add<CKHkLedge>({5, 2, 5});
    rLedge.m_pVisual = m_Box.m_Draft.New<CNode>();
    rLedge.m_pNode->AddChild(*rLedge.m_pVisual);
    rLedge.m_pMesh = &m_Box.AddTop(*rLedge.m_pNode, 1.0f, 0.0f);
    m_Box.Count(rLedge.m_evFell);
    m_Box.Open(GetParam());
    auto& rLevels = m_Box.Get<CKHkLedge>();
    Send(rLevels, k_MsgSwitchOn);
    EXPECT_NEAR(Measure([&] { return rLevels.IsFallen(); }), 1.2f, 0.08f);
    EXPECT_TRUE(rLevels.m_pVisual->IsHidden());
    EXPECT_NEAR(Measure([&] { return !rLevels.IsFallen(); }), 6.0f, 0.1f);
    m_Box.Wait(0.1f);
    EXPECT_EQ(m_Box.CountEvents(0), 1);
    rLevels.ApplyState({1, 1}); // for good
    m_Box.Leave();
    m_Box.Return();
    m_Box.Wait(7.0f);
    EXPECT_TRUE(rLevels.IsFallen());
}

TEST_P(GivingWay, BridgesTakeEquallyLong)
{
    AddBridge<CKHkButterflyBridge>(2);
    m_Box.Open(GetParam());
    CKHkBridgeBase& rBridge = m_Box.Get<CKHkButterflyBridge>();
    Send(rBridge, CKHkBridgeBase::k_MsgExtend);
    EXPECT_TRUE(m_Box.GetGroup().IsInputLocked());
    EXPECT_NEAR(Measure([&] { return rBridge.IsExtended(); }), 4.23f, 0.07f);
    EXPECT_FALSE(m_Box.GetGroup().IsInputLocked());
    Send(rBridge, CKHkBridgeBase::k_MsgToggle);
    EXPECT_NEAR(Measure([&] { return rBridge.GetState() == CKHkBridgeBase::k_Retracted; }), 4.23f, 0.07f);
}

TEST_F(GivingWay, ABridgeObeysInTheMiddleOfItsWay)
{
    AddBridge<CKHkFoldawayBridge>(1);
    m_Box.Open();
    CKHkBridgeBase& rBridge = m_Box.Get<CKHkFoldawayBridge>();
    for (const f32 seconds : {0.3f, 1.0f, 1.5f, 2.2f, 3.1f, 4.4f})
    {
        Send(rBridge, CKHkBridgeBase::k_MsgExtend);
        m_Box.Wait(seconds);
        Send(rBridge, CKHkBridgeBase::k_MsgRetract);
        m_Box.Wait(seconds + 1.5f);
        EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Retracted) << seconds;
    }
    Send(rBridge, CKHkBridgeBase::k_MsgRetract);
    for (const CKPFGraphElement* pLink : rBridge.m_apPathLinks)
        EXPECT_FALSE(pLink->IsPassable());
    EXPECT_EQ(m_Box.CountEvents(0), 0);
    Send(rBridge, CKHkBridgeBase::k_MsgExtendOne);
    m_Box.Wait(3.0f);
    EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Paused);
    Send(rBridge, CKHkBridgeBase::k_MsgExtend);
    m_Box.Wait(0.5f);
    m_Box.Leave(); // nobody waits there for ever
    EXPECT_FALSE(m_Box.GetGroup().IsInputLocked());
    m_Box.Return();
    EXPECT_TRUE(rBridge.IsExtended());
    EXPECT_EQ(m_Box.CountEvents(0), 1);
    for (const auto& rSegment : rBridge.m_aSegments)
        EXPECT_TRUE(rSegment.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled);
    for (const CKPFGraphElement* pLink : rBridge.m_apPathLinks)
        EXPECT_TRUE(pLink->IsPassable());
}

// Also while its sector is away.
TEST_F(GivingWay, ABridgePutsOutOneSegmentIfToldSo)
{
    AddBridge<CKHkFoldawayBridge>(1);
    m_Box.Open();
    CKHkBridgeBase& rBridge = m_Box.Get<CKHkFoldawayBridge>();
    const auto countSegments = [&]
    {
        return std::ranges::count_if(rBridge.m_aSegments, [](const CKHkBridgeBase::Segment& a_rSegment)
                                     { return a_rSegment.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled; });
    };
    Send(rBridge, CKHkBridgeBase::k_MsgExtendOne);
    m_Box.Wait(0.3f);
    m_Box.Leave();
    m_Box.Return();
    EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Paused);
    EXPECT_EQ(countSegments(), 1);
    for (const i32 segments : {2, 3, 3})
    {
        m_Box.Leave();
        Send(rBridge, CKHkBridgeBase::k_MsgExtendOne);
        m_Box.Return();
        EXPECT_EQ(countSegments(), segments);
        EXPECT_EQ(rBridge.IsExtended(), segments == 3);
        EXPECT_EQ(m_Box.CountEvents(0), segments == 3);
    }
}

TEST_F(GivingWay, ABridgeIsToldBeforeAnybodyGetsThere)
{
    AddBridge<CKHkFoldawayBridge>(1).m_bLockWhenStarted = true;
    m_Box.Start();
    CKHkBridgeBase& rBridge = m_Box.Get<CKHkFoldawayBridge>();
    Send(rBridge, CKHkBridgeBase::k_MsgExtend);
    m_Box.Return();
    EXPECT_TRUE(rBridge.IsExtended());
    EXPECT_EQ(m_Box.CountEvents(0), 1);
    m_Box.Loop().Notify(1);
    m_Box.Loop().OnLevelRestart();
    m_Box.Wait(0.1f);
    EXPECT_EQ(rBridge.GetState(), CKHkBridgeBase::k_Retracted);
    for (const auto& [message, seconds] : {std::pair(CKHkBridgeBase::k_MsgExtend, 0.3f),
                                           {CKHkBridgeBase::k_MsgRetract, 1.0f}, // it hasn't been out
                                           {CKHkBridgeBase::k_MsgExtend, 6.0f}})
    {
        Send(rBridge, message);
        m_Box.Wait(seconds);
    }
    EXPECT_TRUE(rBridge.IsExtended());
}

TEST_P(GivingWay, HisWeightPullsTheRopeDown)
{
    AddRope({0, 0, 5});
    m_Box.Open(GetParam());
    m_Box.LeaveFriends();
    HangUp();
    auto& rBar = m_Box.Get<CKHkBar>();
    EXPECT_NEAR(Measure([&] { return rBar.IsPulled(); }), 6.0f, 0.15f);
    PressKey(Key::Space);
    m_Box.Wait(0.1f);
    ReleaseKey(Key::Space);
    m_Box.Wait(1.5f);
    EXPECT_FALSE(m_Box.GetHero().GetOwner());
    EXPECT_NEAR(m_Box.GetHero().GetPosition().y, 0.0f, 0.01f);
    m_Box.Wait(4.0f);
    EXPECT_FALSE(rBar.IsPulled());
    EXPECT_EQ(m_Box.CountEvents(CKHkBar::k_PulledEvent), 1);
    EXPECT_EQ(m_Box.CountEvents(CKHkBar::k_LetGoEvent), 1);
}

TEST_F(GivingWay, NobodyStaysOnTheRope)
{
    AddRope({0, 0, 5});
    m_Box.Open();
    m_Box.LeaveFriends();
    auto& rBar = m_Box.Get<CKHkBar>();
    CKHkQ4Hero& rHero = m_Box.GetHero();
    const CSGBranch* pParent = rHero.m_pNode->m_pParent;
    const std::pair<const char*, std::function<void()>> aWays[] = {
        {"a script", [&] { Send(rBar, CKHkBar::k_MsgLetGo); }},
        {"a reset", [&] { Send(rBar, CKHkBar::k_MsgReset); }},
        {"somebody more important",
         [&]
         {
             EXPECT_TRUE(rHero.AttachToOwner(*CKQ4GameManager::Get(), CKHeroAccess::k_AttachAlways));
             rHero.DetachFromOwner();
         }},
        {"his sector goes",
         [&]
         {
             m_Box.Leave();
             EXPECT_EQ(rHero.m_pNode->m_pParent, pParent);
             m_Box.Return();
         }},
        {"a restart", [&] { m_Box.Loop().OnLevelRestart(); }},
        {"everybody has gone",
         [&]
         {
             m_Box.GetGroup().SwitchControl(0, 1, {.m_bAtOnce = true});
             m_Box.GetHero(1).PlaceAt({-19, 0, -16}, {0, 0, 1});
             m_Box.Wait(0.5f);
             m_Box.GetGroup().SwitchControl(1, 0, {.m_bAtOnce = true});
         }},
    };
    for (const auto& [szWay, leave] : aWays)
    {
        HangUp();
        m_Box.Wait(0.4f);
        leave();
        m_Box.Wait(2.0f);
        EXPECT_NE(rHero.GetOwner(), &rBar) << szWay;
        EXPECT_EQ(rHero.m_pNode->m_pParent, pParent) << szWay;
        EXPECT_EQ(rBar.GetHangingHeroIndex(), -1) << szWay;
        EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty()) << szWay;
        EXPECT_FALSE(rHero.IsMovementOwnerDriven() || rHero.IsAnimationOwnerDriven()) << szWay;
        EXPECT_NEAR(rHero.GetPosition().y, 0.0f, 0.05f) << szWay;
    }
}

TEST_F(GivingWay, WhoseverPlayerLeavesLetsGoOfTheRope)
{
    AddRope({0, 0, 5});
    m_Box.Open();
    m_Box.LeaveFriends();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    m_Box.Wait(0.3f);
    HangUp(1);
    m_Box.Wait(0.5f);
    CKQ4GameManager::Get()->SetPlayerCount(1);
    m_Box.Wait(2.0f);
    EXPECT_FALSE(m_Box.GetHero(1).GetOwner());
}
} // namespace
