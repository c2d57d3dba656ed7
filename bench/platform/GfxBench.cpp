#include "platform/Window.h"
#include "platform/gfx/Atomic.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/Hierarchy.h"

#include <benchmark/benchmark.h>

using namespace gfx;

namespace
{

// A small picture, so that what is measured is the way there.
class Stage
{
public:
    Stage() : m_pWindow(platform::OpenWindow({"bench", {64, 64}, false}))
    {
        Start(m_pWindow ? m_pWindow->GetHandle() : nullptr);
        m_Camera.SetRasters(Raster::Create(RasterKind::Camera, 64, 64), Raster::Create(RasterKind::Depth, 64, 64));
    }
    ~Stage()
    {
        m_Camera.SetRasters(nullptr, nullptr);
        Stop();
    }

    template <class F>
    void Frame(F a_Draw)
    {
        m_Camera.Clear({}, true, true);
        m_Camera.Begin();
        a_Draw();
        m_Camera.End();
        m_Camera.Show();
    }

private:
    std::unique_ptr<platform::Window> m_pWindow;
    Camera m_Camera;
};

std::vector<Hierarchy::Node> MakeChain(u32 a_ui32Count)
{
    return std::vector<Hierarchy::Node>(a_ui32Count, {0, false, false});
}

Ref<Mesh> MakeTriangle(u32 a_ui32Bones)
{
    Ref<Mesh> pMesh = Mesh::Create();
    pMesh->m_aPositions = {{0, 0, 5}, {0, 1, 5}, {1, 0, 5}};
    pMesh->m_aParts.push_back({Material::Create(), {0, 1, 2}});
    if (a_ui32Bones)
    {
        pMesh->m_pSkin = std::make_unique<Skin>();
        pMesh->m_pSkin->m_aInverseBind.resize(a_ui32Bones);
        pMesh->m_pSkin->m_aVertices.resize(3, {{}, {1.0f}});
    }
    return pMesh;
}

// A thousand things with so many bones each.
void DrawThousandMeshes(benchmark::State& a_rState)
{
    Stage stage;
    u32 bones = u32(a_rState.range(0));
    Hierarchy hierarchy(MakeChain(bones));
    Atomic atomic;
    atomic.m_pMesh = MakeTriangle(bones);
    atomic.m_pHierarchy = bones ? &hierarchy : nullptr;
    for (auto _ : a_rState)
    {
        stage.Frame(
            [&]
            {
                for (u32 i = 0; i < 1000; ++i)
                    atomic.Draw();
            });
    }
}
BENCHMARK(DrawThousandMeshes)->Arg(0)->Arg(50)->Unit(benchmark::kMillisecond);

void DrawParticles(benchmark::State& a_rState)
{
    Stage stage;
    ParticleTank tank(10000, ParticleTank::k_Positions | ParticleTank::k_Colours | ParticleTank::k_Sizes);
    tank.m_ui32Active = 10000;
    for (auto _ : a_rState)
        stage.Frame([&] { tank.Draw(); });
}
BENCHMARK(DrawParticles)->Unit(benchmark::kMillisecond);

void PoseSkeleton(benchmark::State& a_rState)
{
    Hierarchy hierarchy(MakeChain(60));
    Clip clip;
    for (u32 node = 0; node < 60; ++node)
    {
        std::vector<Clip::Key>& rTrack = clip.m_aTracks.emplace_back();
        for (u32 i = 0; i <= 30; ++i)
            rTrack.push_back({f32(i) / 30.0f, {{0.0f, 0.0f, f32(i) / 60.0f, 0.9f}, {}}});
    }
    hierarchy.m_Own.SetClip(&clip);
    f32 time = 0.0f;
    for (auto _ : a_rState)
    {
        time = time > 1.0f ? 0.0f : time + 0.016f;
        hierarchy.m_Own.SetTime(time);
        hierarchy.UpdateMatrices();
    }
}
BENCHMARK(PoseSkeleton);

} // namespace
