#include "core/CKTimer.h"
#include "events/CKComparedData.h"
#include "events/CKSrvCounter.h"
#include "events/CKSrvTrigger.h"
#include "tests/events/ScriptBox.h"
#include "tests/support/AllocationCount.h"

#include <limits>

namespace
{
// How a comparator answers, from k_LessOrEqual on.
std::string CompareAll(const CKScriptValue& a_rFirst, const CKScriptValue& a_rSecond)
{
    std::array<CKComparedData, 2> aOperands;
    for (std::size_t i = 0; i < 2; ++i)
    {
        aOperands[i].m_Constant = i == 0 ? a_rFirst : a_rSecond;
        aOperands[i].SetKind(CKComparedData::k_Constant, aOperands[i].m_Constant.m_eType);
    }
    CKComparator comparator;
    comparator.m_apOperands = {&aOperands[0], &aOperands[1]};
    std::string sAnswers;
    for (u8 i = 0; i < 8; ++i)
    {
        comparator.SetOperator(CKComparator::Operator(i));
        sAnswers += comparator.Evaluate() ? '1' : '0';
    }
    return sAnswers;
}

class TriggerTest : public ScriptBox
{
};
} // namespace

TEST(CKComparator, ComparesByTheFirstOnesType)
{
    constexpr f32 k_fNaN = std::numeric_limits<f32>::quiet_NaN();
    CKTrigger a, b;
    EXPECT_EQ(CompareAll(-3, 2), "11000100");
    EXPECT_EQ(CompareAll(2, 2), "10101000");
    EXPECT_EQ(CompareAll(2.5f, 2.0f), "00110100");
    EXPECT_EQ(CompareAll(k_fNaN, 2.0f), "00000100");
    EXPECT_EQ(CompareAll(true, true), "00001000");
    EXPECT_EQ(CompareAll(false, true), "00000100");
    EXPECT_EQ(CompareAll(&a, &a), "00001000");
    EXPECT_EQ(CompareAll(&a, &b), "00000100");
    EXPECT_FALSE(CKComparator().Evaluate());
}

TEST(CKCombiner, CountsWhatHolds)
{
    CKCombiner yes, no; // without conditions
    no.SetOperator(CKCombiner::k_Any);
    CKCombiner combiner;
    const auto ask = [&](std::vector<CKConditionBase*> a_apChildren)
    {
        combiner.m_apChildren = std::move(a_apChildren);
        std::string sAnswers;
        for (u8 i = 0; i < 8; ++i)
        {
            combiner.SetOperator(CKCombiner::Operator(i));
            sAnswers += combiner.Evaluate() ? '1' : '0';
        }
        return sAnswers;
    };
    // all, not all, any, none, exactly one, not exactly one, and two that mean all
    EXPECT_EQ(ask({}), "10010111");
    EXPECT_EQ(ask({&yes}), "10101011");
    EXPECT_EQ(ask({&no}), "01010100");
    EXPECT_EQ(ask({&yes, &no}), "01101000");
    EXPECT_EQ(ask({&yes, &no, &yes}), "01100100");
}

// A trigger that is asked before the one that wakes it hears only of what stays fired, and a frame later.
TEST_F(TriggerTest, WhatTriggersFireReachesThoseThatAreAskedLater)
{
    CKDetectorEvent& rZone = m_Scripts.AddZone(CKSphere{{10, 0, 0}, 1.0f});
    auto* pListener = Add<Listener>();
    CKTriggerDomain& rDomain = m_Scripts.AddDomain();
    CKTriggerDomain& rBelow = *m_rFirst.New<CKTriggerDomain>();
    rBelow.m_ui32Flags = CKTriggerDomain::k_ActiveAtStart;
    rDomain.m_apSubDomains = {&rBelow};

    ScriptTrigger early = m_Scripts.AddTrigger(rDomain), cause = m_Scripts.AddTrigger(rDomain);
    cause.When(rZone.m_EnteredEvents).Send(*pListener, 1);
    early.When(cause.m_rTrigger.m_Events).Send(*pListener, 2);
    m_Scripts.AddTrigger(rDomain).When(cause.m_rTrigger.m_Events).Send(*pListener, 3, 0.5f);
    m_Scripts.AddTrigger(rBelow).When(cause.m_rTrigger.m_Events).Send(*pListener, 4);
    m_Scripts.AddTrigger(rBelow).WhenScripted(cause.m_rTrigger.m_Events).Send(*pListener, 5);
    Start();
    auto& rHeard = *Get<Listener>();

    WalkTo({10, 0, 0});
    EXPECT_EQ(rHeard.TakeHeard(), std::vector<u16>());
    Run(1);
    EXPECT_EQ(rHeard.TakeHeard(), (std::vector<u16>{1, 3}));
    EXPECT_EQ(rHeard.m_LastPayload.GetValue().m_f32, 0.5f);
    Run(1);
    EXPECT_EQ(rHeard.TakeHeard(), std::vector<u16>{5});
    Run(5);
    EXPECT_EQ(rHeard.TakeHeard(), std::vector<u16>());

    if (!AllocationCount::IsAvailable())
        return;
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    ASSERT_TRUE(rTimer.IsRunning());
    const AllocationCount count;
    for (CKSrvBase* pService :
         std::initializer_list<CKSrvBase*>{Pages().m_pSrvCounter, Pages().m_pSrvTrigger, Pages().m_pSrvDetect})
        pService->Update(rTimer);
    EXPECT_EQ(count.Get(), 0u);
}

TEST_F(TriggerTest, DomainsSwitchTheirTriggers)
{
    CKDetectorEvent& rZone = m_Scripts.AddZone(CKSphere{{10, 0, 0}, 1.0f});
    auto* pListener = Add<Listener>();
    CKTriggerDomain& rDomain = m_Scripts.AddDomain();
    rDomain.m_ui32Flags |= CKTriggerDomain::k_OneTriggerOnly;
    for (const u16 ui16Message : {1, 2})
        m_Scripts.AddTrigger(rDomain).If(rZone, CKDetectorEvent::k_ui32IsOccupied).Send(*pListener, ui16Message);
    m_Scripts.AddTrigger(rDomain).WhenScripted(rZone.m_ExitedEvents).Send(*pListener, 3);
    Start();
    auto& rHeard = *Get<Listener>();
    CKTriggerDomain& rSwitched = *Pages().m_pSrvTrigger->m_pRootDomain->m_apSubDomains.at(0);

    WalkTo({10, 0, 0});
    Run(2);
    EXPECT_EQ(rHeard.TakeHeard(), (std::vector<u16>{1, 1}));
    SendMessage(rSwitched, CKTriggerDomain::k_MsgToggle);
    WalkTo({});
    Run(2);
    EXPECT_EQ(rHeard.TakeHeard(), std::vector<u16>());
    SendMessage(rSwitched, CKTriggerDomain::k_MsgActivate); // what stays fired has waited
    Run(2);
    EXPECT_EQ(rHeard.TakeHeard(), std::vector<u16>{3});
}
