#include "audio/CKSrvMusic.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "engine/CKServiceManager.h"
#include "events/CKDetectedMovable.h"
#include "events/CKDetectorMusic.h"
#include "render/CMultiGeometry.h"
#include "render/CNode.h"
#include "tests/audio/SoundBox.h"

namespace
{

class CKSrvMusicTest : public SoundBox
{
protected:
    CKSrvMusicTest()
    {
        Pages().m_pServiceManager->m_aActive.push_back(Pages().m_pSrvMusic);
        constexpr const char* k_aszNames[] = {"low.rws", "high.rws", "last.rws"};
        for (u32 i = 0; i < 3; ++i)
        {
            WriteStream(k_aszNames[i], {MakeTone(480.0 * (i + 1), 2.0)});
            m_aTracks[i].m_Wave.SetFileName(k_aszNames[i]);
        }
        m_Level.m_apTracks = {&m_aTracks[0]};
        m_Level.m_bLoop = true;
        m_Fight.m_apTracks = {&m_aTracks[1], &m_aTracks[2]};
        m_Fight.m_ui8Priority = 3;
    }
    ~CKSrvMusicTest() override { Music().ForgetKeptPlayLists(); }

    CKSrvMusic& Music() { return *Pages().m_pSrvMusic; }

    std::array<CKMusicTrack, 3> m_aTracks;
    CKMusicPlayList m_Level;
    CKMusicPlayList m_Fight;
};

} // namespace

TEST_F(CKSrvMusicTest, TheHighestLevelPlays)
{
    Music().RequestPlayList(&m_Level, CKSrvMusic::k_AtOnce);
    EXPECT_NEAR(Listen(2.5).m_ui32Waves, 1200, 2);
    EXPECT_NEAR(m_aTracks[0].GetPlayTime(), 0.5f, 0.02f); // the second pass

    Music().RequestPlayList(&m_Fight, CKSrvMusic::k_AtOnce);
    Music().RequestPlayList(&m_Level, CKSrvMusic::k_AtOnce);
    EXPECT_NEAR(Listen(1.0).m_ui32Waves, 960, 2);
    Music().RequestPlayList(&m_Fight, CKSrvMusic::k_AtOnce); // asked for again, it goes on
    Listen(1.1);
    EXPECT_EQ(m_Fight.m_ui8CurrentTrack, 1);
    EXPECT_NEAR(Listen(0.5).m_ui32Waves, 720, 2);
    Listen(1.6);
    EXPECT_EQ(m_Fight.m_ui8CurrentTrack, CKMusicPlayList::k_ui8NoTrack);
    EXPECT_EQ(Listen(0.1).m_fLeft, 0.0f);

    Music().StopPriorityLevel(3, CKSrvMusic::k_AtOnce);
    EXPECT_NEAR(Listen(1.0).m_ui32Waves, 480, 2);
    Music().ReleasePlayList(&m_Level);
    EXPECT_EQ(Music().GetCurrentPlayList(), nullptr);
}

TEST_F(CKSrvMusicTest, CrossFades)
{
    Music().RequestPlayList(&m_Level, CKSrvMusic::k_AtOnce);
    Listen(0.5);
    const f32 full = Listen(0.1).m_fLeft;
    Music().RequestPlayList(&m_Fight, CKSrvMusic::k_CrossFade);
    Listen(0.25);
    EXPECT_NEAR(m_aTracks[1].GetPlayTime(), 0.25f, 0.02f);
    EXPECT_FALSE(m_aTracks[0].HasEnded());
    Listen(0.8);
    EXPECT_TRUE(m_aTracks[0].HasEnded());
    EXPECT_NEAR(Listen(0.1).m_fLeft, full, 0.01f);
}

TEST_F(CKSrvMusicTest, TracksOfAListFadeIntoEachOther)
{
    m_Fight.m_bLoop = true;
    Music().RequestPlayList(&m_Fight, CKSrvMusic::k_AtOnce);
    Listen(1.5);
    EXPECT_EQ(m_Fight.m_ui8CurrentTrack, 1);
    EXPECT_NEAR(m_aTracks[1].GetPlayTime(), 1.5f, 0.02f);
    EXPECT_NEAR(m_aTracks[2].GetPlayTime(), 0.5f, 0.04f);
    Listen(1.0);
    EXPECT_EQ(m_Fight.m_ui8CurrentTrack, 0);
    EXPECT_NEAR(m_aTracks[1].GetPlayTime(), 0.5f, 0.06f);
}

TEST_F(CKSrvMusicTest, RequestsWaitWhileStreamsAreSuspended)
{
    Manager().StopStreamsAndWait();
    Music().RequestPlayList(&m_Level, CKSrvMusic::k_AtOnce);
    EXPECT_EQ(Listen(0.2).m_fLeft, 0.0f);
    Manager().m_StreamManager.m_bSuspended = false;
    Listen(0.1);
    EXPECT_GT(Listen(0.1).m_fLeft, 0.3f);
}

TEST_F(CKSrvMusicTest, NoListOutlivesItsLevelWhileStreamsAreSuspended)
{
    Music().RequestPlayList(&m_Level, CKSrvMusic::k_AtOnce);
    Manager().StopStreamsAndWait();
    Music().Unload();
    EXPECT_EQ(Music().GetCurrentPlayList(), nullptr);
}

TEST_F(CKSrvMusicTest, ZonesChangeItFromPlaceToPlace)
{
    CNode walker;
    CKDetectedMovable followed;
    followed.m_aEntries.emplace_back().m_pNode = &walker;
    followed.EnableSector(0);
    m_Fight.m_ui8Priority = m_Level.m_ui8Priority;
    std::array<CMultiGeometry, 3> aShapes;
    std::array<CKDetectorMusic, 3> aZones;
    for (u32 i = 0; i < 3; ++i)
    {
        aShapes[i].m_ui8ShapeVariant = CMultiGeometry::k_Sphere;
        aShapes[i].m_Sphere = {{f32(i) * 10.0f, 0, 0}, 2.0f};
        aZones[i].m_pShape = &aShapes[i];
        aZones[i].m_pFollowed = &followed;
        aZones[i].m_ui32Number = i;
        Music().m_apDetectors.push_back(&aZones[i]);
    }
    aZones[2].m_ui32Mode = CKDetectorMusic::k_StopPriorityLevel;
    aZones[2].m_ui32Number = m_Level.m_ui8Priority;
    Music().m_apPlayLists = {&m_Level, &m_Fight};

    // Between zones, the last one's music goes on.
    const std::pair<f32, const CKMusicPlayList*> aWay[] = {{-5, nullptr}, {0, &m_Level}, {5, &m_Level}, {10, &m_Fight},
                                                           {5, &m_Fight}, {1, &m_Level}, {20, nullptr}, {15, nullptr}};
    for (const auto& [x, pWanted] : aWay)
    {
        walker.SetPosition({x, 0, 0});
        m_Box.StepFrame();
        EXPECT_EQ(Music().GetCurrentPlayList(), pWanted) << x;
    }
    Music().m_apDetectors.clear();
    Music().m_apPlayLists.clear();
}
