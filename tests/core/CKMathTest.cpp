#include "core/CKMath.h"

#include <gtest/gtest.h>

#include <cstring>

static const CKVector3 k_vX = {1.0f, 0.0f, 0.0f};
static const CKVector3 k_vY = {0.0f, 1.0f, 0.0f};
static const CKVector3 k_vZ = {0.0f, 0.0f, 1.0f};

static void ExpectNear(const CKVector3& a_vActual, const CKVector3& a_vExpected, f32 a_fTolerance = 1e-5f)
{
    EXPECT_LE(DistanceVector3(a_vActual, a_vExpected), a_fTolerance)
        << a_vActual.x << " " << a_vActual.y << " " << a_vActual.z << " instead of " << a_vExpected.x << " "
        << a_vExpected.y << " " << a_vExpected.z;
}

// Turned, scaled and moved: nothing about it is special.
static CKMatrix MakeGeneralMatrix()
{
    CKMatrix matrix;
    SetMatrixRotation(matrix, {1.0f, 2.0f, -0.5f}, 40.0f);
    ScaleMatrixAxesXYZ(matrix, 2.0f, 0.5f, 3.0f);
    SetMatrixPosition(matrix, {7.0f, -3.0f, 11.0f});
    return matrix;
}

TEST(CKMath, AVectorWithoutLengthStaysWithout)
{
    CKVector3 zero;
    EXPECT_EQ(NormalizeVector3(zero), 0.0f);
    EXPECT_EQ(zero, CKVector3());
    CKVector3 v = {3.0f, 0.0f, -4.0f};
    EXPECT_EQ(NormalizeVector3(v), 5.0f);
    ExpectNear(v, {0.6f, 0.0f, -0.8f});
    EXPECT_EQ(v * FastInvSqrt(0.0f), CKVector3());
}

TEST(CKMath, FramesFromTwoVectors)
{
    struct
    {
        bool (*make)(CKMatrix&, CKVector3, CKVector3);
        CKVector3 given, hint;
    } cases[] = {
        {MakeFrameFromRight, k_vX, {0.3f, 2.0f, 0.0f}},     {MakeFrameFromUp, k_vY, {2.0f, 0.3f, 0.0f}},
        {MakeFrameFromUpByRight, k_vY, {0.0f, 0.3f, 2.0f}}, {MakeFrameFromAtByUp, k_vZ, {2.0f, 0.0f, 0.3f}},
        {MakeFrameFromAt, k_vZ, {0.0f, 2.0f, 0.3f}},
    };
    for (const auto& [make, given, hint] : cases)
    {
        CKMatrix matrix;
        matrix.right = matrix.up = matrix.at = {9.0f, 9.0f, 9.0f};
        matrix.position = {1.0f, 2.0f, 3.0f};
        const CKMatrix before = matrix;

        // The squared cross product decides: 0.0175 lies between these two.
        EXPECT_FALSE(make(matrix, given, given + 0.065f * hint));
        EXPECT_EQ(memcmp(&matrix, &before, sizeof(matrix)), 0);
        EXPECT_TRUE(make(matrix, given, given + 0.067f * hint));

        EXPECT_TRUE(make(matrix, given, hint));
        ExpectNear(matrix.right, k_vX);
        ExpectNear(matrix.up, k_vY);
        ExpectNear(matrix.at, k_vZ);
        EXPECT_EQ(matrix.position, before.position);
        EXPECT_EQ(matrix.flags, 3u);
    }
}

TEST(CKMath, RotationsTurnInTheirSense)
{
    CKMatrix matrix;
    struct
    {
        u32 selector;
        CKVector3 axis, from, to;
    } cases[] = {{k_AxisZ, k_vZ, k_vX, k_vY}, {k_AxisY, k_vY, k_vZ, k_vX}, {k_AxisX, k_vX, k_vY, k_vZ}};
    for (const auto& [selector, axis, from, to] : cases)
    {
        MakeAxisRotation(matrix, selector, k_fPi / 2.0f);
        ExpectNear(TransformPoint(matrix, from), to);
        SetMatrixRotation(matrix, axis * 3.0f, 90.0f);
        ExpectNear(TransformPoint(matrix, from), to);
        EXPECT_EQ(matrix.flags, 3u);
    }
    SetMatrixRotation(matrix, CKVector3(), 90.0f);
    ExpectNear(TransformPoint(matrix, k_vX), k_vX);

    CKMatrix own;
    RotateMatrixAboutAt(own, 90.0f);
    ExpectNear(own.right, -k_vY);
    own = CKMatrix();
    RotateMatrixAboutUp(own, 90.0f);
    ExpectNear(own.right, -k_vZ);
    EXPECT_EQ(own.flags, 3u);
}

TEST(CKMath, RotationAfterAMatrix)
{
    const CKMatrix general = MakeGeneralMatrix();
    const CKVector3 axis = {0.0f, 0.0f, 2.0f};
    CKMatrix matrix = general;
    RotateMatrixInPlace(matrix, axis, 90.0f);
    ExpectNear(matrix.right, {-general.right.y, general.right.x, general.right.z});
    EXPECT_EQ(matrix.position, general.position);

    matrix = general;
    RotateMatrixAboutPoint(matrix, {7.0f, 0.0f, 0.0f}, axis, 90.0f);
    ExpectNear(matrix.right, {-general.right.y, general.right.x, general.right.z});
    ExpectNear(matrix.position, {10.0f, 0.0f, 11.0f});
}

TEST(CKMath, ProductsAndInverses)
{
    const CKMatrix general = MakeGeneralMatrix();
    CKMatrix rotation;
    MakeAxisRotation(rotation, k_AxisY, 0.7f);
    const CKVector3 point = {1.5f, -2.0f, 0.25f};
    const CKVector3 expected = TransformPoint(rotation, TransformPoint(general, point));

    CKMatrix product;
    MultiplyMatrices(product, general, rotation);
    ExpectNear(TransformPoint(product, point), expected);
    EXPECT_EQ(product.flags, 0u);
    CKMatrix after = general;
    ConcatMatrixAfter(after, rotation);
    ExpectNear(TransformPoint(after, point), expected);
    CKMatrix before = rotation;
    ConcatMatrixBefore(before, general);
    ExpectNear(TransformPoint(before, point), expected);
    MultiplyMatrices(product, rotation, rotation);
    EXPECT_EQ(product.flags, 3u);

    CKMatrix inverse;
    InvertMatrix(inverse, general);
    ExpectNear(TransformPoint(inverse, TransformPoint(general, point)), point);
    InvertMatrix(inverse, inverse);
    ExpectNear(TransformPoint(inverse, point), TransformPoint(general, point), 1e-4f);

    CKMatrix flat;
    ScaleMatrixAxesXYZ(flat, 1.0f, 0.0f, 1.0f);
    InvertMatrix(inverse, flat);
    EXPECT_EQ(TransformPoint(inverse, point), CKVector3());
}

TEST(CKMath, FlagsTellWhatTheAxesAre)
{
    CKMatrix matrix = MakeGeneralMatrix();
    EXPECT_EQ(matrix.flags, 0u);
    UpdateMatrixFlags(matrix);
    EXPECT_EQ(matrix.flags, 2u);
    OrthonormalizeMatrix(matrix);
    EXPECT_EQ(matrix.flags, 3u);
    matrix = CKMatrix();
    SetMatrixAtAxis(matrix, k_vZ);
    EXPECT_EQ(matrix.flags, 0u);
    UpdateMatrixFlags(matrix);
    EXPECT_EQ(matrix.flags, 0x20003u);
    AddMatrices(matrix, matrix, matrix);
    EXPECT_EQ(matrix.flags, 2u);
    EXPECT_EQ(matrix.up, k_vY * 2.0f);
}

TEST(CKMath, ArraysInPlaceAndWithStrides)
{
    CKMatrix matrix;
    MakeAxisRotation(matrix, k_AxisX, 1.1f);
    SetMatrixPosition(matrix, {1.0f, 2.0f, 3.0f});
    struct Vertex
    {
        u8 weight = 77;
        f32 position[3] = {};
    };
    CKVector3 points[] = {k_vX, {2.0f, 3.0f, 4.0f}};
    Vertex vertices[2];
    TransformPointsStrided(matrix, &vertices[0].position, sizeof(Vertex), points, sizeof(CKVector3), 2);
    MatrixTransformPoints(matrix, points, points, 2);
    EXPECT_EQ(vertices[1].position[2], points[1].z);
    EXPECT_EQ(vertices[1].weight, 77);
    TransformVectorsStrided(matrix, vertices, 0, vertices, 0, 0);
    InverseTransformPoints(matrix, points, points, 2);
    ExpectNear(points[0], k_vX);
    ExpectNear(points[1], {2.0f, 3.0f, 4.0f});
    MatrixTransformVectors(matrix, points, points, 2);
    InverseRotateVectors(matrix, points, points, 2);
    ExpectNear(points[1], {2.0f, 3.0f, 4.0f});
}

TEST(CKMath, ColourChannelsStayInRange)
{
    CKColour colour = {200, 100, 0, 255};
    ScaleColour(colour, 2.0f);
    EXPECT_EQ(colour, (CKColour{255, 200, 0, 255}));
    ScaleColour(colour, -1e30f);
    EXPECT_EQ(colour, (CKColour{0, 0, 0, 0}));
    colour = {10, 10, 10, 10};
    AddScaledColour(colour, {40, 0, 0, 0}, -1.0f);
    EXPECT_EQ(colour, (CKColour{0, 10, 10, 10}));
    AddScaledColour(colour, {3, 3, 3, 3}, -0.5f); // -1.5 becomes -1
    EXPECT_EQ(colour, (CKColour{0, 9, 9, 9}));
}
