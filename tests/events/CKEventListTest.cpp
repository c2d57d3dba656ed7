#include "events/CKEventList.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKComparedData.h"
#include "events/CKSrvTrigger.h"
#include "events/CKTrigger.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
class EventOwner : public CKClass<EventOwner, CKBaseObject, 12, 1001>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override { a_rIo.Fields(m_evOpened, m_evClosed, m_ui32After); }
    bool IsOpen() const { return true; }
    f32 GetShare(u32 a_ui32Part) const { return 1.0f / static_cast<f32>(a_ui32Part); }

    CKEventList m_evOpened;
    CKEventList m_evClosed;
    u32 m_ui32After = 7;
};
static const CKClassDescriptor<EventOwner> s_Descriptor;

class CKEventListTest : public testing::Test
{
protected:
    CKEventListTest()
    {
        m_Event.m_pTrigger = m_Lasting.m_pTrigger = &m_Trigger;
        m_Lasting.m_bStaysFired = true;
        m_Owner.m_evOpened.m_apEvents.push_back(&m_Event);
        m_Owner.m_evOpened.m_apEvents.push_back(&m_Lasting);
    }

    CKSrvTrigger m_Service;
    CKTrigger m_Trigger;
    CKComparedData m_Event;
    CKComparedData m_Lasting;
    EventOwner m_Owner;
};

TEST_F(CKEventListTest, FiredEventsAreForgottenAfterTheNextPass)
{
    m_Owner.m_evOpened.Send(&m_Owner);
    EXPECT_TRUE(m_Event.m_bFired && m_Lasting.m_bFired && m_Trigger.m_bDirty);
    CKTimer timer;
    m_Service.Update(timer); // paused
    EXPECT_TRUE(m_Event.m_bFired);
    timer.m_i32Mode = CKTimer::k_Running;
    m_Service.Update(timer);
    EXPECT_FALSE(m_Event.m_bFired);
    EXPECT_TRUE(m_Lasting.m_bFired);
}

TEST_F(CKEventListTest, ComeBackWithEveryVisitOfTheirSector)
{
    ObjectFile file({&m_Owner, &m_Event, &m_Lasting, &m_Trigger});
    EXPECT_EQ(m_Service.m_ui32CollectedEvents, 2u);
    EXPECT_EQ(file.m_apRefs, (std::vector<CKBaseObject*>{&m_Event, &m_Lasting, &m_Trigger, &m_Trigger}));

    EventOwner& rOwner = file.GetCopy(m_Owner);
    CKComparedData* const* ppPlace = nullptr;
    for (int i = 0; i < 1000; ++i)
    {
        ASSERT_TRUE(file.Read());
        ASSERT_EQ(rOwner.m_evOpened.m_apEvents.size(), 2u);
        EXPECT_EQ(rOwner.m_evClosed.m_apEvents.size(), 0u);
        EXPECT_EQ(rOwner.m_ui32After, 7u);
        EXPECT_TRUE(!ppPlace || ppPlace == rOwner.m_evOpened.m_apEvents.data()); // no new memory
        ppPlace = rOwner.m_evOpened.m_apEvents.data();
    }
    rOwner.m_evOpened.Send(&rOwner);
    EXPECT_TRUE(file.GetCopy(m_Event).m_bFired);
    EXPECT_TRUE(file.GetCopy(m_Trigger).m_bDirty);

    m_Service.Unload();
    rOwner.m_evOpened.Send(&rOwner); // an owner that outlives the level
    EXPECT_EQ(rOwner.m_evOpened.m_apEvents.size(), 0u);
    ASSERT_TRUE(file.Read());
    EXPECT_EQ(rOwner.m_evOpened.m_apEvents.size(), 2u);
    EXPECT_EQ(m_Owner.m_evOpened.m_apEvents.size(), 2u); // made by code: not the level's
}

TEST_F(CKEventListTest, TheServiceStoresHowManyThereAre)
{
    ObjectFile file({&m_Service, &m_Owner});
    u32 aui32Body[4] = {}; // end, root domain, actions, events
    std::memcpy(aui32Body, file.m_aBytes.data(), sizeof(aui32Body));
    EXPECT_EQ(aui32Body[0], 16u);
    EXPECT_EQ(aui32Body[3], 2u);
    aui32Body[3] = 0xFFFFFFFF; // a damaged number costs no memory
    std::memcpy(file.m_aBytes.data(), aui32Body, sizeof(aui32Body));
    EXPECT_TRUE(file.Read());
    Pages().m_pSrvTrigger = &m_Service;
}

TEST(CKCallbackDescriptor, CallsTheObjectsOperations)
{
    EventOwner owner;
    CKCallbackDescriptor descriptor(1);
    descriptor.SetBoolCallback<&EventOwner::IsOpen>();
    EXPECT_EQ(descriptor.m_eKind, CKCallbackDescriptor::k_Bool);
    EXPECT_EQ(descriptor.m_pCallback(owner, 0).m_ui32 & 0xFF, 1u);
    descriptor.SetFloatCallback<&EventOwner::GetShare>();
    EXPECT_EQ(descriptor.m_eKind, CKCallbackDescriptor::k_Float);
    EXPECT_EQ(descriptor.m_pCallback(owner, 4).m_f32, 0.25f);
}
} // namespace
