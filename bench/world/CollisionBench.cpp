#include "core/CKTimer.h"
#include "render/CKBoundingSphere.h"
#include "sample/GroundMap.h"
#include "world/CKSrvCollision.h"

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <cmath>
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

void FindGround(benchmark::State& a_rState)
{
    const Hills hills;
    u32 place = 0;
    for (auto _ : a_rState)
    {
        CKGroundHit hit;
        hills.m_Service.FindGroundBelowPoints({0.35f, 1.8f, 1, 0}, &hit, &hills.m_aPlaces[place], 1);
        benchmark::DoNotOptimize(hit);
        place = (place + 1) % Hills::k_ui32Places;
    }
}
BENCHMARK(FindGround);

// The same where a level has many things to stand on.
void FindGroundAmongMeshes(benchmark::State& a_rState)
{
    Hills hills;
    std::vector<CCollisionMeshBase> blocks(std::size_t(a_rState.range(0)));
    std::vector<CCollisionMeshBase*> meshes = {&hills.m_Mesh};
    for (CCollisionMeshBase& block : blocks)
    {
        GroundMap(1, 1, 1.0f, hills.m_aPlaces[meshes.size()]).Build(block);
        meshes.push_back(&block);
    }
    hills.m_Service.SetMeshes(hills.m_Mesh, meshes);
    u32 place = 0;
    for (auto _ : a_rState)
    {
        CKGroundHit hit;
        hills.m_Service.FindGroundBelowPoints({0.35f, 1.8f, 1, 0}, &hit, &hills.m_aPlaces[place], 1);
        benchmark::DoNotOptimize(hit);
        place = (place + 1) % Hills::k_ui32Places;
    }
}
BENCHMARK(FindGroundAmongMeshes)->Arg(100)->Arg(1000);

// What the ground query must not exceed.
void FindGroundWithBulletRay(benchmark::State& a_rState)
{
    const Hills hills;
    btTriangleMesh triangles;
    for (const auto [a, b, c] : hills.m_Mesh.m_aTriangles)
    {
        const auto corner = [&](u16 a_ui16Vertex)
        {
            const CKVector3& v = hills.m_Mesh.m_aVertices[a_ui16Vertex];
            return btVector3(v.x, v.y, v.z);
        };
        triangles.addTriangle(corner(a), corner(b), corner(c));
    }
    btBvhTriangleMeshShape shape(&triangles, true);
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    btCollisionObject object;
    object.setCollisionShape(&shape);
    world.addCollisionObject(&object);

    u32 place = 0;
    for (auto _ : a_rState)
    {
        const CKVector3& v = hills.m_aPlaces[place];
        const btVector3 from(v.x, v.y, v.z);
        const btVector3 to(v.x, -6.0f, v.z);
        btCollisionWorld::ClosestRayResultCallback hit(from, to);
        world.rayTest(from, to, hit);
        benchmark::DoNotOptimize(hit);
        place = (place + 1) % Hills::k_ui32Places;
    }
    world.removeCollisionObject(&object);
}
BENCHMARK(FindGroundWithBulletRay);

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
