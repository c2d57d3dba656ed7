#include "events/CKDetectorBase.h"
#include "tests/events/ScriptBox.h"

namespace
{
class ZoneTest : public ScriptBox
{
protected:
    // Which results the zone has after each step of a walk: entered, inside, exited.
    std::string Walk(CKDetectorBase& a_rZone, std::initializer_list<CKVector3> a_avSteps)
    {
        std::string sSeen;
        for (const CKVector3& vStep : a_avSteps)
        {
            WalkTo(vStep);
            for (u32 i = 0; i < CKDetectorBase::k_ResultCount; ++i)
                if (a_rZone.HasResult(i))
                    sSeen += "eix"[i];
            sSeen += ' ';
        }
        return sSeen;
    }
};
} // namespace

TEST_F(ZoneTest, BordersBelongToZones)
{
    m_Scripts.AddZone(CKBox{{2, 2, 2}, {1, 0, 0}});
    m_Scripts.AddZone(CKSphere{{5, 0, 0}, 1});
    m_Scripts.AddZone(Scripts::Crossing{{0, 0, 10}, {2, 1}, CMultiGeometry::k_ToPlusZ});
    Start();
    EXPECT_EQ(Walk(*Get<CKDetectorEvent>(0), {{3, 0, 0}, {2, 2, 2}, {1, 1, 1}, {2.01f, 0, 0}, {3, 0, 0}}), " ei i x  ");
    EXPECT_EQ(Walk(*Get<CKDetectorEvent>(1), {{3.9f, 0, 0}, {4, 0, 0}, {5, 1, 0}, {5.8f, 0.8f, 0}}), " ei i x ");
    CKDetectorEvent& rCrossing = *Get<CKDetectorEvent>(2);
    EXPECT_EQ(Walk(rCrossing, {{0, 0, 9}, {0, 0, 10}, {0, 0, 11}, {0, 0, 9}, {0, 0, 8}}), " e  x  ");
    EXPECT_EQ(Walk(rCrossing, {{3, 0, 9}, {3, 0, 11}, {0, 2, 11}, {0, 2, 9}}), "    "); // beside it and above

    // Who is put somewhere passes nothing on his way.
    WalkTo({0, 0, 9});
    CNode& rWalker = static_cast<CNode&>(GetWalker());
    rWalker.SetPosition({0, 0, 11});
    Pages().m_pSrvDetect->NotePlaced(rWalker);
    EXPECT_EQ(Walk(rCrossing, {{0, 0, 11}}), " ");
}

TEST_F(ZoneTest, WhoeverBeginsAgainEntersOrHasLeft)
{
    m_Scripts.AddZone(CKSphere{{5, 0, 0}, 1});
    Start();
    CKDetectorEvent& rZone = *Get<CKDetectorEvent>();
    EXPECT_EQ(Walk(rZone, {{5, 0, 0}, {5, 0, 0}}), "ei i ");
    Game().RestartAtSector(CKLevel::k_i32NoSector);
    EXPECT_EQ(Walk(rZone, {{5, 0, 0}, {5, 0, 0}}), "ei i ");
    Game().RestartAtSector(CKLevel::k_i32NoSector);
    EXPECT_EQ(Walk(rZone, {{9, 0, 0}, {9, 0, 0}}), "x  ");
    WalkTo({5, 0, 0});
    Game().RestartAtSector(CKLevel::k_i32NoSector);
    rZone.SetActive(false);
    rZone.SetActive(true);
    EXPECT_EQ(Walk(rZone, {{9, 0, 0}}), " ") << "switched off, it has forgotten";
}

TEST_F(ZoneTest, WatchThoseWhoAreFollowed)
{
    CNode& rFriend = *AddNode();
    rFriend.SetPosition({50, 0, 0});
    m_Scripts.Follow(rFriend, false);
    m_Scripts.AddZone(CKSphere{{5, 0, 0}, 1});
    m_Scripts.AddZone(CKSphere{{5, 0, 0}, 1}).m_ui32Flags |= CKDetectorBase::k_NeedsAll;
    Start();
    CKDetectorEvent &rAny = *Get<CKDetectorEvent>(0), &rAll = *Get<CKDetectorEvent>(1);
    CKDetectedMovable& rFollowed = *Pages().m_pSrvDetect->m_apFollowed[0];
    const CSGMovable* pFriend = rFollowed.m_aEntries[1].m_pNode;

    WalkTo({5, 0, 0});
    EXPECT_TRUE(rAny.IsOccupied() && rAll.IsOccupied());
    rFollowed.StartTracking(pFriend);
    Run(1);
    EXPECT_TRUE(rAny.IsOccupied());
    EXPECT_TRUE(rAll.HasResult(CKDetectorBase::k_HasExited));
    rFollowed.StopTracking(&GetWalker());
    Run(1);
    EXPECT_FALSE(rAny.IsOccupied());
    rFollowed.StopTracking(pFriend);
    Run(1);
    EXPECT_FALSE(rAll.IsOccupied()); // there is nobody

    // Switched off it knows nothing, and on again everybody comes anew.
    rFollowed.StartTracking(&GetWalker());
    Run(2);
    EXPECT_EQ(Walk(rAny, {{5, 0, 0}}), "i ");
    SendMessage(rAny, CKDetectorBase::k_MsgSwitchOff);
    EXPECT_EQ(Walk(rAny, {{5, 0, 0}}), " ");
    SendMessage(rAny, CKDetectorBase::k_MsgSwitchOn);
    EXPECT_EQ(Walk(rAny, {{5, 0, 0}}), "ei ");
}
