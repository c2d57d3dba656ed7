#include "authoring/Curves.h"
#include "core/CKClass.h"
#include "events/CKComparedData.h"
#include "events/CKSrvTrigger.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "render/CKSpline4.h"
#include "render/CKSpline4L.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

namespace
{
// A third of a point's coordinates from the next: the parameter runs evenly.
constexpr CKVector3 k_avCorner[] = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0},  // along x
                                    {3, 0, 0}, {3, 0, 2}, {3, 0, 4}, {3, 0, 6}}; // then twice as far along z
// Nearly a quarter of a circle of radius 10, then the next one.
constexpr CKVector3 k_avBend[] = {{10, 0, 0}, {10, 0, 5.5228f},  {5.5228f, 0, 10},  {0, 0, 10},
                                  {0, 0, 10}, {-5.5228f, 0, 10}, {-10, 0, 5.5228f}, {-10, 0, 0}};

void ExpectNear(const CKVector3& a_vActual, const CKVector3& a_vExpected, f32 a_fDistance, f32 a_fTolerance = 1e-3f)
{
    EXPECT_LT(DistanceVector3(a_vActual, a_vExpected), a_fTolerance)
        << "at " << a_fDistance << ": " << a_vActual.x << " " << a_vActual.y << " " << a_vActual.z;
}
} // namespace

TEST(Curves, PlacesByDistance)
{
    CKSpline4 curve;
    CKSpline4L chain;
    CKLine line;
    MakeCurve(curve, k_avCorner, 20); // the corner lies between two samples
    MakeChain(chain, curve, 10);
    line.SetPoints({{0, 0, 0}, {3, 0, 0}, {3, 0, 6}});
    ObjectFile file({&curve, &chain, &line});
    ASSERT_TRUE(file.Read());

    struct Case
    {
        f32 m_fDistance;
        CKVector3 m_vPoint;
        CKVector3 m_vTangent;
    };
    const Case aCases[] = {
        {0, {0, 0, 0}, {1, 0, 0}},       {1.5f, {1.5f, 0, 0}, {1, 0, 0}}, {2.9f, {2.9f, 0, 0}, {1, 0, 0}},
        {3.1f, {3, 0, 0.1f}, {0, 0, 1}}, {8, {3, 0, 5}, {0, 0, 1}},       {9, {3, 0, 6}, {0, 0, 1}},
        {12, {3, 0, 6}, {0, 0, 1}},
    };
    for (const CKSplineBase* pCurve :
         std::initializer_list<const CKSplineBase*>{&file.GetCopy(curve), &file.GetCopy(chain), &file.GetCopy(line)})
    {
        EXPECT_NEAR(pCurve->GetLength(), 9.0f, 1e-4f);
        for (const Case& rCase : aCases)
        {
            CKVector3 vTangent;
            ExpectNear(pCurve->GetPointAt(rCase.m_fDistance, &vTangent), rCase.m_vPoint, rCase.m_fDistance);
            ExpectNear(vTangent, rCase.m_vTangent, rCase.m_fDistance);
        }
    }
    ExpectNear(curve.GetPointAt(-1), {0, 0, 0}, -1);
    ExpectNear(chain.GetPointAt(-1), {0, 0, 0}, -1);
    ExpectNear(line.GetPointAt(-1), {-1, 0, 0}, -1);
}

TEST(Curves, BendsAreFollowedAtAnEvenPace)
{
    CKSpline4 curve;
    MakeCurve(curve, k_avBend);
    EXPECT_NEAR(curve.GetLength(), 10 * k_fPi, 0.02f);
    for (f32 distance = 0; distance <= curve.GetLength(); distance += 0.7f)
    {
        const f32 angle = distance / 10;
        CKVector3 vTangent;
        ExpectNear(curve.GetPointAt(distance, &vTangent), {10 * std::cos(angle), 0, 10 * std::sin(angle)}, distance,
                   0.02f);
        ExpectNear(vTangent, {-std::sin(angle), 0, std::cos(angle)}, distance, 0.02f);
    }
}

TEST(Curves, DistanceNearestToAPoint)
{
    CKSpline4L chain; // a step of 1
    chain.SetPoints({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {3, 0, 1}, {3, 0, 2}}, 5);
    CKSpline4L closed;
    closed.SetPoints({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}, {0, 0, 0}}, 4);
    struct Case
    {
        const CKSpline4L& m_rChain;
        CKVector3 m_vPoint;
        f32 m_fDistance;
    };
    const Case aCases[] = {
        {chain, {1.25f, 1, 0}, 1.25f},   {chain, {1.75f, 1, 0}, 1.75f},   {chain, {-5, 0, 1}, 0},
        {chain, {3, 1, 9}, 5},           {chain, {3.5f, 0, -0.5f}, 3},    {chain, {4, 0, 1.8f}, 4.8f},
        {closed, {-1, 0, 0.25f}, 3.75f}, {closed, {0.25f, 0, -1}, 0.25f},
    };
    for (const Case& rCase : aCases)
        for (bool bEuclidean : {true, false})
            EXPECT_NEAR(rCase.m_rChain.GetDistanceNearestTo(rCase.m_vPoint, bEuclidean), rCase.m_fDistance, 1e-4f)
                << rCase.m_vPoint.x << " " << rCase.m_vPoint.z;
}

// Whoever asks again has not gone far, as a rule; the answer must not depend on it.
TEST(Curves, TheNearestPointIsFoundFromAnywhere)
{
    CKSpline4 curve;
    CKSpline4L chain;
    MakeCurve(curve, k_avBend);
    MakeChain(chain, curve, 200);
    const f32 step = chain.GetLength() / 199;
    std::mt19937 random(5);
    std::uniform_real_distribution<f32> range(-15.0f, 15.0f);
    for (u32 i = 0; i < 300; ++i)
    {
        const CKVector3 vPoint = {range(random), range(random), range(random)};
        auto nearer = [&](const CKVector3& a, const CKVector3& b)
        { return DistanceVector3(a, vPoint) < DistanceVector3(b, vPoint); };
        const auto itNearest = std::min_element(chain.m_Points.begin(), chain.m_Points.end(), nearer);
        EXPECT_NEAR(chain.GetDistanceNearestTo(vPoint, true), f32(itNearest - chain.m_Points.begin()) * step, step);
    }
}

TEST(Curves, DamagedOnesArePoints)
{
    CKSpline4 curve;
    CKLine line;
    MakeCurve(curve, k_avCorner);
    curve.m_SampleSegment[7] = 2; // there are two
    line.SetPoints({{1, 0, 0}, {1, 0, 0}});
    ObjectFile file({&curve, &line});
    EXPECT_FALSE(file.Read());
    EXPECT_EQ(file.GetCopy(curve).GetPointAt(5), CKVector3());
    EXPECT_EQ(file.GetCopy(line).GetPointAt(5), CKVector3());
}

namespace
{
class CKFlaggedPathTest : public testing::Test
{
protected:
    CKFlaggedPathTest()
    {
        m_Line.SetPoints({{0, 0, 0}, {20, 0, 0}});
        m_Path.m_pCurve = &m_Line;
        m_Path.m_aFlagDistances = {2, 5, 10};
        m_Path.m_aFlagEvents.resize(3);
        for (u32 i = 0; i < 3; ++i)
        {
            m_aEvents[i].m_bStaysFired = true;
            m_Path.m_aFlagEvents[i].m_apEvents.push_back(&m_aEvents[i]);
        }
    }
    std::string MoveTo(f32 a_fDistance)
    {
        CKVector3 vPoint;
        m_Path.Evaluate(vPoint, a_fDistance);
        EXPECT_EQ(vPoint, CKVector3(a_fDistance, 0, 0));
        std::string sFired;
        for (u32 i = 0; i < 3; ++i)
            if (std::exchange(m_aEvents[i].m_bFired, false))
                sFired += char('a' + i);
        return sFired;
    }

    CKLine m_Line;
    CKComparedData m_aEvents[3];
    CKFlaggedPath m_Path;
};
} // namespace

TEST_F(CKFlaggedPathTest, FiresTheFlagsThatArePassed)
{
    const std::pair<f32, const char*> aMoves[] = {{10, "ab"}, {10.5f, "c"}, {10, "c"}, {9, ""}, {9, ""}, {0, "ab"}};
    for (const auto& [distance, szFired] : aMoves)
        EXPECT_EQ(MoveTo(distance), szFired) << distance;
    CKVector3 vPoint;
    m_Path.EvaluateQuiet(vPoint, 15);
    EXPECT_EQ(MoveTo(16), "");
}

TEST_F(CKFlaggedPathTest, Banks)
{
    m_Path.m_RollKeys = {{1, 90}, {2, 30}};
    ObjectFile file({&m_Line, &m_Path});
    ASSERT_TRUE(file.Read());
    CKFlaggedPath& rPath = file.GetCopy(m_Path);
    struct Case
    {
        f32 m_fDistance;
        f32 m_fRoll;
        f32 m_fStep;
    };
    const Case aCases[] = {{0, 0, 0}, {2.5f, 45, 0}, {5, 90, 0}, {7.5f, 60, 90}, {10, 30, 90}, {20, 30, 30}};
    for (const Case& rCase : aCases)
    {
        EXPECT_EQ(rPath.GetRollAt(rCase.m_fDistance), rCase.m_fRoll) << rCase.m_fDistance;
        EXPECT_EQ(rPath.GetStepValue(rCase.m_fDistance), rCase.m_fStep) << rCase.m_fDistance;
    }
    CKVector3 vPoint;
    CKVector3 vUp;
    rPath.EvaluateQuiet(vPoint, 0, nullptr, &vUp);
    ExpectNear(vUp, {0, 1, 0}, 0);
    rPath.EvaluateQuiet(vPoint, 5, nullptr, &vUp);
    ExpectNear(vUp, {0, 0, 1}, 5);
}

TEST_F(CKFlaggedPathTest, ABodyThatEndsAfterTheDistancesLeavesNoFlags)
{
    m_Path.m_aFlagEvents.assign(3, {});
    ObjectFile file({&m_Path});
    constexpr std::size_t k_AfterCount = 32; // the distance, three flags, their empty lists, no keys
    u8& rCount = *(file.m_aBytes.end() - k_AfterCount - sizeof(u32));
    ASSERT_EQ(rCount, 3);
    rCount = 7;
    EXPECT_FALSE(file.Read());
    CKVector3 vPoint;
    file.GetCopy(m_Path).Evaluate(vPoint, 20);
    EXPECT_TRUE(file.GetCopy(m_Path).m_aFlagDistances.empty());
}
