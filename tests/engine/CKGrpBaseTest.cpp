#include "engine/CKGrpBase.h"

#include "engine/CKBundle.h"
#include "engine/CKCoreManager.h"

#include <gtest/gtest.h>

namespace
{
class TestGroup : public CKClass<TestGroup, CKGrpTreeBase, 4, 1001>
{
public:
    bool CanAddMember(const CKSectorObjectBase*) const override { return m_bOpen; }
    bool IsTopGroup() const override { return m_bTop; }
    void OnMemberAdded(CKHkBase*) override { ++m_i32MemberCount; }
    void OnMemberRemoved(CKHkBase*) override { --m_i32MemberCount; }

    bool m_bOpen = true;
    bool m_bTop = false;
    i32 m_i32MemberCount = 0;
};

class TestObject : public CKClass<TestObject, CKHkBase, 2, 1001>
{
};

TEST(CKGrpBase, AsksTheGroupsAboveUpToATopGroup)
{
    TestGroup top, middle, low;
    top.AddChildGroup(&middle);
    middle.AddChildGroup(&low);
    TestObject object;
    EXPECT_TRUE(low.AcceptsInHierarchy(&object));
    EXPECT_FALSE(low.AcceptsInHierarchy(&top)); // only game objects can be members
    top.m_bOpen = false;
    EXPECT_FALSE(low.AcceptsInHierarchy(&object));
    top.m_bTop = true; // is not asked
    EXPECT_TRUE(low.AcceptsInHierarchy(&object));
    EXPECT_FALSE(top.AcceptsInHierarchy(&object));
    low.m_bTop = true; // decides alone
    middle.m_bOpen = false;
    EXPECT_TRUE(low.AcceptsInHierarchy(&object));
}

TEST(CKGrpBase, NoFileMakesAGroupItsOwnDescendant)
{
    TestGroup top, left, right;
    top.AddChildGroup(&left);
    top.AddChildGroup(&right);
    right.m_pFirstChildGroup = &top;
    for (TestGroup* pGroup : {&top, &left, &right})
        pGroup->AfterLoad(CKLoadContext::Level);
    EXPECT_EQ(right.m_pFirstChildGroup, nullptr);
    EXPECT_EQ(top.m_pFirstChildGroup, &left);
    EXPECT_EQ(left.m_pNextSibling, &right);
}

// Wherever an object is refused, it stays a member of the group that it was in.
TEST(CKCoreManager, MovesObjectsBetweenGroups)
{
    struct Case
    {
        u32 m_ui32OldFlags, m_ui32NewFlags;
        bool m_bMoves;
    };
    for (const Case& rCase : {Case{0, 0, true},
                              {CKGrpBase::k_MembersLocked, 0, false},
                              {0, CKGrpBase::k_Closed, false},
                              {CKGrpBase::k_Closed, CKGrpBase::k_Closed, false}})
    {
        CKCoreManager manager;
        TestGroup from, to;
        CKBundle fromBundle, toBundle;
        fromBundle.SetOwner(&from);
        toBundle.SetOwner(&to);
        TestObject object, other;
        manager.AddToGroup(&object, &from);
        manager.AddToGroup(&other, &from);
        from.m_ui32Flags = rCase.m_ui32OldFlags;
        to.m_ui32Flags = rCase.m_ui32NewFlags;

        EXPECT_EQ(manager.MoveToGroup(&object, &to, &from), rCase.m_bMoves);
        EXPECT_EQ(to.m_i32MemberCount, rCase.m_bMoves);
        EXPECT_EQ(from.m_i32MemberCount, 2 - rCase.m_bMoves);
        EXPECT_EQ(to.m_pFirstMember, rCase.m_bMoves ? &object : nullptr);
        EXPECT_EQ(toBundle.m_pActiveHead, to.m_pFirstMember);
    }
}
} // namespace
