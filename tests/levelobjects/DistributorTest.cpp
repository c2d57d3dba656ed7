#include "levelobjects/CKBonusConfigTypeBase.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKHkBonusDistributor.h"
#include "levelobjects/CKSrvBonus.h"
#include "render/CKBoundingSphere.h"
#include "tests/levelobjects/BonusMeadow.h"
#include "tests/levelobjects/Fist.h"

namespace
{
constexpr CKVector3 k_vRack = {0, 0, 4}, k_vFarAway = {-8, 0, -4};

// A rack of four, in rows of two, that sells purses.
class RackMeadow : public BonusMeadow
{
public:
    explicit RackMeadow(u8 a_ui8Price) : BonusMeadow(10, CKQ4GameManager::k_TenCoins)
    {
        auto& rRack = *m_Draft.AddMeca<CKHkBonusDistributor>();
        rRack.m_pNode = AddNode(*m_Draft.m_pSceneRoot);
        rRack.m_pNode->SetPosition(k_vRack);
        rRack.m_ui8Price = a_ui8Price;
        rRack.m_ui8PerRow = 2;
        for (u32 i = 0; i < 4; ++i)
            rRack.m_apItems.push_back(AddNode(*rRack.m_pNode));
        auto* pVolume = m_Draft.New<CKBoundingSphere>();
        pVolume->m_fRadius = 0.5f;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        rRack.m_pNode->AddChild(*pVolume);
        rRack.m_pHitVolume = pVolume;
        rRack.m_pBonusData = m_Draft.New<CKBonusData>();
        rRack.m_pBonusData->m_aEntries = {{CKQ4GameManager::k_TenCoins, 1, 1, 0}};
        m_Draft.GetService<CKSrvBonus>()->m_apLayouts = {m_Draft.New<CKBonusConfigTypeStar>()};
        Start();
        GetHero().PlaceAt(k_vFarAway, {0, 0, 1}); // nobody picks them up
        Play(0.2);
    }

    static CKHkBonusDistributor& Rack()
    {
        return static_cast<CKHkBonusDistributor&>(
            *Pages()
                 .m_pLoadingManager->GetObjectsOfFile(CKHkBonusDistributor::k_FullClassId, CKLevelFile::Level)
                 .front());
    }
    static u32& Money() { return CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui32Money; }
    void Strike(f64 a_fFrame = k_fFrameTime)
    {
        const Fist fist(GetHero(), k_vRack);
        Play(0.35, a_fFrame);
    }

private:
    CNode* AddNode(CSGBranch& a_rParent)
    {
        CNode* pNode = m_Draft.New<CNode>();
        a_rParent.AddChild(*pNode);
        return pNode;
    }
};
} // namespace

TEST(DistributorTest, EachBlowBuysOneAsLongAsThereIsMoney)
{
    struct Case
    {
        f64 m_fRate;
        u8 m_ui8Price;
        u32 m_ui32Money;
        u32 m_ui32Sold; // of three blows
    };
    for (const Case& c : {Case{15, 10, 20, 2}, {144, 10, 20, 2}, {15, 10, 9, 0}, {15, 0, 0, 3}})
    {
        const f64 frame = 1.0 / c.m_fRate;
        SCOPED_TRACE(testing::Message() << c.m_fRate << " frames, " << u32(c.m_ui8Price) << " of " << c.m_ui32Money);
        RackMeadow meadow(c.m_ui8Price);
        meadow.Money() = c.m_ui32Money;
        for (u32 i = 0; i < 3; ++i)
        {
            meadow.Strike(frame);
            meadow.Play(1.5, frame);
        }
        EXPECT_EQ(meadow.Rack().GetRemaining(), 4 - c.m_ui32Sold);
        EXPECT_EQ(meadow.GetMoney(), c.m_ui32Money - c.m_ui8Price * c.m_ui32Sold);
        EXPECT_EQ(meadow.GetVisible().size(), c.m_ui32Sold);
    }
}

TEST(DistributorTest, WhoHasPaidGetsSomething)
{
    RackMeadow meadow(10);
    meadow.Money() = 50;
    for (u32 i = 0; i < 5; ++i) // the last one finds it empty
    {
        meadow.Strike();
        meadow.Play(1.5);
    }
    EXPECT_EQ(meadow.GetMoney(), 10u);

    meadow.Loop().OnLevelRestart();
    meadow.GetHero().PlaceAt(k_vFarAway, {0, 0, 1});
    meadow.Play(0.2);
    EXPECT_EQ(meadow.Rack().GetRemaining(), 4u);
    meadow.Strike();
    EXPECT_EQ(meadow.GetMoney(), 0u);
    meadow.Rack().Deactivate(); // its sector goes
    meadow.Rack().Activate();
    meadow.Play(1.5);
    EXPECT_EQ(meadow.GetVisible().size(), 1u);

    meadow.Money() = 10;
    meadow.Strike();
    meadow.Loop().OnLevelRestart();
    EXPECT_EQ(meadow.GetMoney(), 10u) << "it never came";
}

TEST(DistributorTest, WhatCantComeOutIsntPaidFor)
{
    RackMeadow meadow(10);
    meadow.Money() = 10;
    while (CKHkBasicBonus* pBonus = meadow.m_pPool->TakeBonus({8, 0, 8}, false))
        pBonus->Launch({});
    meadow.Strike();
    EXPECT_EQ(meadow.GetMoney(), 0u);
    meadow.Play(1.5);
    EXPECT_EQ(meadow.GetMoney(), 10u);
    EXPECT_EQ(meadow.Rack().GetRemaining(), 4u);
}
