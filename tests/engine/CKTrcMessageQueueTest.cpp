#include "engine/CKTrcMessageQueue.h"

#include "core/CKClock.h"
#include "core/CKThread.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "tests/support/EngineBox.h"
#include "ui/CManager2d.h"
#include "ui/menu/CFlashMessageBox2d.h"

#include <gtest/gtest.h>

#include <thread>

namespace
{
class CKTrcMessageQueueTest : public testing::Test
{
protected:
    CKTrcMessageQueueTest()
    {
        m_Box.Loop().OnLevelStart();
        m_Box.StepFrame(); // sets the switches
    }

    CKTrcMessageQueue::Callback Say(const char* a_szWhat)
    {
        return [=, this]
        {
            m_sSaid += a_szWhat;
            return true;
        };
    }

    EngineBox m_Box;
    CKTrcMessageQueue& m_rQueue = *Pages().m_pTrcMessageQueue;
    const CKTimer& m_rTimer = m_Box.Loop().m_pClock->GetTimer();
    std::string m_sSaid;
};

TEST_F(CKTrcMessageQueueTest, RunsByPriorityOnceItMay)
{
    m_rQueue.Post(200, 2, Say("at once "));
    EXPECT_EQ(m_sSaid, "at once ");

    m_rQueue.m_bAllowGroupA = false;
    m_rQueue.m_bAllowGroupB = false;
    m_rQueue.Post(200, 2, Say("low "));
    m_rQueue.Post(200, 9, Say("same code "));
    m_rQueue.Post(201, 5, Say("high "));
    m_rQueue.Post(202, 5, Say("high and newer "));
    m_rQueue.Post(500, 9, Say("refused "));
    EXPECT_FALSE(m_rQueue.CanDispatch());
    EXPECT_EQ(m_sSaid, "at once ");
    m_Box.StepFrame(); // sets the switches again
    EXPECT_EQ(m_sSaid, "at once high and newer high low ");
}

class NoticeBox : public CFlashMessageBox2d
{
public:
    void ShowNotice(u32 a_ui32TextId, bool) override { m_sShown += std::to_string(a_ui32TextId) + " "; }
    void Release() override { m_sShown += "drawn "; }

    std::string m_sShown;
};

TEST_F(CKTrcMessageQueueTest, ShowsItsBoxAndStopsGameTimeUntilResolved)
{
    NoticeBox notice;
    Pages().m_pManager2d->m_pMessageBox = &notice;

    const f32 fBefore = m_rTimer.m_afTime[CKTimer::k_GameTime];
    i32 i32Asked = 0;
    m_rQueue.Post(203, 2,
                  [&]
                  {
                      m_Box.m_Time.Pass(0.5);
                      return ++i32Asked == 4;
                  });
    EXPECT_EQ(notice.m_sShown, "203 drawn 203 drawn 203 drawn ");
    EXPECT_TRUE(m_rTimer.IsRunning());
    EXPECT_LE(m_rTimer.m_afTime[CKTimer::k_GameTime] - fBefore, 0.1f);
    Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox;
}

TEST_F(CKTrcMessageQueueTest, EndsWithTheGame)
{
    m_rQueue.Post(203, 2,
                  [&]
                  {
                      m_Box.Loop().RequestQuit();
                      return false;
                  });
    EXPECT_FALSE(m_rQueue.GetFirstCode());
}

TEST_F(CKTrcMessageQueueTest, AWorkerWaitsUntilItsMessageIsResolved)
{
    bool bResolved = false;
    bool bSeenByWorker = false;
    CKThreadJob job;
    job.run = [&]
    {
        m_rQueue.Post(203, 2, [&] { return bResolved = IsMainThread(); });
        bSeenByWorker = bResolved;
    };
    ASSERT_TRUE(StartThread(job));
    while (job.IsRunning())
        m_Box.StepFrame();
    EXPECT_TRUE(bSeenByWorker);
}

// Whoever still waits when the engine ends is let go.
TEST(CKTrcMessageQueue, LetsWorkersGo)
{
    CKThreadJob job;
    {
        EngineBox box;
        box.Loop().OnLevelStart();
        box.StepFrame();
        CKTrcMessageQueue& rQueue = *Pages().m_pTrcMessageQueue;
        job.run = [&] { rQueue.Post(203, 2, [] { return true; }); };
        ASSERT_TRUE(StartThread(job));
        while (!rQueue.GetFirstCode())
            std::this_thread::yield();
    }
    job.Wait();
}
} // namespace
