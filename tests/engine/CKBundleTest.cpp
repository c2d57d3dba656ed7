#include "engine/CKBundle.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGroupRoot.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKServiceLife.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{
std::string s_sHeard; // what the objects below were told since the last Take

std::string Take()
{
    return std::exchange(s_sHeard, "");
}

// Says its name and what happens to it, and does what the test asks while it is updated.
class HeardObject : public CKClass<HeardObject, CKHkBase, 2, 1001>
{
public:
    void Hear(const char* a_szWhat) { s_sHeard += a_szWhat + m_sName + " "; }

    void OnLevelStart() override { Hear("start-"), Act(); }
    void OnBirth() override { Hear("birth-"); }
    void OnDeath() override { Hear("death-"); }
    void Activate() override { Hear("on-"); }
    void Deactivate() override { Hear("off-"); }
    void Update(const CKTimer&) override { Hear(""), Act(); }
    void Act()
    {
        if (m_Act)
            m_Act();
    }

    std::string m_sName;
    std::function<void()> m_Act;
};
static const CKClassDescriptor<HeardObject> s_Descriptor;

class CKBundleTest : public testing::Test
{
protected:
    CKBundleTest()
    {
        m_Bundle.SetOwner(&m_Group);
        m_Life.AddBundle(&m_Bundle);
        m_Life.Init();
        m_Timer.m_i32Mode = CKTimer::k_Running;
        for (HeardObject* pObject : {&a, &b, &c})
            pObject->m_sName = std::string(1, static_cast<char>('a' + (pObject == &b) + 2 * (pObject == &c)));
        for (HeardObject* pObject : {&c, &b, &a}) // the newest comes first
            m_Group.AddMember(pObject);
        Take();
    }

    std::string Update()
    {
        m_Life.Update(m_Timer);
        return Take();
    }
    void Switch(HeardObject& a_rObject, bool a_bOn) { m_Life.SetObjectActive(&a_rObject, a_bOn, &m_Bundle); }

    CKServiceLife m_Life;
    CKGrpStorage m_Group;
    CKBundle m_Bundle;
    CKTimer m_Timer;
    HeardObject a, b, c;
};

TEST_F(CKBundleTest, UpdatesByPriorityThenNewestFirst)
{
    EXPECT_EQ(Update(), "a b c ");
    for (auto [pObject, ui32Priority] : {std::pair(&c, 0xFFFFFFFF), {&a, 0u}})
    {
        m_Group.RemoveMember(pObject);
        pObject->m_ui32Priority = ui32Priority;
        m_Group.AddMember(pObject);
    }
    EXPECT_EQ(Update(), "c b a ");

    CKCoreManager core;
    core.SetObjectHeld(a, &b, true);
    EXPECT_EQ(Update(), "c a ");
    core.SetObjectHeld(a, &b, false);
    EXPECT_EQ(Update(), "c b a ");
    m_Timer.m_i32Mode = CKTimer::k_Frozen;
    EXPECT_EQ(Update(), "");
}

TEST_F(CKBundleTest, BirthAndDeathHappenOnlyWhileTheLevelRuns)
{
    Switch(b, false);
    EXPECT_EQ(Take(), "");
    m_Life.OnLevelStart();
    EXPECT_EQ(Take(), "start-a start-c start-b birth-a birth-c ");
    Switch(b, true);
    Switch(c, false);
    EXPECT_EQ(Take(), "birth-b death-c ");
    EXPECT_EQ(Update(), "b a ");

    m_Life.Freeze();
    Switch(a, false);
    Switch(c, true);
    EXPECT_EQ(Take(), "");
    m_Life.Unfreeze();
    EXPECT_EQ(Update(), "c b ");
    m_Life.OnLevelStop();
    EXPECT_EQ(Take(), "death-c death-b ");
}

// Whatever a member does to the bundle, the others get their turn, and nobody gets two.
TEST_F(CKBundleTest, MembersMayChangeTheBundleWhileItIsWalked)
{
    m_Life.OnLevelStart();
    Take();
    struct Case
    {
        std::function<void()> m_Act;
        const char* m_szUpdated;
        const char* m_szStarted;
    };
    HeardObject guest;
    guest.m_sName = "g";
    const Case k_aCases[] = {
        {[&] { Switch(a, false); }, "a b c ", "start-a start-b start-c "},
        {[&] { Switch(a, false), Switch(a, true); }, "a b c ", "start-a start-b start-c "},
        {[&] { Switch(b, false); }, "a c ", "start-a start-b start-c "},
        {[&] { m_Group.RemoveMember(&a); }, "a b c ", "start-a start-b start-c "},
        {[&] { m_Group.RemoveMember(&b); }, "a c ", "start-a start-c "},
        {[&] { m_Group.RemoveMember(&a), m_Group.AddMember(&a); }, "a b c ", "start-a start-b start-c "},
        {[&] { m_Group.RemoveMember(&b), m_Group.RemoveMember(&c); }, "a ", "start-a "},
        {[&] { m_Group.AddMember(&guest); }, "a b c ", "start-a start-b start-c start-g "},
        {[&] { a.m_Act = nullptr, m_Bundle.Update(m_Timer); }, "a a b c b c ", nullptr},
        {[&] { a.m_Act = nullptr, m_Bundle.OnLevelStart(); }, nullptr,
         "start-a start-a start-b start-c start-b start-c "},
    };
    for (const Case& rCase : k_aCases)
        for (bool bStart : {false, true})
        {
            const char* szExpected = bStart ? rCase.m_szStarted : rCase.m_szUpdated;
            if (!szExpected)
                continue;
            for (HeardObject* pObject : {&guest, &c, &b, &a})
            {
                m_Group.RemoveMember(pObject);
                pObject->m_ui32Flags = 0;
                if (pObject != &guest)
                    m_Group.AddMember(pObject);
            }
            Take();
            a.m_Act = rCase.m_Act;
            if (bStart)
                m_Bundle.OnLevelStart();
            else
                m_Bundle.Update(m_Timer);
            std::string sHeard = Take();
            for (const char* szOther : {"death-a ", "birth-a ", "death-b "})
                if (std::size_t position = sHeard.find(szOther); position != std::string::npos)
                    sHeard.erase(position, 8);
            EXPECT_EQ(sHeard, szExpected) << "case " << &rCase - k_aCases;
        }
}

TEST_F(CKBundleTest, SectorsWakeTheirObjects)
{
    a.m_ui32Sector = 3;
    for (CKSectorObjectBase* pObject : std::initializer_list<CKSectorObjectBase*>{&a, &b, &c, &m_Group})
        pObject->AfterLoad(CKLoadContext::Level);
    EXPECT_EQ(Update(), "");
    m_Life.OnSectorLoaded(0);
    EXPECT_EQ(Take(), "on-b on-c ");
    EXPECT_EQ(Update(), "b c ");
    m_Life.OnSectorLoaded(3);
    EXPECT_EQ(Update(), "on-a a b c ");
    m_Life.OnSectorUnloaded(3);
    EXPECT_EQ(Update(), "off-a b c ");
}

TEST_F(CKBundleTest, ComesBackFromAFile)
{
    CKGroupRoot root;
    root.AddChildGroup(&m_Group);
    CKBundle rootBundle;
    rootBundle.SetOwner(&root);
    m_Life.AddBundle(&rootBundle);
    Switch(b, false);
    a.m_ui32Sector = 2;

    CKServiceLife* pLife = Pages().m_pServiceLife;
    ObjectFile file({&m_Life, &a, &b, &c, &m_Group, &root, &m_Bundle, &rootBundle});
    file.GetCopy(c).m_ui32Priority = 0x80000000; // files need not be sorted
    ASSERT_TRUE(file.Read());
    CKServiceLife& rLife = file.GetCopy(m_Life);
    CKGrpStorage& rGroup = file.GetCopy(m_Group);
    EXPECT_EQ(rLife.m_pFirstBundle->m_pNextUpdate, &file.GetCopy(rootBundle));
    EXPECT_EQ(rGroup.m_pBundle, rLife.m_pFirstBundle);
    EXPECT_EQ(rGroup.m_pParentGroup, &file.GetCopy(root));
    EXPECT_EQ(rGroup.m_pParentGroup->m_pFirstChildGroup, &rGroup);
    EXPECT_EQ(file.GetCopy(a).m_ui32Sector, 2u);
    EXPECT_TRUE(rGroup.IsDormant());

    std::string sMembers;
    for (CKHkBase* pMember : rGroup.GetMemberList())
    {
        pMember->m_ui32Flags &= ~CKSectorObjectBase::k_Dormant;
        sMembers += pMember == &file.GetCopy(a) ? 'a' : pMember == &file.GetCopy(b) ? 'b' : 'c';
    }
    EXPECT_EQ(sMembers, "abc");
    file.GetCopy(a).m_sName = "a";
    file.GetCopy(c).m_sName = "c";
    rLife.Update(m_Timer);
    EXPECT_EQ(Take(), "c a ");
    Pages().m_pServiceLife = pLife;
}

// Links that run into themselves must not hang the program.
TEST_F(CKBundleTest, SurvivesListsThatAreRings)
{
    c.m_pNextUpdate = &b;
    c.m_pNextSibling = &a;
    m_Bundle.m_pNextUpdate = &m_Bundle;
    CKServiceLife* pLife = Pages().m_pServiceLife;
    {
        ObjectFile file({&a, &b, &c, &m_Life, &m_Group});
        c.m_pNextUpdate = c.m_pNextSibling = nullptr;
        m_Bundle.m_pNextUpdate = nullptr;
        file.Read();
        std::size_t count = 0;
        for (CKHkBase* pMember : file.GetCopy(m_Group).GetMemberList())
            count += pMember != nullptr;
        EXPECT_EQ(count, 3u);
    }
    Pages().m_pServiceLife = pLife;
}
} // namespace
