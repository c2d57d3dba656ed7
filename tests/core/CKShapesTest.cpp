#include "core/CKShapes.h"

#include <gtest/gtest.h>

static const CKBox k_UnitBox = {{1.0f, 1.0f, 1.0f}, {-1.0f, -1.0f, -1.0f}};

TEST(CKGeometry, SegmentsAndBoxes)
{
    struct
    {
        const char* name;
        CKVector3 start, end;
        bool meets;
    } cases[] = {
        {"in a face", {1.0f, -0.5f, 0.0f}, {1.0f, 0.5f, 0.0f}, true},
        {"ends on the minimum", {-3.0f, 0.0f, 0.0f}, {-1.0f, 0.0f, 0.0f}, true},
        {"ends before it", {-3.0f, 0.0f, 0.0f}, {-1.01f, 0.0f, 0.0f}, false},
        {"wholly inside", {0.1f, 0.1f, 0.1f}, {0.2f, 0.0f, 0.1f}, true},
        {"a point", {0.1f, 0.1f, 0.1f}, {0.1f, 0.1f, 0.1f}, true},
        {"through an edge", {2.0f, 0.0f, 0.0f}, {0.0f, 2.0f, 0.0f}, true},
        {"past an edge along z", {2.1f, 0.0f, 0.0f}, {0.0f, 2.1f, 0.0f}, false},
        {"past an edge along x", {0.0f, 2.1f, 0.0f}, {0.0f, 0.0f, 2.1f}, false},
        {"past an edge along y", {0.0f, 0.0f, 2.1f}, {2.1f, 0.0f, 0.0f}, false},
    };
    for (const auto& [name, start, end, meets] : cases)
    {
        EXPECT_EQ(SegmentIntersectsBox(k_UnitBox, {start, end - start}), meets) << name;
        EXPECT_EQ(SegmentIntersectsBox(k_UnitBox, {end, start - end}), meets) << name << ", backwards";
    }
    EXPECT_FALSE(SegmentIntersectsBox(CKBox(), {CKVector3(), CKVector3()}));
}

TEST(CKGeometry, Boxes)
{
    CKBox box;
    SetBoxFromCentre(box, CKVector3(), {1.0f, -2.0f, 3.0f});
    EXPECT_EQ(box.maximum, (CKVector3{1.0f, 2.0f, 3.0f}));
    EXPECT_EQ(box.minimum, (CKVector3{-1.0f, -2.0f, -3.0f}));
    EXPECT_TRUE(BoxInsideBox(box, box));
    EXPECT_TRUE(BoxInsideBox(k_UnitBox, box));
    EXPECT_FALSE(BoxInsideBox(box, k_UnitBox));

    CKVector3 point;
    ClampPointToBox(box, {0.5f, -7.0f, 7.0f}, point);
    EXPECT_EQ(point, (CKVector3{0.5f, -2.0f, 3.0f}));
    ClampPointToBox(CKBox(), CKVector3(), point);
    EXPECT_EQ(point, CKBox().maximum);

    // A quarter turn about z, with a mirrored axis and a way to go.
    CKMatrix matrix;
    MakeAxisRotation(matrix, k_AxisZ, k_fPi / 2.0f);
    ScaleMatrixAxesXYZ(matrix, 1.0f, 1.0f, -2.0f);
    SetMatrixPosition(matrix, {10.0f, 0.0f, 0.0f});
    box.minimum.x = 0.0f;
    TransformBox(box, box, matrix);
    EXPECT_LE(DistanceVector3(box.maximum, {12.0f, 1.0f, 6.0f}), 1e-5f);
    EXPECT_LE(DistanceVector3(box.minimum, {8.0f, 0.0f, -6.0f}), 1e-5f);
}

TEST(CKGeometry, SegmentsInAPlane)
{
    f32 t = 7.0f;
    f32 u = 7.0f;
    EXPECT_FALSE(IntersectSegments2D({{0.0f, 0.0f}, {1.0f, 2.0f}}, {{1.0f, 0.0f}, {-2.0f, -4.0f}}, t, u));
    EXPECT_EQ(t, 7.0f);
    EXPECT_EQ(u, 7.0f);
    EXPECT_TRUE(IntersectSegments2D({{0.0f, 0.0f}, {4.0f, 0.0f}}, {{1.0f, -1.0f}, {0.0f, 2.0f}}, t, u));
    EXPECT_EQ(t, 0.25f);
    EXPECT_EQ(u, 0.5f);
    // End to end.
    EXPECT_TRUE(IntersectSegments2D({{0.1f, 0.1f}, {0.7f, 0.3f}}, {{0.8f, 0.4f}, {0.3f, -0.9f}}, t, u));
    EXPECT_NEAR(t, 1.0f, 1e-5f);
    EXPECT_NEAR(u, 0.0f, 1e-5f);
    EXPECT_FALSE(IntersectSegments2D({{0.0f, 0.0f}, {4.0f, 0.0f}}, {{1.0f, 0.1f}, {0.0f, 2.0f}}, t, u));
}

TEST(CKGeometry, SegmentsAndCircles)
{
    struct
    {
        const char* name;
        CKSegment2D segment;
        u32 count;
        f32 t1, t2;
    } cases[] = {
        {"through", {{0.0f, 0.0f}, {10.0f, 0.0f}}, 2, 0.4f, 0.6f},
        {"out from within", {{5.0f, 0.0f}, {10.0f, 0.0f}}, 1, 0.1f, 0.0f},
        {"in from outside", {{0.0f, 0.0f}, {5.0f, 0.0f}}, 1, 0.8f, 0.0f},
        {"tangent", {{0.0f, 1.0f}, {10.0f, 0.0f}}, 2, 0.5f, 0.5f},
        {"past", {{0.0f, 1.1f}, {10.0f, 0.0f}}, 0, 0.0f, 0.0f},
        {"within", {{5.0f, 0.0f}, {0.5f, 0.0f}}, 0, 0.0f, 0.0f},
        {"no length", {{4.0f, 0.0f}, {0.0f, 0.0f}}, 0, 0.0f, 0.0f},
    };
    for (const auto& [name, segment, count, t1, t2] : cases)
    {
        f32 first = 0.0f;
        f32 second = 0.0f;
        ASSERT_EQ(IntersectSegmentCircle2D(segment, {5.0f, 0.0f}, 1.0f, first, second), count) << name;
        if (count > 0)
        {
            EXPECT_NEAR(first, t1, 1e-5f) << name;
        }
        if (count > 1)
        {
            EXPECT_NEAR(second, t2, 1e-5f) << name;
        }
    }
}

TEST(CKGeometry, Distances)
{
    const CKVector3 a = {1.0f, 2.0f, 3.0f};
    EXPECT_TRUE(IsWithinDistance(a, {1.0f, 4.0f, 3.0f}, 2.0f));
    EXPECT_FALSE(IsWithinDistance(a, {2.9f, 3.9f, 3.0f}, 2.0f));
    EXPECT_TRUE(IsWithinDistanceXZ(a, {1.0f, 99.0f, 5.0f}, 2.0f));
    EXPECT_FALSE(IsWithinBoxAndRadius(a, {1.0f, 4.0f, 3.0f}, 1.0f, 100.0f));
    EXPECT_FALSE(IsWithinBoxAndRadiusXZ(a, {2.0f, 99.0f, 4.0f}, 1.0f, 1.9f));
}

TEST(CKGeometry, Headings)
{
    struct
    {
        CKVector3 v;
        f32 fromX, fromZ;
    } cases[] = {
        {{0.0f, 0.0f, 0.0f}, 0.0f, 0.0f},           {{3.0f, 0.0f, 0.0f}, 0.0f, k_fPi / 2.0f},
        {{0.0f, 9.0f, 0.1f}, k_fPi / 2.0f, 0.0f},   {{-1.0f, 0.0f, 0.0f}, k_fPi, k_fPi * 1.5f},
        {{0.0f, 0.0f, -1.0f}, k_fPi * 1.5f, k_fPi}, {{0.0f, 1.0f, 0.0f}, k_fPi / 2.0f, k_fPi / 2.0f},
    };
    for (const auto& [v, fromX, fromZ] : cases)
    {
        EXPECT_NEAR(HeadingAngle(v), fromX, 1e-6f);
        EXPECT_NEAR(HeadingAngleFromZ(v), fromZ, 1e-6f);
        EXPECT_NEAR(AngleInXY({v.x, v.z, v.y}), fromX, 1e-6f);
        EXPECT_NEAR(AngleInYZ({v.y, v.x, v.z}), fromX, 1e-6f);
    }
}

TEST(CKGeometry, BezierCurves)
{
    const CKVector3 points[] = {{0.0f, 0.0f, 0.0f}, {1.0f, 4.0f, 0.0f}, {3.0f, 4.0f, 2.0f}, {4.0f, 0.0f, 1.0f}};
    CKVector3 samples[5];
    EvalBezierCurve(points, samples);
    for (u32 i = 0; i < 5; ++i)
    {
        CKVector3 expected;
        CubicBezierPoint(expected, points[0], points[1], points[2], points[3], static_cast<f32>(i) / 4.0f);
        EXPECT_LE(DistanceVector3(samples[i], expected), 1e-6f);
    }
    EXPECT_EQ(samples[4], points[3]);
    EvalBezierCurve(points, {samples, 1});
    EXPECT_EQ(samples[0], points[0]);
}
