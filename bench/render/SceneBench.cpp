// Walking a scene against the least that it could take: a loop over the same spheres and a sort of those in view.

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Frame.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>
#include <vector>

namespace
{

struct Seen
{
    f32 m_fKey;
    const void* m_pItem;
};
std::vector<Seen> s_aSeen;

void SortSeen()
{
    std::sort(s_aSeen.begin(), s_aSeen.end(), [](const Seen& a, const Seen& b) { return a.m_fKey > b.m_fKey; });
}

class BenchGeometry : public CGeometry
{
public:
    void QueueForRender(const CRenderView&, f32) override
    {
        s_aSeen.push_back({LengthSquaredVector3(m_pAtomic->m_WorldSphere.centre), this});
    }
};

// 10,000 nodes in groups of a hundred, a fifth of them in view.
struct Scene
{
    static constexpr u32 k_ui32Groups = 100;
    static constexpr u32 k_ui32Nodes = 10000;

    Scene()
    {
        m_Camera.m_pFrame = &m_CameraFrame;
        m_Camera.m_fFar = 1000.0f;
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
        s_aSeen.reserve(k_ui32Nodes);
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
    }

    void Walk() { m_Root.QueueForRender({m_Renderer.m_aRenderLists, m_Timer, m_Camera}); }

    CKTimer m_Timer;
    CRenderer m_Renderer;
    gfx::Frame m_CameraFrame;
    gfx::Camera m_Camera;
    CSGRootNode m_Root;
    std::vector<CNode*> m_apNodes;
    std::vector<BenchGeometry*> m_apGeometries;
    std::vector<CKSphere> m_aSpheres;
};

void PlainLoop(benchmark::State& a_rState)
{
    Scene scene;
    for (auto _ : a_rState)
    {
        s_aSeen.clear();
        for (const CKSphere& rSphere : scene.m_aSpheres)
            if (scene.m_Camera.Test(rSphere) != gfx::Overlap::Outside)
                s_aSeen.push_back({LengthSquaredVector3(rSphere.centre), &rSphere});
        SortSeen();
    }
    a_rState.counters["seen"] = f64(s_aSeen.size());
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMicrosecond);

// With this many nodes moved in every frame.
void WalkScene(benchmark::State& a_rState)
{
    Scene scene;
    for (auto _ : a_rState)
    {
        for (i64 i = 0; i < a_rState.range(0); ++i)
            scene.m_apNodes[std::size_t(i) * 97 % Scene::k_ui32Nodes]->m_Frame.MarkDirty();
        scene.m_Root.m_Frame.UpdateHierarchy();
        s_aSeen.clear();
        scene.Walk();
        SortSeen();
    }
    a_rState.counters["seen"] = f64(s_aSeen.size());
}
BENCHMARK(WalkScene)->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);

} // namespace
