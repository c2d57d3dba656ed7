#include "core/CKQuaternion.h"

#include <gtest/gtest.h>

static void ExpectNear(const CKVector3& a_vActual, const CKVector3& a_vExpected, f32 a_fTolerance = 1e-5f)
{
    EXPECT_LE(DistanceVector3(a_vActual, a_vExpected), a_fTolerance)
        << a_vActual.x << " " << a_vActual.y << " " << a_vActual.z;
}

static CKVector3 Rotate(const CKQuaternion& a_rQuat, const CKVector3& a_v)
{
    CKMatrix matrix;
    QuatToMatrix(a_rQuat, matrix);
    return TransformVector(matrix, a_v);
}

TEST(CKQuaternion, ShortOnesBecomeTheIdentity)
{
    CKQuaternion quat = {0.0f, 0.0f, 0.0f, -0.01f};
    NormalizeQuat(quat);
    EXPECT_EQ(quat, CKQuaternion());
    quat = {0.0f, 0.0f, -2.0f, 0.0f};
    NormalizeQuat(quat);
    EXPECT_EQ(quat, (CKQuaternion{0.0f, 0.0f, -1.0f, 0.0f}));
    EXPECT_EQ(Rotate({0.0f, 0.0f, 0.0f, 0.0f}, {1.0f, 2.0f, 3.0f}), (CKVector3{1.0f, 2.0f, 3.0f}));
}

TEST(CKQuaternion, EulerAnglesThereAndBack)
{
    struct
    {
        CKVector3 degrees, back;
    } cases[] = {
        {{10.0f, 20.0f, 30.0f}, {10.0f, 20.0f, 30.0f}},   {{-170.0f, -80.0f, 100.0f}, {-170.0f, -80.0f, 100.0f}},
        {{0.0f, 90.0f, 0.0f}, {0.0f, 90.0f, 0.0f}},       {{0.0f, -90.0f, 0.0f}, {0.0f, -90.0f, 0.0f}},
        {{50.0f, 90.0f, 20.0f}, {30.0f, 90.0f, 0.0f}},    {{50.0f, -90.0f, 20.0f}, {70.0f, -90.0f, 0.0f}},
        {{10.0f, 100.0f, 0.0f}, {-170.0f, 80.0f, 180.0f}}};
    for (const auto& [degrees, back] : cases)
    {
        CKQuaternion quat;
        CKVector3 angles;
        QuatFromEulerDegrees(quat, degrees);
        QuatToEulerDegrees(quat, angles);
        ExpectNear(angles, back, 0.01f);

        CKMatrix steps; // x first, then y, then z
        RotateMatrixInPlace(steps, {1.0f, 0.0f, 0.0f}, degrees.x);
        RotateMatrixInPlace(steps, {0.0f, 1.0f, 0.0f}, degrees.y);
        RotateMatrixInPlace(steps, {0.0f, 0.0f, 1.0f}, degrees.z);
        ExpectNear(Rotate(quat, {1.0f, 2.0f, 3.0f}), TransformVector(steps, {1.0f, 2.0f, 3.0f}));
    }
}

TEST(CKQuaternion, ProductsTurnTheRightOneFirst)
{
    const CKVector3 v = {1.0f, 2.0f, 3.0f};
    CKQuaternion a;
    CKQuaternion b;
    QuatFromEulerDegrees(a, {10.0f, 50.0f, -30.0f});
    QuatFromEulerDegrees(b, {0.0f, 0.0f, 90.0f});
    CKQuaternion product;
    MultiplyQuat(product, a, b);
    ExpectNear(Rotate(product, v), Rotate(a, Rotate(b, v)));
    RotateQuat(a, {0.0f, 0.0f, 5.0f}, 90.0f);
    ExpectNear(Rotate(a, v), Rotate(product, v));
    RotateQuat(a, CKVector3(), 90.0f);
    ExpectNear(Rotate(a, v), Rotate(product, v));
}

TEST(CKQuaternion, MatricesAndAxes)
{
    // Each case has another largest component.
    for (const CKQuaternion& quat : {CKQuaternion{0.1f, 0.2f, 0.3f, 0.9f}, CKQuaternion{0.9f, 0.2f, 0.3f, 0.1f},
                                     CKQuaternion{0.1f, 0.9f, -0.3f, 0.2f}, CKQuaternion{0.1f, -0.2f, 0.9f, 0.0f}})
    {
        CKMatrix matrix;
        matrix.position = {1.0f, 1.0f, 1.0f};
        QuatToMatrix(quat, matrix);
        EXPECT_EQ(matrix.position, CKVector3());
        EXPECT_EQ(matrix.flags, 3u);
        CKQuaternion unit = quat;
        NormalizeQuat(unit);
        CKQuaternion back;
        QuatFromMatrix(back, matrix);
        ExpectNear({back.x, back.y, back.z}, {unit.x, unit.y, unit.z});
        EXPECT_NEAR(back.w, unit.w, 1e-5f);

        CKVector3 axis;
        f32 degrees = 0.0f;
        QuatToAxisAngle(unit, axis, degrees);
        CKMatrix turned;
        SetMatrixRotation(turned, axis, degrees);
        ExpectNear(turned.right, matrix.right);
        ExpectNear(turned.up, matrix.up);
    }
}

TEST(CKQuaternion, SlerpGoesTheShorterWay)
{
    CKQuaternion a;
    CKQuaternion b;
    QuatFromEulerDegrees(a, {0.0f, 10.0f, 0.0f});
    QuatFromEulerDegrees(b, {0.0f, 80.0f, 0.0f});
    const CKQuaternion opposite = {-b.x, -b.y, -b.z, -b.w};
    for (const CKQuaternion& end : {b, opposite})
    {
        CKQuaternion out;
        CKVector3 angles;
        SlerpQuat(out, a, end, 0.25f);
        QuatToEulerDegrees(out, angles);
        ExpectNear(angles, {0.0f, 27.5f, 0.0f}, 0.001f);
        SlerpQuat(out, a, end, 0.0f);
        EXPECT_EQ(out, a);
    }
    SlerpQuat(b, a, {-a.x, -a.y, -a.z, -a.w}, 0.7f);
    EXPECT_NEAR(b.y, a.y, 1e-6f);
    EXPECT_NEAR(b.w, a.w, 1e-6f);
}
