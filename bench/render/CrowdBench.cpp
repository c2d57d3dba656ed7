// A frame of a hundred skinned villagers, up to the bone matrices that the graphics card gets, against a plain loop
// over the same keys and bones.

#include "authoring/Copies.h"
#include "bench/Allocations.h"
#include "bench/Ratio.h"
#include "core/CKQuaternion.h"
#include "core/CKTimer.h"
#include "engine/app/CKAppConfig.h"
#include "platform/gfx/Skinning.h"
#include "render/CAnimatedNode.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "render/CViewManager.h"
#include "sample/figures/Figure.h"

namespace
{
constexpr u32 k_ui32Figures = 100;
constexpr f32 k_fFrameTime = 1.0f / 60.0f;

struct CountingBlender : CKBlenderController
{
    CAnimPose ComputePose() override
    {
        ++s_ui32Poses;
        return CKBlenderController::ComputePose();
    }
    static inline u32 s_ui32Poses = 0;
};

// Everything but the drawing itself.
struct UndrawnSkin : CSkinGeometry
{
    void Draw(const CKTimer&) override
    {
        benchmark::DoNotOptimize(gfx::GetSkinVectors(*GetRenderGeometry()->m_pSkin, *m_pAtomic->m_pHierarchy).data());
    }
};

struct Villager
{
    void Init(const gfx::Ref<gfx::Mesh>& a_pMesh)
    {
        m_Skin.m_pAtomic = std::make_unique<gfx::Atomic>();
        m_Skin.m_pAtomic->m_pMesh = a_pMesh;
        m_Node.m_pFirstGeometry = &m_Skin;
        m_Node.AttachGeometries();
        m_Node.CreateSkeleton(figure::MakeSkeleton());
        m_Node.SetFlags(CAnimatedNode::k_SelfAnimated, true);
        ConnectBlender(m_Node, m_Blender, m_A, m_B);
        for (CAnimControllerBase* pController : std::array<CAnimControllerBase*, 3>{&m_Blender, &m_A, &m_B})
            pController->AfterLoad(CKLoadContext::Level);
    }

    UndrawnSkin m_Skin;
    CKAnmKeyFrameController m_A, m_B;
    CountingBlender m_Blender;
    CAnimatedNode m_Node;
};

class Crowd
{
public:
    Crowd()
    {
        Pages().m_pGraphic = &m_Graphic;
        m_Graphic.CreateRenderer(m_Config);
        m_Graphic.m_pRenderer->m_pViewManager->SetClipPlanes(1000.0f, true);
        m_Timer.m_i32Mode = CKTimer::k_Running;
        m_Timer.m_afFrameTime[CKTimer::k_GameTime] = k_fFrameTime;
        m_aVillagers = std::vector<Villager>(k_ui32Figures);
        for (u32 i = 0; i < k_ui32Figures; ++i)
        {
            CAnimatedNode& rNode = m_aVillagers[i].m_Node;
            m_aVillagers[i].Init(m_pMesh);
            rNode.SetPosition({f32(i % 10) - 5.0f, 0, 20.0f + f32(i / 10)});
            rNode.SetAnimationNow(&m_aClips[0], f32(i) * 0.137f);
            m_Root.AddChild(rNode);
        }
        Frame();
    }
    ~Crowd()
    {
        m_aVillagers.clear();
        m_Graphic.Shutdown();
        Pages().m_pGraphic = nullptr;
    }

    // In each one, somebody begins to fade into the other clip.
    void Frame()
    {
        CAnimatedNode& rFading = m_aVillagers[m_ui32Frames % k_ui32Figures].m_Node;
        rFading.PlayAnimation(&m_aClips[m_ui32Frames / k_ui32Figures % 2], CAnimBlendDriver::k_FromRunningClip, 0.25f);
        ++m_ui32Frames;

        CRenderer& rRenderer = *m_Graphic.m_pRenderer;
        CKGraphic::AdvanceFrameStamp();
        m_Root.m_Frame.UpdateHierarchy();
        m_Root.QueueForRender({rRenderer.m_aRenderLists, m_Timer, *rRenderer.m_pViewManager->m_pMainCamera});
        rRenderer.m_aRenderLists[m_aVillagers[0].m_Skin.m_ui32RenderFlags & CGeometry::k_RenderListMask].Draw(
            m_Timer, *rRenderer.m_pLightManager);
    }

    // One clip for everybody, whose keys lie evenly; no fades, no culling, no lists.
    void PoseAllPlainly() const
    {
        const gfx::Clip& rClip = m_aClips[0];
        std::array<CKMatrix, figure::k_BoneCount + 1> aBones; // the last one is the pelvis's parent
        std::array<CKMatrix, figure::k_BoneCount> aSkin;
        for (u32 i = 0; i < k_ui32Figures; ++i)
        {
            const f32 at = std::fmod(f32(m_ui32Frames + i) * 0.77f, f32(rClip.m_aTracks[0].size() - 1));
            const u32 key = u32(at);
            for (u32 bone = 0; bone < figure::k_BoneCount; ++bone)
            {
                const auto& raKeys = rClip.m_aTracks[bone];
                const gfx::KeyFrame pose = BlendKeyFrames(raKeys[key].m_Pose, raKeys[key + 1].m_Pose, at - f32(key));
                UnitQuatToMatrix(pose.rotation, aBones[bone]);
                SetMatrixPosition(aBones[bone], pose.translation);
                ConcatMatrixAfter(aBones[bone], aBones[figure::k_aJoints[bone].m_eParent]);
                MultiplyMatrices(aSkin[bone], m_pMesh->m_pSkin->m_aInverseBind[bone], aBones[bone]);
            }
            benchmark::DoNotOptimize(aSkin);
        }
    }

private:
    const std::array<gfx::Clip, 2> m_aClips = {figure::MakeWalk(), figure::MakeRun()};
    const gfx::Ref<gfx::Mesh> m_pMesh = figure::MakeBody(FigureMaker::GetLook(0));
    CKTimer m_Timer;
    CKAppConfig m_Config;
    CKGraphic m_Graphic;
    CSGRootNode m_Root;
    std::vector<Villager> m_aVillagers;
    u32 m_ui32Frames = 0;
};

void SkinnedCrowd(benchmark::State& a_rState)
{
    Crowd crowd;
    CountingBlender::s_ui32Poses = 0;
    u64 allocations = 0;
    MeasureRatio(
        a_rState, 2.0, [&] { allocations += CountAllocations([&] { crowd.Frame(); }); },
        [&] { crowd.PoseAllPlainly(); });
    const f64 poses = f64(CountingBlender::s_ui32Poses) / f64(a_rState.iterations() * k_ui32Figures);
    a_rState.counters["poses each"] = poses;
    a_rState.counters["allocations"] = f64(allocations);
    if (poses != 1.0 || allocations != 0)
        a_rState.SetLabel("WASTEFUL");
}
BENCHMARK(SkinnedCrowd)->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
