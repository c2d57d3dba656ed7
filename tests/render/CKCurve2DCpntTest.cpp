#include "render/curves/CKCurve2DCpnt.h"

#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CKCurve2DCpntTest, FollowsItsKeys)
{
    const std::vector<CKKeyArray::Key> aThree = {{0.0f, 0.0f}, {1.0f, 4.0f}, {2.0f, 4.0f}};
    const std::vector<CKKeyArray::Key> aTwo = {{1.0f, 1.0f}, {2.0f, 3.0f}};
    const std::vector<CKKeyArray::Key> aJump = {{0.0f, 0.0f}, {1.0f, 1.0f}, {1.0f, 5.0f}, {2.0f, 5.0f}};
    const struct
    {
        u32 m_ui32Mode;
        std::vector<CKKeyArray::Key> m_aKeys;
        f32 m_fTime;
        f32 m_fWant;
    } aCases[] = {
        {CKCurve2DCpnt::k_Linear, {}, 1.0f, 0.0f},
        {CKCurve2DCpnt::k_Linear, {{1.0f, 7.0f}}, 0.0f, 7.0f},
        {CKCurve2DCpnt::k_Linear, aThree, -1.0f, -4.0f},
        {CKCurve2DCpnt::k_Linear, aThree, 0.25f, 1.0f},
        {CKCurve2DCpnt::k_Linear, aThree, 9.0f, 4.0f},
        {CKCurve2DCpnt::k_Linear, aJump, 1.5f, 5.0f},
        {CKCurve2DCpnt::k_Smooth, {}, 1.0f, 0.0f},
        {CKCurve2DCpnt::k_Smooth, {{1.0f, 7.0f}}, 0.0f, 7.0f},
        {CKCurve2DCpnt::k_Smooth, aTwo, 0.0f, -1.0f},
        {CKCurve2DCpnt::k_Smooth, aThree, 1.0f, 4.0f},
        {CKCurve2DCpnt::k_Smooth, aThree, 0.5f, 2.25f}, // the first segment looks back at a mirrored key,
        {CKCurve2DCpnt::k_Smooth, aThree, 1.5f, 4.25f}, // the last one ahead
        {CKCurve2DCpnt::k_Smooth, aThree, 2.1f, 0.0f},
        {CKCurve2DCpnt::k_Smooth, aJump, 1.0f, 1.0f},
        {1, aThree, 1.0f, 0.0f},
    };
    for (const auto& rCase : aCases)
    {
        CKCurve2DCpnt original;
        original.m_ui32Mode = rCase.m_ui32Mode;
        original.m_aKeys = rCase.m_aKeys;
        ObjectFile file({&original});
        ASSERT_TRUE(file.Read());
        EXPECT_NEAR(rCase.m_fWant, file.GetCopy(original).Evaluate(rCase.m_fTime), 1e-5f)
            << rCase.m_ui32Mode << " with " << rCase.m_aKeys.size() << " keys at " << rCase.m_fTime;
    }
}
