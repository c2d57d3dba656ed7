#include "render/CRenderList.h"
#include "render/CLightManager.h"

#include "core/CKTimer.h"

#include <gtest/gtest.h>

#include <deque>
#include <string>

namespace
{
struct Drawn
{
    std::string m_sName;
    gfx::State m_State;
};

class Item : public CGraphicSubManagerBase
{
public:
    Item(std::vector<Drawn>& a_raDrawn, char a_cName, f32 a_fKey)
        : m_raDrawn(a_raDrawn), m_cName(a_cName), m_fKey(a_fKey)
    {
    }
    void ComputeSortKey() override { m_fSortKey = m_fKey; }
    CBlendState GetBlendState() override { return m_Blend; }
    void Draw(const CKTimer&) override { m_raDrawn.push_back({{m_cName}, gfx::GetState()}); }

    std::vector<Drawn>& m_raDrawn;
    char m_cName;
    f32 m_fKey;
    CBlendState m_Blend;
};

class CRenderListTest : public testing::Test
{
protected:
    Item& Make(char a_cName, f32 a_fKey = 0.0f, CGraphicSubManagerBase* a_pLink = nullptr)
    {
        Item& rItem = m_Items.emplace_back(m_aDrawn, a_cName, a_fKey);
        rItem.m_pLink = a_pLink;
        return rItem;
    }
    std::string Draw(CRenderList& a_rList)
    {
        m_aDrawn.clear();
        a_rList.Draw(CKTimer(), m_Lights);
        EXPECT_TRUE(a_rList.IsEmpty());
        std::string sNames;
        for (const Drawn& rDrawn : m_aDrawn)
            sNames += rDrawn.m_sName;
        return sNames;
    }

    std::vector<Drawn> m_aDrawn;
    std::deque<Item> m_Items;
    CLightManager m_Lights;
};

TEST_F(CRenderListTest, DrawsInTheOrderOfItsKind)
{
    using enum CRenderList::Kind;
    for (const auto& [eKind, szOrder] :
         {std::pair(SortedBlended, "cabedfg"), {NearestOpaque, "gdfabec"}, {Opaque, "gfedcba"}})
    {
        CRenderList list(eKind);
        m_Items.clear();
        for (Item* pItem : {&Make('a', 0.5f), &Make('b', 0.5f), &Make('c', 1.0f), &Make('d', 0.0f), &Make('e', 0.5f),
                            &Make('f', -0.0f), &Make('g', -1.0f)})
            list.Add(*pItem);
        list.Add(m_Items.front()); // a second time
        EXPECT_EQ(Draw(list), szOrder);
        EXPECT_EQ(Draw(list), "");
    }
}

TEST_F(CRenderListTest, DrawsWhatHangsFromAnItemRightBehindIt)
{
    CRenderList list(CRenderList::Kind::Hierarchy);
    Item& rHouse = Make('H', 0.2f);
    Item& rLamp = Make('l', 0.9f, &rHouse);
    Item& rFlame = Make('f', 0.1f, &rLamp);
    Item& rElsewhere = Make('-');
    Item& rLost = Make('x', 0.5f, &rElsewhere);
    for (Item* pItem : {&rFlame, &rLost, &rLamp, &Make('a', 0.7f), &rHouse, &Make('b', 0.1f)})
        list.Add(*pItem);
    EXPECT_EQ(Draw(list), "axHlfb");

    // Nothing is left of that: the lamp now finds no house to follow.
    list.Add(rLamp);
    list.Add(Make('c', 1.0f));
    EXPECT_EQ(Draw(list), "cl");

    // Neither a ring nor an endless chain stops the picture.
    rHouse.m_pLink = &rFlame;
    list.Add(rFlame);
    list.Clear();
    EXPECT_EQ(Draw(list), "");
}

TEST_F(CRenderListTest, SetsTheStatesThatAnItemAsksFor)
{
    struct Case
    {
        CBlendState m_Blend;
        bool m_bDepthWrite;
        gfx::Compare m_eAlphaTest;
        u8 m_ui8Reference;
        gfx::Blend m_eSource;
        gfx::Blend m_eDestination;
    };
    using enum gfx::Blend;
    using enum gfx::Compare;
    const Case aCases[] = {
        {{true, 255, false, CDrawMode::Blended}, false, Always, 200, SourceAlpha, InverseSourceAlpha},
        {{true, 128, false, CDrawMode::Blended}, true, Always, 100, SourceAlpha, InverseSourceAlpha},
        {{false, 255, true, CDrawMode::Opaque}, true, Greater, 200, One, Zero},
        {{false, 128, true, CDrawMode::Opaque}, true, Greater, 100, One, Zero},
        {{false, 0, true, CDrawMode::Additive}, false, Greater, 0, SourceAlpha, One},
        {{false, 255, false, CDrawMode::Subtractive}, true, Always, 200, gfx::Blend::Zero, InverseSourceColour},
    };
    CRenderList list(CRenderList::Kind::SortedMixed);
    for (const Case& rCase : aCases)
    {
        Item& rItem = Make('a');
        rItem.m_Blend = rCase.m_Blend;
        list.Add(rItem);
    }
    Draw(list);
    for (std::size_t i = 0; i < std::size(aCases); ++i)
    {
        SCOPED_TRACE(i);
        const gfx::State& rState = m_aDrawn.at(i).m_State;
        EXPECT_EQ(rState.m_bDepthWrite, aCases[i].m_bDepthWrite);
        EXPECT_EQ(rState.m_eAlphaTest, aCases[i].m_eAlphaTest);
        EXPECT_EQ(rState.m_ui8AlphaReference, aCases[i].m_ui8Reference);
        EXPECT_EQ(rState.m_eSource, aCases[i].m_eSource);
        EXPECT_EQ(rState.m_eDestination, aCases[i].m_eDestination);
    }
}
} // namespace
