// Small files that would take gigabytes or minutes.

#include "authoring/PathMap.h"
#include "fuzz/Archive.h"
#include "render/CKBoundingSphere.h"
#include "tests/fuzz/HostileWorld.h"
#include "world/CKPxBody.h"
#include "world/CKSrvCollision.h"

using HostileSizes = HostileWorld;

TEST_F(HostileSizes, LevelThatAnnouncesMoreBodiesThanItHoldsIsRefused)
{
    Start();
    CKLoadTables tables;
    CKLoadClassRecord& rRecord = tables.Add(CKSrvCollision::k_FullClassId);
    rRecord.m_bCreated = false;
    rRecord.m_Level.m_ui16Count = 0xFFFF;
    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
    tables.TransferHeader(io);
    WriteBytes(m_Data.m_Path / "LVL002/LVL02.KWN", aBytes);
    EXPECT_EQ(Loader().ImportKLevel(2), CKLoadingManager::k_i32FileNotOpened);
}

TEST_F(HostileSizes, VolumesInOnePlaceMakeOnlySoManyContacts)
{
    constexpr u32 k_ui32Count = 200;
    for (u32 i = 0; i < k_ui32Count; ++i)
    {
        auto* pVolume = AddNode<CKBoundingSphere>();
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled;
        pVolume->m_ui16VolumeMask = 1;
        pVolume->m_fRadius = 1.0f;
    }
    Start();
    std::size_t ends = 0;
    for (u32 i = 0; i < k_ui32Count; ++i)
        ends += Pages().m_pSrvCollision->GetContacts(Get<CKBoundingSphere>(i)).size();
    EXPECT_EQ(ends, 2 * CKContactSet::k_MostContacts);
}

TEST_F(HostileSizes, BodiesInOnePlaceMakeOnlySoManyContacts)
{
    constexpr u32 k_ui32Count = 300;
    for (u32 i = 0; i < k_ui32Count; ++i)
        Add<CKPxBody>();
    Start(1);
    std::size_t ends = 0;
    for (u32 i = 0; i < k_ui32Count; ++i)
        ends += Get<CKPxBody>(i)->m_aContacts.size();
    EXPECT_GT(ends, 0u);
    EXPECT_LT(ends, k_ui32Count * (k_ui32Count - 1) / 2);
}

// The cells of all nodes together would number 2 to the 32nd.
TEST_F(HostileSizes, NodeOfThePathGraphCountsOnce)
{
    PathMap(m_rFirst).AddArea({0, 0, 0}, {512, 3, 256});
    std::vector<CKPFGraphNode*>& rapNodes = m_rFirst.GetService<CKSrvPathFinding>()->m_apNodes;
    rapNodes.resize(0x8000, rapNodes.front());
    Start();
    CKPFPath path;
    EXPECT_TRUE(Pages().m_pSrvPathFinding->FindPath({{1, 0, 1}, 0}, {{9, 0, 9}, 0}, {}, path));
}

// Each cell of one node could leap to each of the other, and neither leads to the goal. The time limit judges.
TEST_F(HostileSizes, SearchAmongEndlessLeapsEnds)
{
    PathMap map(m_rFirst);
    const u16 ui16Start = map.AddArea({0, 0, 0}, {300, 3, 300});
    const u16 ui16Goal = map.AddArea({-5, 0, 0}, {-4, 3, 1});
    map.Join(ui16Start, map.AddArea({300, 0, 0}, {600, 3, 300}), CKPFPassability::k_Jump)->m_Box = {{600, 3, 300}, {}};
    Start();
    CKPFPath path;
    EXPECT_FALSE(Pages().m_pSrvPathFinding->FindPath({{1, 0, 1}, ui16Start}, {{-4.5f, 0, 0}, ui16Goal}, {}, path));
}
