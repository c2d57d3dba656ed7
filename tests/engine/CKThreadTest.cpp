#include "core/CKThread.h"
#include "engine/app/CKMainWindow.h"

#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <latch>

TEST(CKThread, TheMainThreadLeavesAMillisecondToAWorker)
{
    TestTime time;
    InitMainThread();
    std::latch mayEnd(1);
    bool bOnMainThread = true;
    CKThreadJob job; // with nothing to run
    job.done = [&]
    {
        bOnMainThread = IsMainThread();
        mayEnd.wait();
    };
    const i64 start = time.GetNanoseconds();
    ASSERT_TRUE(StartThread(job));
    PumpMessages(false);
    EXPECT_EQ(time.GetNanoseconds() - start, 1'000'000);

    mayEnd.count_down();
    ShutdownMainThread();
    EXPECT_FALSE(job.IsRunning());
    EXPECT_FALSE(bOnMainThread);
    PumpMessages(false);
    EXPECT_EQ(time.GetNanoseconds() - start, 1'000'000);
}
