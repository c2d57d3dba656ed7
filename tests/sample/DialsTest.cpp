// Whoever lets go on the green has chosen the best angle.

#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "tests/sample/PageRoad.h"

namespace
{
class Dials : public PageRoad, public testing::WithParamInterface<u32>
{
protected:
    Dials() : PageRoad({GetParam(), 1, 3, 0}) {}

    static const CKContestDial* FindDial()
    {
        for (const auto* pContest : Game().m_Contests.m_apEvents) // the level has one
        {
            if (const auto* pHammer = CastTo<CKHkVarnithGameHammer>(pContest))
                return &pHammer->m_Dial;
            if (const auto* pJavelin = CastTo<CKHkVarnithGameJavelin>(pContest))
                return &pJavelin->m_Dial;
            if (const auto* pJump = CastTo<CKHkVarnithGameJump>(pContest))
                return &pJump->m_Dial;
        }
        return nullptr;
    }
    static f32 GetDegrees(CNode& a_rNode) // above the ground ahead
    {
        a_rNode.UpdateWorldMatrix();
        const CKVector3 vMiddle = a_rNode.m_pFirstGeometry->GetWorldBoundingSphere().centre;
        return std::atan2(vMiddle.y, -vMiddle.x) / k_fDegreesToRadians;
    }
};
} // namespace

TEST_P(Dials, HaveTheNeedleOnGreenAtTheBestAngle)
{
    m_Engine->StepFrame(0.1);
    const CKContestDial* pDial = FindDial();
    ASSERT_TRUE(pDial);
    pDial->Show({}, {-1, 0, 0}, {0, 0, -1}, 0.5f);
    EXPECT_NEAR(GetDegrees(*pDial->m_pNeedle), GetDegrees(*pDial->m_pRing), 1.0f);
}

INSTANTIATE_TEST_SUITE_P(Sample, Dials, testing::Values(2u, 8u, 9u));
