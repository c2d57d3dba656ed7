#include "core/CKAngles.h"

#include <gtest/gtest.h>

TEST(CKAnglesTest, WrapsAngles)
{
    struct Case
    {
        f32 m_fAngle;
        f32 m_fPositive;
        f32 m_fSigned;
    };
    for (const Case& rCase :
         {Case{0.0f, 0.0f, 0.0f}, Case{k_fPi, k_fPi, -k_fPi}, Case{-k_fPi, k_fPi, -k_fPi}, Case{k_fTwoPi, 0.0f, 0.0f},
          Case{-0.5f, k_fTwoPi - 0.5f, -0.5f}, Case{3.0f * k_fTwoPi + 4.0f, 4.0f, 4.0f - k_fTwoPi}})
    {
        EXPECT_NEAR(rCase.m_fPositive, WrapAnglePositive(rCase.m_fAngle), 1e-5f) << rCase.m_fAngle;
        EXPECT_NEAR(rCase.m_fSigned, WrapAngleSigned(rCase.m_fAngle), 1e-5f) << rCase.m_fAngle;
    }
    EXPECT_EQ(0.0f, WrapAnglePositive(-1e-9f)); // and not two pi
}

TEST(CKAnglesTest, TurnsOnTheGround)
{
    CKVector3 v = {2, 5, 0};
    RotateAboutY(v, k_fPi / 2.0f);
    EXPECT_NEAR(0.0f, DistanceVector3({0, 0, 1}, v), 1e-6f);
    EXPECT_NEAR(k_fPi / 2.0f, GetHeadingDelta({1, 0, 0}, v), 1e-6f);
    EXPECT_NEAR(k_fPi * 1.5f, GetHeadingDelta(v, {1, 0, 0}), 1e-6f);
    v = {0, 1, 0};
    RotateAboutY(v, 1.0f);
    EXPECT_EQ(CKVector3(), v);

    std::array<CKVector3, 3> avPoints;
    const CKVector3 vLast = MakePointFan({10, 1, 0}, {1, 0, 0}, k_fPi / 2.0f, 2.0f, avPoints);
    EXPECT_NEAR(0.0f, DistanceVector3({10, 1, 2}, avPoints[0]), 1e-5f);
    EXPECT_NEAR(0.0f, DistanceVector3({8, 1, 0}, avPoints[1]), 1e-5f);
    EXPECT_NEAR(0.0f, DistanceVector3({0, 0, -1}, vLast), 1e-5f);
}
