#include "ui/widgets/CKGaugeShape.h"

#include "authoring/Shapes.h"
#include "render/CGeometry.h"
#include "render/CNode.h"

#include <gtest/gtest.h>

namespace
{
// A node whose geometries have so many vertices.
class Gauge
{
public:
    explicit Gauge(std::initializer_list<u32> a_Vertices)
    {
        CGeometry** ppLink = &m_Node.m_pFirstGeometry;
        for (u32 vertices : a_Vertices)
        {
            CGeometry& rGeometry = m_aGeometries[m_ui32Count++];
            rGeometry.m_pAtomic = std::make_unique<gfx::Atomic>();
            gfx::Mesh& rMesh = *(rGeometry.m_pAtomic->m_pMesh = gfx::Mesh::Create());
            rMesh.m_aPositions.resize(vertices);
            rMesh.m_aUvs.resize(vertices);
            *ppLink = &rGeometry;
            ppLink = &rGeometry.m_pNextGeometry;
        }
    }
    ~Gauge() { m_Node.m_pFirstGeometry = nullptr; }
    const CKVector3& GetPoint(u32 a_ui32Vertex, u32 a_ui32Geometry = 0) const
    {
        return m_aGeometries[a_ui32Geometry].m_pAtomic->m_pMesh->m_aPositions[a_ui32Vertex];
    }
    const CKVector2& GetUv(u32 a_ui32Vertex, u32 a_ui32Geometry = 0) const
    {
        return m_aGeometries[a_ui32Geometry].m_pAtomic->m_pMesh->m_aUvs[a_ui32Vertex];
    }

    std::array<CGeometry, 2> m_aGeometries;
    CNode m_Node;

private:
    u32 m_ui32Count = 0;
};

void ExpectNear(const CKVector2& a_vWanted, const CKVector2& a_v)
{
    EXPECT_NEAR(a_vWanted.x, a_v.x, 1e-5f);
    EXPECT_NEAR(a_vWanted.y, a_v.y, 1e-5f);
}
} // namespace

TEST(CKGaugeShapeTest, FillsAPieUpToItsTop)
{
    Gauge gauge({6, 4}); // a rim of five points
    SetRadialGaugeFill(&gauge.m_Node, 1.0f);
    ExpectNear({0.5f, 0.5f}, gauge.GetUv(0));
    const CKVector2 avRim[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {0, 1}};
    for (u32 i = 0; i < 5; ++i)
        ExpectNear(avRim[i], {gauge.GetPoint(i + 1).x, gauge.GetPoint(i + 1).y});
    ExpectNear({1.0f, 0.5f}, gauge.GetUv(2));

    SetRadialGaugeFill(&gauge.m_Node, 0.25f, {4, 2, 5});
    ExpectNear({-1, 0}, {gauge.GetPoint(1).x, gauge.GetPoint(1).y});
    ExpectNear({0.25f, 0.75f}, gauge.GetUv(1));
    SetRadialGaugeFill(&gauge.m_Node, 0.0f);
    ExpectNear({0, 1}, {gauge.GetPoint(1).x, gauge.GetPoint(1).y});

    SetQuadAtlasCell(&gauge.m_Node, {4, 2, 5});
    ExpectNear({0.25f, 0.5f}, gauge.GetUv(0, 1));
    ExpectNear({0.5f, 1.0f}, gauge.GetUv(2, 1));
}

TEST(CKGaugeShapeTest, ShortensABarFromEitherEnd)
{
    Gauge gauge({4});
    SetBarGaugeFill(&gauge.m_Node, {10.0f, 1.0f, false}, 0.3f);
    EXPECT_FLOAT_EQ(4.0f, gauge.GetPoint(1).x);
    EXPECT_FLOAT_EQ(3.0f, gauge.GetPoint(2).x);
    SetBarGaugeFill(&gauge.m_Node, {10.0f, 1.0f, true}, 0.3f);
    EXPECT_FLOAT_EQ(-3.0f, gauge.GetPoint(0).x);
    EXPECT_FLOAT_EQ(-4.0f, gauge.GetPoint(3).x);

    // What isn't there, or has another shape, is left alone.
    SetBarGaugeFill(nullptr, {}, 0.5f);
    SetBarGaugeFill(&gauge.m_Node, {}, 0.5f, {}, true);
    SetQuadAtlasCell(&gauge.m_Node, {});
    Gauge line({2});
    SetRadialGaugeFill(&line.m_Node, 0.5f);
}
