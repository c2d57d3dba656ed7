// The runner who takes the view round the valleys, until a player takes him over.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "render/CSGRootNode.h"
#include "sample/figures/Figure.h"
#include "sample/places/Places.h"
#include "sample/props/ScreenEffects.h"
#include "showcase/CKHkShowQuakeSpot.h"
#include "showcase/CKHkShowScreenFx.h"
#include "showcase/CKHkShowSteered.h"

namespace
{
const CKCameraLens k_Lens = {.m_fFieldOfView = 66.0f,
                             .m_fFarPlane = 750.0f,
                             .m_Fog = {.m_Color = ToColour(Daylight::k_Haze), .m_fDensity = 0.003f}};

// It looks over his head, so that the picture has a sky.
void AddFollowCamera(SampleLevel& a_rLevel)
{
    auto* pCamera = a_rLevel.New<CKCameraFollow>();
    pCamera->m_fDistance = 6.0f;
    pCamera->m_fHeight = 2.5f;
    pCamera->m_fLookHeight = 2.2f;
    pCamera->m_fBlendTime = 2.0f;
    pCamera->m_Lens = k_Lens;
    a_rLevel.GetService<CKSrvCamera>()->m_apCameras = {pCamera};
}

void AddRunner(const Workshop& a_rShop)
{
    constexpr f32 k_fAboveBumps = 0.5f;
    SampleLevel& rLevel = a_rShop.m_rStage.m_rLevel;
    const Land& rLand = a_rShop.m_rStage.m_Land;
    const Place start = rLand.Drop(rLand.m_Road.At(rLand.m_Road.FindAlong(k_Village, -19)));
    auto* pWay = rLevel.New<CKSpline4>();
    std::vector<CKVector3> avControlPoints;
    for (const CKVector3& vPoint : rLand.m_Road.m_avControlPoints)
        avControlPoints.push_back(rLand.Drop(vPoint) + k_vUpwards * k_fAboveBumps);
    MakeCurve(*pWay, avControlPoints, 1024);

    auto* pRunner = rLevel.AddActor<CKHkShowSteered>();
    pRunner->m_pNode = a_rShop.m_rFigures.Add(*rLevel.m_pSceneRoot, start.m_vPoint, FigureMaker::GetLook(0));
    pRunner->m_pNode->SetRotation(k_vUpwards, start.m_fHeading);
    pRunner->m_vStart = start.m_vPoint;
    pRunner->m_pTour = pWay;
    pRunner->m_bLeadsView = true;
}

// The ground trembles in the gorge.
void AddTremor(Stage& a_rStage)
{
    const Road& rRoad = a_rStage.m_Land.m_Road;
    auto* pSpot = a_rStage.m_rLevel.AddActor<CKHkShowQuakeSpot>();
    pSpot->m_Place = {a_rStage.m_Land.Drop(rRoad.At(rRoad.GetPass(k_Fields))).m_vPoint, 3.0f};
    pSpot->m_pLauncher = MakeJolt(a_rStage.m_rLevel, 1.2f, 1.0f);
}

// Each of them where it suits the view.
void AddScreenEffects(const Workshop& a_rShop)
{
    const Land& rLand = a_rShop.m_rStage.m_Land;
    const Road& rRoad = rLand.m_Road;
    const auto getSpot = [&](f32 a_fAlong) { return CKSphere{rLand.Drop(rRoad.At(a_fAlong)).m_vPoint, 3.0f}; };
    auto& raSpots = a_rShop.m_rEffects.AddShow()->m_aSpots;
    raSpots[CKHkShowScreenFx::k_Blur] = getSpot(rRoad.GetPass(k_Fields) + 7.0f); // dizzy after the tremor
    raSpots[CKHkShowScreenFx::k_Ripple] = getSpot(rRoad.GetPass(k_Fields));
    raSpots[CKHkShowScreenFx::k_Tint] = getSpot(rRoad.FindAlong(k_Lakeside, -33)); // into the sun
    raSpots[CKHkShowScreenFx::k_Glow] = getSpot(rRoad.FindAlong(k_Fields, -27));   // out of the shade, towards the corn
}
} // namespace

CKCameraTrackBase* AddRoadCamera(Stage& a_rStage, const CKVector3& a_vEye, f32 a_fAlong, f32 a_fRadius)
{
    CKBox box;
    SetBoxFromCentre(box, a_rStage.m_Land.Drop(a_rStage.m_Land.m_Road.At(a_fAlong)).m_vPoint,
                     {a_fRadius, 5.0f, a_fRadius});
    CKCameraTrackBase* pCamera =
        AddFixedCamera(a_rStage.m_rLevel, a_vEye, box.minimum, box.maximum, 2.0f)->m_apCameras.front();
    pCamera->m_Lens = k_Lens;
    return pCamera;
}

void AddTour(const Workshop& a_rShop)
{
    AddFollowCamera(a_rShop.m_rStage.m_rLevel);
    AddRunner(a_rShop);
    AddTremor(a_rShop.m_rStage);
    AddScreenEffects(a_rShop);
}
