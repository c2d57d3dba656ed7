#include "render/curves/CKQuakeCpntUpdater.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CKKeyArrayTest, GoesStraightFromKeyToKey)
{
    CKKeyArray keys;
    EXPECT_EQ(0.0f, keys.Evaluate(0.5f));
    keys.m_aKeys = {{1.0f, 2.0f}, {3.0f, 6.0f}, {4.0f, 0.0f}};
    const std::pair<f32, f32> aCases[] = {{0.0f, 2.0f}, {1.0f, 2.0f}, {2.0f, 4.0f},
                                          {3.0f, 6.0f}, {3.5f, 3.0f}, {9.0f, 0.0f}};
    for (const auto& [time, value] : aCases)
        EXPECT_FLOAT_EQ(value, keys.Evaluate(time)) << time;
}

// One shake of a second that moves something up and turns it about the same axis; from a level's file.
TEST(CKQuakeCpntTest, ShakesForItsTime)
{
    CKSinCurve2DCpnt curve;
    curve.m_fDuration = 2.0f;
    curve.m_fFrequency = 1.0f;
    curve.m_fAmplitude = 0.5f;
    curve.m_FrequencyKeys.m_aKeys = curve.m_AmplitudeKeys.m_aKeys = {{0.0f, 1.0f}};
    CKQuakeCpnt quake;
    quake.m_fDuration = 1.0f;
    quake.m_aEntries = {{&curve, 1 << 1 | 1 << 4, {2.0f, 30.0f, 0.0f, 0.0f}}};
    CKQuakeCpntUpdater original;
    original.m_pQuake = &quake;
    ObjectFile file({&curve, &quake, &original});
    ASSERT_TRUE(file.Read());
    CKQuakeCpntUpdater& rUpdater = file.GetCopy(original);

    CKQuakeChannels afChannels;
    rUpdater.Evaluate(afChannels, 0.25f, 1.0f);
    EXPECT_EQ(CKQuakeChannels(), afChannels);
    rUpdater.Start();
    rUpdater.Evaluate(afChannels, 0.25f, 0.1f);
    EXPECT_NEAR(0.1f, afChannels[1], 1e-5f);
    EXPECT_NEAR(1.5f, afChannels[4], 1e-4f);
    EXPECT_EQ(0.0f, afChannels[0]);
    rUpdater.Evaluate(afChannels, 0.75f, 1.0f);
    EXPECT_EQ(CKQuakeChannels(), afChannels);
    EXPECT_FALSE(rUpdater.m_bActive);
}

TEST(CKQuakeCpntTest, ChannelsFollowTheBasis)
{
    CKMatrix basis;
    SetMatrixRotation(basis, {0.0f, 1.0f, 0.0f}, 90.0f);
    CKMatrix matrix;
    CKQuakeCpntUpdater::ApplyToMatrix({}, matrix, &basis);
    EXPECT_TRUE(matrix.flags & CKMatrix::k_ui32Orthonormal);
    EXPECT_EQ(CKVector3(), matrix.position);

    CKQuakeCpntUpdater::ApplyToMatrix({0, 0, 2, 0, 90, 0, 0, -1, 0}, matrix, &basis);
    EXPECT_NEAR(0.0f, DistanceVector3(basis.at * 2.0f, matrix.position), 1e-5f);
    EXPECT_NEAR(0.0f, DistanceVector3({0.0f, 0.0f, -1.0f}, matrix.right), 1e-5f);
    EXPECT_NEAR(0.01f, matrix.up.y, 1e-5f); // never flat
}
