#include "core/CKBsptree.h"
#include "core/CKClass.h"
#include "core/CKQuadtree.h"
#include "core/CKQuadtreeAgentBase.h"

#include <gtest/gtest.h>

#include <cstring>
#include <numeric>

namespace
{
// A branch with another one below it, and two leaves in that.
struct Agents : testing::Test
{
    Agents()
    {
        m_Cell.m_pTree = &m_Tree;
        m_Top.m_pFirstChild = &m_Branch;
        m_Branch.m_pParent = &m_Top;
        m_Branch.m_pFirstChild = &m_Leaf;
        m_Leaf.m_pNext = &m_Other;
        m_Leaf.m_pParent = m_Other.m_pParent = &m_Branch;
        m_Leaf.m_pCell = &m_Cell;
        m_Leaf.m_apObjects = {&m_Cell, &m_Cell};
    }

    CKQuadtree m_Tree;
    CKQuadtreeCell m_Cell;
    CKQuadtreeAgentBranch m_Top, m_Branch;
    CKQuadtreeAgentLeaf m_Leaf, m_Other;
};
} // namespace

TEST(SpatialTrees, BodiesAsOtherProgramsWriteThem)
{
    CKBsptreeNode node;
    CKBsptree bsptree;
    CKQuadtree quadtree;
    CKQuadtreeCell cell;
    CKQuadtreeAgentBranch branch;
    CKQuadtreeAgentLeaf leaf;
    struct
    {
        CKBaseObject& object;
        std::vector<u32> counts; // where they stand; one element each
        std::size_t size;
    } cases[] = {
        {node, {29}, 37}, {bsptree, {}, 20}, {quadtree, {12, 28}, 52},
        {cell, {48}, 56}, {branch, {}, 42},  {leaf, {}, 38},
    };
    for (auto& [object, counts, size] : cases)
    {
        std::vector<u8> bytes(size);
        std::iota(bytes.begin(), bytes.end(), 0);
        for (u32 position : counts)
        {
            const u32 one = 1;
            std::memcpy(&bytes[position], &one, sizeof(one));
        }
        CKBodyIo io = CKBodyIo::Read(bytes, nullptr, CKLoadContext::Level);
        object.TransferBody(io);
        EXPECT_EQ(io.GetBytesLeft(), 0u) << object.GetClassId();
        EXPECT_FALSE(io.IsDamaged()) << object.GetClassId();
    }
    EXPECT_EQ(node.m_ui8Splitter, 12);
    EXPECT_EQ(node.m_aValues, std::vector<u32>{0x24232221});
    EXPECT_EQ(quadtree.m_aEntries[0][0], 32);
    EXPECT_EQ(quadtree.m_aUpdateFlags[1], 51);
    EXPECT_EQ(leaf.m_ui8Value, 16);
    EXPECT_EQ(leaf.m_ui32Value, 0x18171615u);
}

TEST_F(Agents, AChangeGoesUpToTheTree)
{
    m_Leaf.InvalidateBounds();
    EXPECT_TRUE(m_Leaf.m_bDirty && m_Branch.m_bDirty && m_Top.m_bDirty);
    EXPECT_EQ(m_Leaf.m_apObjects[0], nullptr);
    EXPECT_EQ(m_Leaf.m_apObjects[1], &m_Cell);
    EXPECT_EQ(m_Tree.m_aUpdateFlags[0], 1);

    // Until the branches are clean again, nobody has to be told.
    m_Tree.m_aUpdateFlags = {};
    m_Leaf.UpdateBounds();
    m_Leaf.InvalidateBounds();
    EXPECT_TRUE(m_Leaf.m_bDirty);
    EXPECT_EQ(m_Tree.m_aUpdateFlags[0], 0);
}

TEST_F(Agents, BranchesEncloseWhatIsNotEmpty)
{
    m_Branch.m_bDirty = true;
    m_Top.m_vMinimum = m_Top.m_vMaximum = CKVector2();
    m_Top.UpdateBounds();
    EXPECT_EQ(m_Top.m_vMinimum, CKQuadtreeAgentBase::k_vEmptyCorner);
    EXPECT_EQ(m_Top.m_vMaximum, CKQuadtreeAgentBase::k_vEmptyCorner);

    m_Other.m_vMinimum = {-1.0f, 5.0f};
    m_Other.m_vMaximum = {2.0f, 6.0f};
    m_Top.UpdateBounds();
    EXPECT_EQ(m_Top.m_vMinimum, m_Other.m_vMinimum);
    EXPECT_EQ(m_Top.m_vMaximum, m_Other.m_vMaximum);

    m_Leaf.m_vMinimum = {-3.0f, 5.5f};
    m_Leaf.m_vMaximum = {0.0f, 8.0f};
    m_Top.UpdateBounds();
    EXPECT_EQ(m_Top.m_vMinimum, (CKVector2{-3.0f, 5.0f}));
    EXPECT_EQ(m_Top.m_vMaximum, (CKVector2{2.0f, 8.0f}));
}
