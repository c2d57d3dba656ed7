#include "core/CKMessage.h"
#include "events/CKComparedData.h"
#include "events/CKIntegerCounter.h"
#include "events/CKSrvTrigger.h"
#include "events/CKTimeCounter.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{
// Tells which of a counter's lists have been sent.
class Ear
{
public:
    explicit Ear(std::initializer_list<CKEventList*> a_apLists)
    {
        m_aEvents = std::vector<CKComparedData>(a_apLists.size());
        std::size_t i = 0;
        for (CKEventList* pList : a_apLists)
            pList->m_apEvents.push_back(&m_aEvents[i++]);
    }
    std::string Take()
    {
        std::string sFired;
        for (CKComparedData& rEvent : m_aEvents)
            sFired += std::exchange(rEvent.m_bFired, false) ? '1' : '0';
        return sFired;
    }

private:
    std::vector<CKComparedData> m_aEvents;
};

constexpr u16 k_ui16Add = CKCounterBase::k_MsgAdd, k_ui16Subtract = CKCounterBase::k_MsgSubtract;
constexpr i32 k_i32Most = std::numeric_limits<i32>::max();
} // namespace

TEST(CKIntegerCounter, CountsInLoops)
{
    struct Case
    {
        i32 m_i32Low, m_i32High, m_i32Start;
        u32 m_ui32Limit;
        u16 m_ui16Message;
        std::vector<i32> m_ai32Counts;
        i32 m_i32Value; // afterwards
        u32 m_ui32Loops;
        const char* m_szFired; // high, below low, last loop
    };
    const Case aCases[] = {
        {0, 10, 8, 0, k_ui16Add, {1}, 9, 0, "000"},
        {0, 10, 8, 0, k_ui16Add, {5}, 0, 1, "100"},
        {0, 3, 0, 1, k_ui16Add, {1, 1, 1}, 3, 1, "101"},
        {0, 3, 0, 1, k_ui16Add, {3, 1}, 3, 1, "101"},
        {0, 3, 0, 2, k_ui16Add, {3, 3, 3}, 3, 2, "101"},
        {0, 5, 5, 1, k_ui16Subtract, {1}, 4, 0, "000"}, // a countdown
        {0, 5, 5, 1, k_ui16Subtract, {5}, 0, 0, "000"},
        {0, 5, 5, 1, k_ui16Subtract, {5, 1}, 0, 0, "010"},
        {2, 5, 3, 0, k_ui16Subtract, {9}, 2, 0, "010"},
        {0, 10, k_i32Most - 1, 0, k_ui16Add, {k_i32Most}, 0, 1, "100"},
        {-k_i32Most, 0, -9, 0, k_ui16Subtract, {k_i32Most}, -k_i32Most, 0, "010"},
    };
    CKSrvTrigger service;
    for (const Case& rCase : aCases)
    {
        CKIntegerCounter counter;
        counter.m_i32Low = rCase.m_i32Low;
        counter.m_i32High = rCase.m_i32High;
        counter.m_i32Start = rCase.m_i32Start;
        counter.m_ui32LoopLimit = rCase.m_ui32Limit;
        Ear ear({&counter.m_HighEvents, &counter.m_LowEvents, &counter.m_EndEvents});
        SendMessage(counter, CKCounterBase::k_MsgReset);
        for (const i32 i32Count : rCase.m_ai32Counts)
            SendMessage(counter, rCase.m_ui16Message, i32Count);
        const auto index = &rCase - aCases;
        EXPECT_EQ(counter.m_i32Value, rCase.m_i32Value) << index;
        EXPECT_EQ(counter.m_ui32Loops, rCase.m_ui32Loops) << index;
        EXPECT_EQ(ear.Take(), rCase.m_szFired) << index;
    }
}

TEST(CKIntegerCounter, GoesBackIntoTheLoopBefore)
{
    CKIntegerCounter counter;
    counter.m_i32Low = 2;
    counter.m_i32High = 6;
    counter.m_i32Value = 3;
    counter.m_ui32Loops = 2;
    counter.Subtract(3);
    EXPECT_EQ(counter.m_i32Value, 4);
    counter.Subtract(100); // never below the low value
    EXPECT_EQ(counter.m_i32Value, 2);
    EXPECT_EQ(counter.m_ui32Loops, 0u);
}

TEST(CKTimeCounter, MeasuresPeriods)
{
    struct Case
    {
        f32 m_fPeriod;
        u32 m_ui32Limit;
        std::vector<f32> m_afSteps; // back, below 0
        f32 m_fValue;
        u32 m_ui32Loops;
        bool m_bRunning;
        const char* m_szFired; // period, last
    };
    const Case aCases[] = {
        {1.0f, 0, {0.5f}, 0.5f, 0, true, "00"},
        {1.0f, 0, {2.5f}, 0.5f, 2, true, "10"},
        {1.0f, 2, {0.75f, 0.75f}, 0.5f, 1, true, "10"},
        {1.0f, 2, {5.5f, 1.0f}, 1.0f, 2, false, "11"},
        {0.0f, 0, {5.5f}, 5.5f, 0, true, "00"},
        {-1.0f, 1, {5.5f}, 5.5f, 0, true, "00"},
        {1e-30f, 0, {1e30f}, 0.0f, std::numeric_limits<u32>::max(), true, "10"},
        {1.0f, 0, {0.5f, -2.0f}, 0.0f, 0, true, "00"},
        {1.0f, 0, {1.25f, -0.5f}, 0.75f, 0, true, "10"},
    };
    CKSrvTrigger service;
    for (const Case& rCase : aCases)
    {
        CKTimeCounter counter;
        counter.m_fPeriod = rCase.m_fPeriod;
        counter.m_ui32LoopLimit = rCase.m_ui32Limit;
        Ear ear({&counter.m_PeriodEvents, &counter.m_EndEvents});
        SendMessage(counter, CKCounterBase::k_MsgRun);
        for (const f32 step : rCase.m_afSteps)
            SendMessage(counter, step < 0.0f ? k_ui16Subtract : k_ui16Add, std::abs(step));
        const auto index = &rCase - aCases;
        EXPECT_NEAR(counter.m_fValue, rCase.m_fValue, 1e-6f) << index;
        EXPECT_EQ(counter.m_ui32Loops, rCase.m_ui32Loops) << index;
        EXPECT_EQ(counter.IsRunning(), rCase.m_bRunning) << index;
        EXPECT_EQ(ear.Take(), rCase.m_szFired) << index;
    }
}

TEST(CKTimeCounter, ObeysEveryMessage)
{
    // From a running and from a standing counter at 0.5 seconds in its third period: value kept, loops kept, running.
    const std::pair<u16, const char*> aCases[] = {
        {CKCounterBase::k_MsgSetStart, "01r01s"},     {CKCounterBase::k_MsgClearLoops, "10r10s"},
        {CKCounterBase::k_MsgReset, "00r00s"},        {CKCounterBase::k_MsgRun, "11r11r"},
        {CKCounterBase::k_MsgRunFromStart, "01r01r"}, {CKCounterBase::k_MsgRunReset, "00r00r"},
        {CKCounterBase::k_MsgStop, "11s11s"},         {CKCounterBase::k_MsgStopAtStart, "01s01s"},
        {CKCounterBase::k_MsgStopReset, "00s00s"}};
    for (const auto& [ui16Message, szWanted] : aCases)
    {
        std::string sSeen;
        for (const bool bRunning : {true, false})
        {
            CKTimeCounter counter;
            counter.m_fValue = 0.5f;
            counter.m_ui32Loops = 2;
            counter.m_bRunning = bRunning;
            EXPECT_EQ(SendMessage(counter, ui16Message), 0);
            sSeen += counter.m_fValue != 0.0f ? '1' : '0';
            sSeen += counter.m_ui32Loops != 0 ? '1' : '0';
            sSeen += counter.IsRunning() ? 'r' : 's';
        }
        EXPECT_EQ(sSeen, szWanted) << std::hex << ui16Message;
    }
    CKTimeCounter counter;
    EXPECT_EQ(SendMessage(counter, CKCounterBase::k_MsgSetLow), 1);
}
