// Walking a scene against the least that it could take: a loop over the same spheres and a sort of those in view.

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/app/CKAppConfig.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CLightManager.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>
#include <random>
#include <vector>

namespace
{

constexpr u32 k_ui32SortedList = 8;

// Everything but the drawing itself.
class BenchGeometry : public CGeometry
{
public:
    void Draw(const CKTimer&) override { ++s_ui32Drawn; }
    static inline u32 s_ui32Drawn = 0;
};

// 10,000 nodes in groups of a hundred, a fifth of them in view.
struct Scene
{
    static constexpr u32 k_ui32Groups = 100;
    static constexpr u32 k_ui32Nodes = 10000;

    Scene()
    {
        Pages().SetGraphic(&m_Graphic);
        m_Graphic.CreateRenderer(m_Config);
        m_Graphic.m_pRenderer->m_pViewManager->SetClipPlanes(1000.0f, true);
        std::mt19937 random(1);
        std::uniform_real_distribution<f32> range(-100.0f, 100.0f);
        CNode* pGroup = nullptr;
        while (m_apNodes.size() < k_ui32Nodes)
        {
            CNode* pNode = CreateObject<CNode>();
            BenchGeometry* pGeometry = new BenchGeometry;
            bool bInView = m_apNodes.size() % 5 == 0;
            pNode->SetPosition({range(random), range(random), bInView ? 200.0f : -200.0f});
            pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
            pGeometry->m_pAtomic->m_Sphere.radius = 1.0f;
            pGeometry->m_pAtomic->Attach(&pNode->m_Frame);
            pGeometry->m_ui32RenderFlags = k_ui32SortedList;
            pNode->m_pFirstGeometry = pGeometry;
            if (m_apNodes.size() % (k_ui32Nodes / k_ui32Groups) == 0)
            {
                pGroup = pNode;
                pNode->SetPosition({});
                m_Root.AddChild(*pNode);
            }
            else
                pGroup->AddChild(*pNode);
            pNode->CNode::AfterLoad(CKLoadContext::Level);
            m_apNodes.push_back(pNode);
            m_apGeometries.push_back(pGeometry);
        }
        m_Root.m_Frame.UpdateHierarchy();
        Walk();
        for (BenchGeometry* pGeometry : m_apGeometries)
            m_aSpheres.push_back(pGeometry->m_pAtomic->m_WorldSphere);
    }
    ~Scene()
    {
        for (CNode* pNode : m_apNodes)
            DestroyObject(pNode);
        for (BenchGeometry* pGeometry : m_apGeometries)
            delete pGeometry;
        m_Graphic.Shutdown();
        Pages().SetGraphic(nullptr);
    }

    gfx::Camera& Camera() { return *m_Graphic.m_pRenderer->m_pViewManager->m_pMainCamera; }
    // As the renderer does it for each picture. Answers what there was to draw.
    u32 Walk()
    {
        CRenderer& rRenderer = *m_Graphic.m_pRenderer;
        BenchGeometry::s_ui32Drawn = 0;
        m_Root.m_Frame.UpdateHierarchy();
        m_Root.QueueForRender({rRenderer.m_aRenderLists, m_Timer, Camera()});
        rRenderer.m_aRenderLists[k_ui32SortedList].Draw(m_Timer, *rRenderer.m_pLightManager);
        return BenchGeometry::s_ui32Drawn;
    }

    CKTimer m_Timer;
    CKAppConfig m_Config;
    CKGraphic m_Graphic;
    CSGRootNode m_Root;
    std::vector<CNode*> m_apNodes;
    std::vector<BenchGeometry*> m_apGeometries;
    std::vector<CKSphere> m_aSpheres;
};

void PlainLoop(benchmark::State& a_rState)
{
    struct Seen
    {
        f32 m_fKey;
        const CKSphere* m_pSphere;
    };
    Scene scene;
    std::vector<Seen> aSeen;
    for (auto _ : a_rState)
    {
        aSeen.clear();
        for (const CKSphere& rSphere : scene.m_aSpheres)
            if (scene.Camera().Test(rSphere) != gfx::Overlap::Outside)
                aSeen.push_back({LengthSquaredVector3(rSphere.centre), &rSphere});
        std::ranges::sort(aSeen, std::greater(), &Seen::m_fKey);
    }
    a_rState.counters["seen"] = f64(aSeen.size());
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMicrosecond);

// With this many nodes moved in every frame.
void WalkScene(benchmark::State& a_rState)
{
    Scene scene;
    u32 seen = 0;
    for (auto _ : a_rState)
    {
        for (i64 i = 0; i < a_rState.range(0); ++i)
            scene.m_apNodes[std::size_t(i) * 97 % Scene::k_ui32Nodes]->m_Frame.MarkDirty();
        seen = scene.Walk();
    }
    a_rState.counters["seen"] = seen;
}
BENCHMARK(WalkScene)->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);

} // namespace
