#include "core/CKFileManager.h"
#include "core/CKTimer.h"
#include "engine/CKLoadingManager.h"
#include "tests/support/ObjectFile.h"
#include "tests/world/PathBox.h"

#include <gtest/gtest.h>

namespace
{
class PathGraph : public testing::Test, public PathBox
{
protected:
    bool CanReach(const CKVector3& a_vFrom, const CKVector3& a_vTo, const CKPFPassability& a_rAgent = k_Agent)
    {
        CKPFPosition from = {a_vFrom}, to = {a_vTo};
        return m_rGraph.CanReach(from, to, a_rAgent);
    }

    const u16 m_ui16Yard = m_Map.AddArea({-4, 0, -4}, {4, 3, 4});
    CKPFArea& m_rYard = m_rGraph.GetNode(m_ui16Yard)->m_Area;
};

TEST_F(PathGraph, RectanglesBlockTheCellsThatTheyCover)
{
    const struct
    {
        CKVector3 vA, vB;
        u32 count;
    } cases[] = {
        {{0, 0, 0}, {1, 0, 1}, 1},  {{2.5f, 0, 1.5f}, {0.5f, 0, 0.5f}, 6}, {{1, 0, 1}, {1, 0, 1}, 1},
        {{3, 0, 3}, {90, 0, 9}, 1}, {{-5, 0, 0}, {-4, 0, 1}, 0},           {{NAN, 0, 0}, {NAN, 0, 1}, 0},
    };
    for (const auto& [vA, vB, count] : cases)
    {
        m_rYard.m_Grid.Resize(8, 8);
        m_rGraph.MarkCellsInRectangle(m_ui16Yard, vA, vB, true);
        u32 blocked = 0;
        m_rYard.ForCells({{4, 0, 4}, {-4, 0, -4}},
                         [&](CKPFCell a_Cell) { blocked += m_rYard.m_Grid.GetCell(a_Cell) != 0; });
        EXPECT_EQ(blocked, count) << vA.x << " to " << vB.x;
    }
}

TEST_F(PathGraph, CellsCostWhatTheAgentMakesOfThem)
{
    CKPFCellGrid& rGrid = m_rYard.m_Grid;
    rGrid.CloseCell({4, 4}, 2);
    m_rYard.MarkCellsInCircle({2.5f, 0, 2.5f}, 0.6f, true);
    const CKPFPosition closed = Locate({0.5f, 0, 0.5f}), blocked = Locate({2.5f, 0, 2.5f});
    constexpr u32 k_ui32Careful = CKPFPassability::k_AvoidsBlocked;

    EXPECT_TRUE(m_rGraph.IsWalkable(closed, {3}));
    EXPECT_TRUE(m_rGraph.IsWalkable(blocked, {2}));
    EXPECT_EQ(rGrid.GetCost({6, 6}), CKPFCellGrid::k_CostOpen);
    EXPECT_TRUE(m_rGraph.IsWalkable(blocked, {2 | k_ui32Careful, 0.0f}));
    EXPECT_FALSE(m_rGraph.IsWalkable(closed, {2 | k_ui32Careful, 0.0f}));
    EXPECT_FALSE(m_rGraph.IsWalkable(blocked, {2 | k_ui32Careful}));
    EXPECT_EQ(rGrid.GetCost({4, 4}), CKPFCellGrid::k_CostClosed);
    EXPECT_EQ(rGrid.GetCost({6, 6}), CKPFCellGrid::k_CostBlocked);

    CKVector3 vFound;
    EXPECT_TRUE(m_rYard.FindNearestWalkableCell({0.8f, 1, 0.5f}, vFound));
    EXPECT_EQ(vFound, (CKVector3{1.5f, 1, 0.5f}));
    EXPECT_TRUE(m_rYard.FindNearestWalkableCell({1.2f, 1, 0.1f}, vFound));
    EXPECT_EQ(vFound, (CKVector3{1.2f, 1, 0.1f}));
}

TEST_F(PathGraph, WhoGrazesAClosedCellIsMovedNoFartherThanNeeded)
{
    m_Map.AddBlock({0.5f, 0, 0.5f}, 1, 1);
    const std::pair<CKVector3, CKVector3> cases[] = {
        {{1.1f, 2, 0.3f}, {1.2f, 2, 0.3f}},     {{0.9f, 0, 0.6f}, {1.2f, 0, 0.6f}},
        {{1.06f, 0, 1.08f}, {1.12f, 0, 1.16f}}, {{1.15f, 0, 1.15f}, {1.15f, 0, 1.15f}},
        {{4.5f, 0, 2.0f}, {4.0f, 0, 2.0f}},
    };
    for (auto [vPoint, vExpected] : cases)
    {
        EXPECT_TRUE(m_rYard.MoveToWalkable(vPoint, k_Agent));
        EXPECT_LT(DistanceVector3(vPoint, vExpected), 0.01f) << vPoint.x << ", " << vPoint.z;
        EXPECT_TRUE(m_rGraph.IsWalkable(Locate(vPoint), k_Agent));
    }
}

TEST_F(PathGraph, PositionsFindTheirNodes)
{
    const u16 loft = m_Map.AddArea({0, 3.5f, 0}, {4, 6, 4});
    EXPECT_EQ(Locate({1, 3, 1}).m_ui16Node, loft);
    CKPFPosition position = {{1, 3, 1}, m_ui16Yard};
    EXPECT_TRUE(m_rGraph.LocateNode(position));
    EXPECT_EQ(position.m_ui16Node, m_ui16Yard);
    EXPECT_FALSE(Locate({5, 0, 0}).IsLocated());
    m_rGraph.NearestPointInGraph(position, {5, 5, 1});
    EXPECT_EQ(position.m_ui16Node, loft);
    EXPECT_NEAR(position.m_vPoint.x, 3.99f, 0.001f);

    CKPFCell cell;
    CKVector2 vOffset;
    EXPECT_TRUE(m_rGraph.GetCellOffset(Locate({4, 0, -3.75f}), cell, vOffset));
    EXPECT_EQ(cell, (CKPFCell{7, 0}));
    EXPECT_EQ(vOffset, (CKVector2{1.0f, 0.25f}));
}

TEST_F(PathGraph, WaysAreShutByCornersTransitionsAndNodes)
{
    const u16 island = m_Map.AddArea({6, 0, -4}, {9, 3, 4});
    CKPFGraphTransition& rJump = *m_Map.Join(m_ui16Yard, island, CKPFPassability::k_DoubleJump);
    const CKVector3 vHere = {-3.5f, 0, -3.5f}, vThere = {8, 0, 0};
    EXPECT_TRUE(CanReach(vThere, vHere));
    EXPECT_FALSE(CanReach(vHere, {5, 0, 0}));
    CKPFPassability agent = k_Agent;
    agent.SetMoves(CKPFPassability::k_Walk | CKPFPassability::k_Jump);
    EXPECT_FALSE(CanReach(vHere, vThere, agent));
    EXPECT_FALSE(CanReach(vHere, vThere, {k_Agent.m_ui32Flags, 0.6f}));
    for (u32* pFlags : {&rJump.m_ui32Flags, &m_rGraph.GetNode(island)->m_ui32Flags})
    {
        *pFlags = 0;
        EXPECT_FALSE(CanReach(vHere, vThere));
        *pFlags = CKPFGraphElement::k_Passable;
    }

    m_rYard.m_Grid.SetCellBlocked({0, 0}, true); // counts as a cell beside it
    EXPECT_TRUE(CanReach(vHere, vThere));
    m_rYard.m_Grid.SetCellBlocked({0, 0}, false);
    m_rYard.m_Grid.SetCellBlocked({0, 1}, true);
    m_rYard.m_Grid.SetCellBlocked({1, 0}, true);
    EXPECT_FALSE(CanReach(vHere, vThere));
    EXPECT_TRUE(CanReach(vHere, vThere, {}));
    m_rGraph.GetNode(island)->Unload();
    EXPECT_FALSE(CanReach(vHere, vThere, {}));
}

TEST_F(PathGraph, SlotsHandOutWaypointsAndComeFreeByThemselves)
{
    const CKPFPosition from = {{0.2f, 0, 0.5f}}, to = {{2.8f, 0, 0.7f}};
    const u8 slot = m_rGraph.StartSearch(from, to, k_Agent);
    CKVector3 vPoint;
    for (u32 i = 0; i < 2; ++i)
    {
        EXPECT_EQ(m_rGraph.NextWaypoint(slot, vPoint, from.m_vPoint), CKSrvPathFinding::k_Waypoint);
        EXPECT_EQ(vPoint, (CKVector3{1.5f, 0, 0.5f}));
    }
    EXPECT_EQ(m_rGraph.NextWaypoint(slot, vPoint, {1.1f, 0, 0.5f}), CKSrvPathFinding::k_LastWaypoint);
    EXPECT_EQ(vPoint, to.m_vPoint);
    EXPECT_EQ(m_rGraph.NextWaypoint(slot, vPoint, to.m_vPoint), CKSrvPathFinding::k_End);

    for (u32 i = 0; i < CKSrvPathFinding::k_ui8SlotCount; ++i)
        EXPECT_EQ(m_rGraph.StartSearch(from, to, k_Agent), i);
    EXPECT_EQ(m_rGraph.StartSearch(from, to, k_Agent), CKSrvPathFinding::k_ui8NoSlot);
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    for (u32 i = 0; i < 60; ++i)
    {
        m_rGraph.NextWaypoint(0, vPoint, from.m_vPoint);
        m_rGraph.Update(timer);
    }
    EXPECT_EQ(m_rGraph.StartSearch(from, to, k_Agent), 1);
}

TEST_F(PathGraph, ComesAndGoesWithItsSectors)
{
    const u16 shed = m_Map.AddArea({4, 0, -4}, {8, 3, 4});
    const TempFolder data("PathGraphTest");
    const CKWorldWriter::Objects apSector = {m_Map.Join(m_ui16Yard, shed), m_rGraph.GetNode(shed)};
    ASSERT_TRUE(CKWorldWriter(data.m_Path).WriteLevel(1, {{&m_rGraph}, {{4, apSector}}}));
    Pages().m_pSrvPathFinding = m_pEnginesGraph;
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    CKLoadingManager& rLoader = *Pages().m_pLoadingManager;
    ASSERT_EQ(rLoader.ImportKLevel(1), 1);

    CKPFPosition from = {{0, 0, 0}}, to = {{7, 0, 0}};
    for (u32 visit = 0; visit < 2; ++visit)
    {
        EXPECT_FALSE(m_pEnginesGraph->CanReach(from, to, k_Agent));
        ASSERT_TRUE(rLoader.StreamSector(4, true, {}));
        EXPECT_TRUE(m_pEnginesGraph->CanReach(from, to, k_Agent));
        rLoader.UnloadSector(4);
    }
    rLoader.UnloadAll();
    EXPECT_FALSE(m_pEnginesGraph->LocateNode(from));
}

TEST_F(PathGraph, ANodeWithTooFewCellsInItsFileHasNone)
{
    CKPFGraphNode& rNode = *m_rGraph.GetNode(m_ui16Yard);
    m_rYard.m_Grid.CloseCell({3, 1}, 5);
    ObjectFile file({&rNode});
    ASSERT_TRUE(file.Read());
    const CKPFCellGrid& copy = file.GetCopy(rNode).m_Area.m_Grid;
    constexpr std::size_t k_ColumnsAt = 4 + 4 + 24 + 8; // after the body's end, flags, box and origin
    EXPECT_EQ(file.m_aBytes.at(k_ColumnsAt + 4 + 8 + 3), 5);
    EXPECT_EQ(copy.GetCell({3, 1}), 5);

    file.m_aBytes[k_ColumnsAt] = 9;
    EXPECT_FALSE(file.Read());
    EXPECT_FALSE(copy.Contains({0, 0}));
}
} // namespace
