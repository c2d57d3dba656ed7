// The sample level: three valleys on a late afternoon.

#include "sample/places/Places.h"

#include "authoring/Curves.h"
#include "authoring/Lights.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Figure.h"
#include "sample/props/Furniture.h"
#include "sample/props/Particles.h"
#include "sample/props/ScreenEffects.h"
#include "sample/sound/Sounds.h"
#include "showcase/CKHkShowCurveRider.h"

void PutFence(Stage& a_rStage, std::span<const CKVector3> a_avCorners)
{
    constexpr f32 k_fLongestField = 2.6f;
    CKVector3 vPost = a_rStage.m_Land.Drop(a_avCorners.front());
    for (std::size_t i = 1; i < a_avCorners.size(); ++i)
    {
        const f32 fields = std::ceil(DistanceXZ(a_avCorners[i - 1], a_avCorners[i]) / k_fLongestField);
        for (f32 field = 1.0f; field <= fields; ++field)
        {
            const CKVector3 vNext =
                a_rStage.m_Land.Drop(MixVector3(a_avCorners[i - 1], a_avCorners[i], field / fields));
            a_rStage.Put(MakeFence(std::exchange(vPost, vNext), vNext));
        }
    }
    a_rStage.Put(MakeFence(vPost, vPost));
}

void PutRoadFence(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside)
{
    std::vector<CKVector3> avCorners;
    for (f32 along = a_fFrom; along <= a_fTo; along += 2.1f)
        avCorners.push_back(a_rStage.m_Land.m_Road.Beside(along, a_fAside).m_vPoint);
    PutFence(a_rStage, avCorners);
}

void PutFootpath(Stage& a_rStage, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fWidth = 1.4f;
    a_rStage.m_Ground.AddPatch({Place{(a_vFrom + a_vTo) * 0.5f}.Facing(a_vTo),
                                {k_fWidth, DistanceXZ(a_vFrom, a_vTo) + k_fWidth},
                                Rgb(0xCCAC7C),
                                k_fWidth * 0.5f});
}

CKVector3 PutLampPost(Stage& a_rStage, const Place& a_rPlace)
{
    return a_rStage.Put(MakeLampPost(), a_rPlace).ToWorld(k_vLampHook);
}

void AddCircler(Stage& a_rStage, Model a_Model, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed)
{
    const f32 r = a_fRadius;
    std::vector<CKVector3> avCorners;
    for (const CKVector3& v : {CKVector3{r, 0, 0}, {r, 0, r}, {-r, 0, r}, {-r, 0, -r}, {r, 0, -r}})
        avCorners.push_back(a_rMiddle.ToWorld(v));
    auto* pWay = a_rStage.m_rLevel.New<CKSpline4>();
    MakeRoundTrip(*pWay, avCorners, 0.95f * r);
    auto* pRider = a_rStage.m_rLevel.AddActor<CKHkShowCurveRider>();
    pRider->m_pNode = a_rStage.AddMovable(std::move(a_Model), *a_rStage.m_rLevel.m_pSceneRoot, a_rMiddle.At(r, 0));
    pRider->m_pCurve = pWay;
    pRider->m_fSpeed = a_fSpeed;
}

// Whoever moves is lit like the things that don't.
static void AddLights(SampleLevel& a_rLevel)
{
    ShineOnAll(a_rLevel, *a_rLevel.m_pSceneRoot);
    AddDaylight(a_rLevel, *a_rLevel.m_pSceneRoot, Daylight::k_vToSun, ToColour(Daylight::k_Sky),
                ToColour(Daylight::k_Sun * 0.8f));
}

static void AddValleys(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.AddLevel(1, "valleys");
    Stage stage(rLevel, a_rWorld.m_eDetail);
    FigureMaker figures(rLevel);
    Sounds sounds(a_rWorld, rLevel);
    ScreenEffects effects(rLevel);
    a_rWorld.AddStart(rLevel, stage.GetSectorNumber(k_Village), "village");
    for (auto pAdd : {AddVillage, AddFields, AddLakeside, AddWilds, AddTour})
        pAdd({stage, figures, sounds, effects});
    for (const CKVector3& vChimney : stage.m_avChimneys)
        AddChimneySmoke(rLevel, stage.GetRoot(vChimney + k_vUpwards * k_fSmokeHeight), vChimney);
    stage.Build();
    AddLights(rLevel);
    effects.AddSun(Daylight::k_vToSun);
    sounds.AddMusic(std::array{ComposeJig(), ComposeWaltz()});
}
static const Topic s_Topic(Topic::Places, AddValleys);
