#include "world/CKTimedContacts.h"

#include "world/CKMarkerBeacon.h"

#include <gtest/gtest.h>

TEST(CKTimedContactsTest, CountsAContactOnceWhileItLasts)
{
    const CKMarkerBeacon hand, foot, owner, wall;
    CKTimedContacts contacts;
    const auto touch = [&](const CKBaseObject& a_rObject, f32 a_fLimit = CKTimedContacts::k_fNoTimer)
    { return contacts.Add(&a_rObject, &a_rObject == &wall ? nullptr : &owner, 0.2f, a_fLimit); };

    EXPECT_TRUE(touch(hand));
    EXPECT_FALSE(touch(foot)) << "of the same owner";
    EXPECT_TRUE(touch(wall, 0.25f));
    for (i32 i = 0; i < 5; ++i) // half a second
    {
        contacts.Update(0.1f);
        EXPECT_FALSE(touch(hand));
        EXPECT_EQ(i == 2, touch(wall, 0.25f)) << i;
    }
    contacts.Update(0.1f);
    contacts.Update(0.05f);
    contacts.Update(0.05f);
    EXPECT_TRUE(touch(hand)) << "the grace is over";

    contacts.Expire();
    EXPECT_FALSE(touch(hand));
    contacts.Expire();
    contacts.Expire();
    EXPECT_TRUE(touch(hand));
}
