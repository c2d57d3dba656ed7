// Debris in the air over a hundred thousand triangles, against a plain loop that moves as many points, turns as many
// matrices and looks for the same ground.

#include "authoring/GroundMap.h"
#include "bench/Allocations.h"
#include "bench/Ratio.h"
#include "core/CKLoadContext.h"
#include "core/CKYellowPages.h"
#include "levelobjects/projectiles/CKProjectileTypeScrap.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <cmath>
#include <utility>

namespace
{
constexpr f32 k_fFrame = 1.0f / 60.0f;
constexpr u32 k_ui32Columns = 250, k_ui32Rows = 200, k_ui32Frames = 60;

CKVector3 GetStart(u32 a_ui32Piece)
{
    return {10.0f + 11.0f * f32(a_ui32Piece % 20), 6.0f, 10.0f + 17.0f * f32(a_ui32Piece / 20)};
}

class Debris
{
public:
    explicit Debris(u32 a_ui32Count) : m_aNodes(a_ui32Count)
    {
        GroundMap map(k_ui32Columns, k_ui32Rows);
        map.SetHeights({0, 0, k_ui32Columns, k_ui32Rows}, [](u32 a_ui32Column, u32 a_ui32Row)
                       { return 5.0f * std::sin(0.1f * f32(a_ui32Column)) * std::cos(0.13f * f32(a_ui32Row)); });
        map.Build(m_Mesh);
        CCollisionMeshBase* pMesh = &m_Mesh;
        m_Collision.SetMeshes(m_Mesh, {&pMesh, 1});
        for (CNode& rNode : m_aNodes)
            m_Type.Add(rNode);
        m_Type.m_ui32Flags = CKProjectileTypeScrap::k_Bounces | CKProjectileTypeScrap::k_Spins |
                             CKProjectileTypeScrap::k_Shrinks | CKProjectileTypeScrap::k_MeetsGround;
        m_Type.m_fLifetimeBase = 2.0f * k_fFrame * f32(k_ui32Frames); // none ends while it counts
        m_Type.m_fLifetimeRange = 0.0f;
        m_Type.AfterLoad(CKLoadContext::Level);
    }
    ~Debris() { Pages().m_pSrvCollision = m_pBefore; }

    void Throw()
    {
        m_Type.StopAll();
        for (u32 i = 0; i < m_aNodes.size(); ++i)
            m_Type.Launch({.m_vStart = GetStart(i), .m_vDirection = {0.6f, 0.8f, 0}, .m_fSpeed = 5.0f});
    }
    void Fly()
    {
        for (u32 i = 0; i < k_ui32Frames; ++i)
            m_Type.Update(k_fFrame);
    }

    CKSrvCollision m_Collision;
    CKProjectileTypeScrap m_Type;

private:
    CCollisionMeshBase m_Mesh;
    std::vector<CNode> m_aNodes;
    CKSrvCollision* const m_pBefore = std::exchange(Pages().m_pSrvCollision, &m_Collision);
};

void FlyPlainly(CKSrvCollision& a_rCollision, u32 a_ui32Count)
{
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        CKVector3 vPlace = GetStart(i), vVelocity = {3.0f, 4.0f, 0};
        CKMatrix place;
        for (u32 frame = 0; frame < k_ui32Frames; ++frame)
        {
            vVelocity.y -= 9.8f * k_fFrame;
            vPlace += vVelocity * k_fFrame;
            CKGroundHit hit;
            a_rCollision.FindGroundBelowPoints({0.05f, 0.1f, 1, 0}, &hit, &vPlace, 1);
            CKMatrix turned;
            MultiplyMatrices(turned, place, place);
            place = turned;
            place.position = vPlace;
            benchmark::DoNotOptimize(place);
        }
    }
}

// A second of them. The counters name the milliseconds of one frame, and what is allocated in all.
void FlyDebris(benchmark::State& a_rState)
{
    Debris debris(u32(a_rState.range(0)));
    u64 allocations = 0;
    f64 seconds = 0.0;
    const auto fly = [&]
    {
        debris.Throw();
        allocations += CountAllocations([&] { seconds += MeasureSeconds([&] { debris.Fly(); }); });
    };
    MeasureRatio(a_rState, 3.0, fly, [&] { FlyPlainly(debris.m_Collision, u32(a_rState.range(0))); });
    a_rState.counters["ms a frame"] = 1000.0 * seconds / f64(a_rState.iterations() * k_ui32Frames);
    a_rState.counters["allocations"] = f64(allocations);
}
BENCHMARK(FlyDebris)->Arg(200)->UseManualTime()->Unit(benchmark::kMillisecond);
} // namespace
