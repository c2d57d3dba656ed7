// A frame of a large scene, without the drawing, against a loop that tests the same spheres and sorts the same keys.

#include "bench/PlainScene.h"
#include "bench/Ratio.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/app/CKAppConfig.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"

#include <random>

namespace
{
constexpr u32 k_ui32Nodes = 10'000;
constexpr u32 k_ui32Visible = 2'000;
constexpr u32 k_ui32GroupSize = 100;
constexpr u32 k_ui32SortedList = 8;
constexpr f32 k_fFar = 1000.0f;
constexpr f32 k_fRadius = 1.0f;
constexpr f32 k_fSway = 20.0f; // of the camera along each axis: no two frames sort alike

class CountedGeometry : public CGeometry
{
public:
    void Draw(const CKTimer&) override { ++s_Drawn; }
    static inline std::size_t s_Drawn = 0;
};

// Every node has a geometry, and all that are seen are in one sorted list: the most work that there can be.
class EngineScene
{
public:
    EngineScene()
    {
        Pages().m_pGraphic = &m_Graphic;
        m_Graphic.CreateRenderer(m_Config);
        Pages().m_pViewManager->SetClipPlanes(k_fFar, true);
        MoveCamera({});
    }
    ~EngineScene()
    {
        std::for_each(m_apNodes.rbegin(), m_apNodes.rend(), DestroyObject);
        m_apGeometries.clear();
        m_Graphic.Shutdown();
        Pages().m_pGraphic = nullptr;
    }

    void Add(const CKSphere& a_rSphere)
    {
        CGeometry& rGeometry = *m_apGeometries.emplace_back(std::make_unique<CountedGeometry>());
        rGeometry.m_pAtomic = std::make_unique<gfx::Atomic>();
        rGeometry.m_pAtomic->SetSphere({{}, a_rSphere.radius});
        rGeometry.m_ui32RenderFlags = k_ui32SortedList;

        const std::size_t inGroup = m_apNodes.size() % k_ui32GroupSize;
        CSGBranch& rParent = inGroup == 0 ? static_cast<CSGBranch&>(m_Root) : **(m_apNodes.end() - inGroup);
        CNode& rNode = *m_apNodes.emplace_back(CreateObject<CNode>());
        rNode.m_pFirstGeometry = &rGeometry;
        rNode.SetPosition(a_rSphere.centre - rParent.GetPosition());
        rParent.AddChild(rNode);
        rNode.AfterLoad(CKLoadContext::Level);
    }
    const gfx::Camera& GetCamera() const { return *Pages().m_pViewManager->m_pMainCamera; }
    void MoveCamera(const CKVector3& a_vEye)
    {
        CSGMovable& rNode = *Pages().m_pViewManager->m_pCameraNode;
        rNode.SetPosition(a_vEye);
        rNode.UpdateWorldMatrix();
    }
    // The renderer's steps for a picture. Answers how many there were to draw.
    std::size_t RunFrame()
    {
        CRenderer& rRenderer = *m_Graphic.m_pRenderer;
        CountedGeometry::s_Drawn = 0;
        m_Root.m_Frame.UpdateHierarchy();
        CKGraphic::AdvanceFrameStamp();
        m_Root.QueueForRender({rRenderer.m_aRenderLists, m_Timer, GetCamera()});
        rRenderer.m_aRenderLists[k_ui32SortedList].Draw(m_Timer, *rRenderer.m_pLightManager);
        return CountedGeometry::s_Drawn;
    }

    std::vector<CNode*> m_apNodes;

private:
    CKTimer m_Timer;
    CKAppConfig m_Config;
    CKGraphic m_Graphic;
    CSGRootNode m_Root;
    std::vector<std::unique_ptr<CGeometry>> m_apGeometries;
};

CKVector3 ChoosePlace(std::mt19937& a_rRandom, f32 a_fReach)
{
    std::uniform_real_distribution<f32> range(-a_fReach, a_fReach);
    return {range(a_rRandom), range(a_rRandom), range(a_rRandom)};
}

// All around the camera and in no order, each so far from the view's border that the sway changes nothing.
std::vector<CKSphere> ScatterSpheres(std::mt19937& a_rRandom, const PlainScene& a_rView)
{
    constexpr f32 k_fMargin = 2.0f * k_fSway;
    std::vector<CKSphere> aSpheres;
    while (aSpheres.size() < k_ui32Nodes)
    {
        const CKVector3 vPlace = ChoosePlace(a_rRandom, k_fFar);
        if (aSpheres.size() < k_ui32Visible ? a_rView.Sees({vPlace, -k_fMargin}) : !a_rView.Sees({vPlace, k_fMargin}))
            aSpheres.push_back({vPlace, k_fRadius});
    }
    std::ranges::shuffle(aSpheres, a_rRandom);
    return aSpheres;
}

void SceneFrame(benchmark::State& a_rState)
{
    std::mt19937 random;
    EngineScene engine;
    PlainScene plain;
    plain.Look(engine.GetCamera());
    plain.m_aSpheres = ScatterSpheres(random, plain);
    for (const CKSphere& rSphere : plain.m_aSpheres)
        engine.Add(rSphere);

    const auto check = [&](std::size_t a_Seen)
    {
        if (a_Seen != k_ui32Visible)
            a_rState.SkipWithError("the wrong things are seen");
    };
    const auto runEngine = [&]
    {
        engine.MoveCamera(ChoosePlace(random, k_fSway));
        for (i64 i = 0; i < a_rState.range(); ++i)
            MarkFrameDirty(engine.m_apNodes[random() % k_ui32Nodes]->m_Frame);
        return MeasureSeconds([&] { check(engine.RunFrame()); });
    };
    const auto runPlain = [&]
    {
        plain.Look(engine.GetCamera());
        check(plain.RunFrame());
    };
    MeasureRatio(a_rState, 2.0, runEngine, runPlain);
}
// How many nodes move in each frame, with what hangs from them. The baseline has nothing to do for that.
BENCHMARK(SceneFrame)->Arg(0)->Arg(100)->UseManualTime()->Unit(benchmark::kMicrosecond);
} // namespace
