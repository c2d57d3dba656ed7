#include "mechanisms/CKHkMecaBase.h"

#include "core/CKClass.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "events/CKDetectorBase.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkZoneBase.h"
#include "mechanisms/CKMecaCpntBase.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

namespace
{
class TestZone : public CKClass<TestZone, CKHkZoneBase, 2, 1001>
{
public:
    void SetEnabled(bool a_bEnabled) override { m_i32Enabled = a_bEnabled; }
    i32 m_i32Enabled = -1;
};

class HeardCpnt : public CKClass<HeardCpnt, CKMecaCpntBase, 6, 1001>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override { a_rIo.Fields(m_cName); }
    void Init() override { Hear('I'); }
    void OnLevelStart() override { Hear('S'); }
    void Update(const CKTimer&) override { Hear('U'); }
    void OnLevelStop() override { Hear('E'); }
    void Hear(char a_cWhat) { (s_sHeard += a_cWhat) += m_cName; }

    char m_cName = '?';
    static inline std::string s_sHeard;
};
static const CKClassDescriptor<HeardCpnt> s_Descriptor;

class CKHkMecaBaseTest : public testing::Test
{
protected:
    CKHkMecaBaseTest()
    {
        m_Game.m_pMecaGroup = &m_Group;
        Pages().m_pGameManager = &m_Game;
    }
    ~CKHkMecaBaseTest() override { Pages().m_pGameManager = nullptr; }

    EmptyGame m_Game;
    CKGrpQ4Meca m_Group;
    TestZone a, b, c;
};

TEST_F(CKHkMecaBaseTest, IsListedWhileItsSectorIsLoaded)
{
    for (TestZone* pMeca : {&a, &b, &c, &b})
        pMeca->OnSectorLoaded(0);
    EXPECT_EQ(m_Group.m_apActiveMecas, (std::vector<CKHkMecaBase*>{&a, &b, &c}));
    b.OnSectorUnloaded(0);
    b.OnSectorUnloaded(0);
    EXPECT_EQ(m_Group.m_apActiveMecas, (std::vector<CKHkMecaBase*>{&a, &c}));
}

TEST_F(CKHkMecaBaseTest, SavedStateOneSwitches)
{
    struct Case
    {
        u32 m_ui32Kind, m_ui32Value;
        i32 m_i32Answer, m_i32Enabled;
    };
    for (const Case& rCase : {Case{2, 1, 0, -1}, {1, 1, 1, 1}, {1, 2, 1, 0}})
    {
        EXPECT_EQ(a.ApplyState({rCase.m_ui32Kind, rCase.m_ui32Value}), rCase.m_i32Answer);
        EXPECT_EQ(a.m_i32Enabled, rCase.m_i32Enabled);
    }
}

TEST_F(CKHkMecaBaseTest, HighlightsAWholeTree)
{
    CGeometry first, second;
    CNode top, grandchild;
    CSGBranch child;
    top.AddChild(child);
    child.AddChild(grandchild);
    grandchild.m_pFirstGeometry = &first;
    first.m_pNextGeometry = &second;
    second.SetAlpha(100);

    a.HighlightNode(&top, -0.5f);
    EXPECT_EQ(second.m_Color, (CKColour{255, 0, 0, 255}));
    EXPECT_FALSE(second.m_ui32RenderFlags & CGeometry::k_Transparent);
    a.HighlightNode(&top, 0.0f);
    a.HighlightNode(nullptr, 1.0f);
    EXPECT_EQ(first.m_Color, CKColour());
}

TEST_F(CKHkMecaBaseTest, ZonesForgetWhatTheirDetectorSaw)
{
    CKDetectorBase detector;
    a.m_pDetector = &detector;
    detector.m_ui32Flags = 0xFFFF;
    a.m_ui32Flags = CKSectorObjectBase::k_Dormant;
    a.OnLevelRestart();
    EXPECT_EQ(detector.m_ui32Flags, 0xFFFFu);
    a.OnSectorLoaded(0);
    EXPECT_EQ(detector.m_ui32Flags, 0xFFF1u);
}

TEST_F(CKHkMecaBaseTest, TheGroupDrivesItsComponentsInFileOrder)
{
    HeardCpnt x, y;
    x.m_cName = 'x';
    y.m_cName = 'y';
    m_Group.m_apCpnts = {&y, &x};
    ObjectFile file({&m_Group, &x, &y});
    ASSERT_TRUE(file.Read());
    CKGrpQ4Meca& rGroup = file.GetCopy(m_Group);
    rGroup.OnLevelStart();
    rGroup.Update(CKTimer());
    rGroup.OnLevelStop();
    EXPECT_EQ(HeardCpnt::s_sHeard, "IxIySySxUyUxEyEx");
}
} // namespace
