#include "authoring/GroundMap.h"
#include "bench/Ratio.h"
#include "core/CKTimer.h"
#include "render/CKBoundingSphere.h"
#include "world/CKSrvCollision.h"

#include <btBulletCollisionCommon.h>

#include <cmath>
#include <optional>
#include <random>

namespace
{
// Hills of a hundred thousand triangles, and places all over them.
struct Hills
{
    static constexpr u32 k_ui32Columns = 250;
    static constexpr u32 k_ui32Rows = 200;
    static constexpr u32 k_ui32Places = 4096;

    Hills()
    {
        GroundMap map(k_ui32Columns, k_ui32Rows);
        map.SetHeights({0, 0, k_ui32Columns, k_ui32Rows}, [](u32 a_ui32Column, u32 a_ui32Row)
                       { return 5.0f * std::sin(0.1f * f32(a_ui32Column)) * std::cos(0.13f * f32(a_ui32Row)); });
        map.Build(m_Mesh);
        CCollisionMeshBase* pMesh = &m_Mesh;
        m_Service.SetMeshes(m_Mesh, {&pMesh, 1});

        std::mt19937 random(1);
        std::uniform_real_distribution<f32> x(0.0f, k_ui32Columns);
        std::uniform_real_distribution<f32> z(0.0f, k_ui32Rows);
        for (u32 i = 0; i < k_ui32Places; ++i)
            m_aPlaces.push_back({x(random), 6.0f, z(random)});
    }

    CKSrvCollision m_Service;
    CCollisionMeshBase m_Mesh;
    std::vector<CKVector3> m_aPlaces;
};

// The same triangles as Bullet has them.
struct BulletHills
{
    explicit BulletHills(const CCollisionMeshBase& a_rMesh)
    {
        const auto getCorner = [&](u16 a_ui16Vertex)
        {
            const CKVector3& v = a_rMesh.m_aVertices[a_ui16Vertex];
            return btVector3(v.x, v.y, v.z);
        };
        for (const auto [a, b, c] : a_rMesh.m_aTriangles)
            m_Triangles.addTriangle(getCorner(a), getCorner(b), getCorner(c));
        m_Object.setCollisionShape(&m_Shape.emplace(&m_Triangles, true));
        m_World.addCollisionObject(&m_Object);
    }

    btTriangleMesh m_Triangles;
    std::optional<btBvhTriangleMeshShape> m_Shape;
    btCollisionObject m_Object;
    btDefaultCollisionConfiguration m_Configuration;
    btCollisionDispatcher m_Dispatcher{&m_Configuration};
    btDbvtBroadphase m_Broadphase;
    btCollisionWorld m_World{&m_Dispatcher, &m_Broadphase, &m_Configuration};
};

// The ground under every place, against Bullet's test of a ray down from it. The argument is a number of small meshes
// that only the ground query has to look through as well.
void FindGround(benchmark::State& a_rState)
{
    Hills hills;
    const BulletHills bullet(hills.m_Mesh);
    std::vector<CCollisionMeshBase> blocks(std::size_t(a_rState.range(0)));
    std::vector<CCollisionMeshBase*> meshes = {&hills.m_Mesh};
    for (CCollisionMeshBase& block : blocks)
    {
        GroundMap(1, 1, 1.0f, hills.m_aPlaces[meshes.size()]).Build(block);
        meshes.push_back(&block);
    }
    hills.m_Service.SetMeshes(hills.m_Mesh, meshes);

    const auto findGround = [&]
    {
        for (const CKVector3& v : hills.m_aPlaces)
        {
            CKGroundHit hit;
            hills.m_Service.FindGroundBelowPoints({0.35f, 1.8f, 1, 0}, &hit, &v, 1);
            benchmark::DoNotOptimize(hit);
        }
    };
    const auto testRays = [&]
    {
        for (const CKVector3& v : hills.m_aPlaces)
        {
            const btVector3 from(v.x, v.y, v.z);
            const btVector3 to(v.x, -v.y, v.z);
            btCollisionWorld::ClosestRayResultCallback hit(from, to);
            bullet.m_World.rayTest(from, to, hit);
            benchmark::DoNotOptimize(hit);
        }
    };
    MeasureRatio(a_rState, 1.0, findGround, testRays);
}
BENCHMARK(FindGround)->Arg(0)->Arg(100)->UseManualTime()->Unit(benchmark::kMillisecond);

void CastRay(benchmark::State& a_rState)
{
    const Hills hills;
    u32 place = 0;
    for (auto _ : a_rState)
    {
        CKRayHit hit;
        hills.m_Service.RayCast(hills.m_aPlaces[place], {20.0f, -12.0f, 5.0f}, hit);
        benchmark::DoNotOptimize(hit);
        place = (place + 1) % Hills::k_ui32Places;
    }
}
BENCHMARK(CastRay);

void MoveAmongWalls(benchmark::State& a_rState)
{
    const Hills hills;
    u32 place = 0;
    for (auto _ : a_rState)
    {
        MoveStepResult result;
        const CKVector3& v = hills.m_aPlaces[place];
        benchmark::DoNotOptimize(hills.m_Service.MoveCircleWithSlide(result, 0.4f, 1.8f, v, {v.x + 0.1f, v.y, v.z}));
        place = (place + 1) % Hills::k_ui32Places;
    }
}
BENCHMARK(MoveAmongWalls);

// A frame's contacts of so many volumes, a few of which touch.
void FindContacts(benchmark::State& a_rState)
{
    const Hills hills;
    CKSrvCollision service;
    std::vector<CKBoundingSphere> spheres(std::size_t(a_rState.range(0)));
    for (std::size_t i = 0; i < spheres.size(); ++i)
    {
        spheres[i].SetPosition(hills.m_aPlaces[i]);
        spheres[i].UpdateWorldMatrix();
        spheres[i].m_fRadius = 2.0f;
        spheres[i].m_ui16VolumeMask = 1;
        service.EnableVolume(&spheres[i]);
    }
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    for (auto _ : a_rState)
        service.Update(timer);
}
BENCHMARK(FindContacts)->Arg(100)->Arg(1000);
} // namespace
