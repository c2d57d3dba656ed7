// What shows the valleys: the heroes, the tour on which they go until somebody plays, and effects along the road.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKHDRFx.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "showcase/CKHkShowQuakeSpot.h"
#include "showcase/CKHkShowTour.h"

namespace
{
void AddHeroes(Workshop& a_rShop)
{
    constexpr f32 k_fAboveBumps = 0.5f;
    SampleLevel& rLevel = a_rShop.m_Stage.m_rLevel;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    a_rShop.AddHeroes(GetRoad().At(GetRoad().FindAlong(k_Village, -19)));

    auto* pWay = rLevel.New<CKSpline4>();
    std::vector<CKVector3> avControlPoints;
    for (const CKVector3& vPoint : GetRoad().m_avControlPoints)
        avControlPoints.push_back(rLand.Drop(vPoint) + k_vUpwards * k_fAboveBumps);
    MakeCurve(*pWay, avControlPoints, 1024);
    rLevel.AddActor<CKHkShowTour>()->m_pWay = pWay;
}

// The ground trembles in the gorge.
void AddTremor(Stage& a_rStage)
{
    const Road& rRoad = GetRoad();
    auto* pSpot = a_rStage.m_rLevel.AddActor<CKHkShowQuakeSpot>();
    pSpot->m_Place = {a_rStage.m_Land.Drop(rRoad.At(rRoad.GetPass(k_Fields))).m_vPoint, 3.0f};
    pSpot->m_pLauncher = MakeJolt(a_rStage.m_rLevel, 1.2f, 1.0f);
}

// Each of them where it suits the view.
void AddScreenEffects(Workshop& a_rShop)
{
    const Land& rLand = a_rShop.m_Stage.m_Land;
    const Road& rRoad = GetRoad();
    ScreenEffects& rEffects = a_rShop.m_Effects;
    const auto getSpot = [&](f32 a_fAlong, f32 a_fRadius) {
        return CKSphere{rLand.Drop(rRoad.At(a_fAlong)).m_vPoint, a_fRadius};
    };
    constexpr f32 k_fMoment = 3.0f; // metres
    constexpr f32 k_fStretch = 15.0f;
    constexpr f32 k_fFade = 2.5f;
    const f32 gorge = rRoad.GetPass(k_Fields);
    rEffects.SendOnEntering(getSpot(gorge, k_fMoment), *rEffects.AddRipple(), CKFxDataBase::k_MsgPlay);
    rEffects.SendOnEntering(getSpot(gorge + 7.0f, k_fMoment), *rEffects.AddDizziness(), CKFxDataBase::k_MsgPlay);

    const CKSphere intoTheSun = getSpot(rRoad.FindAlong(k_Lakeside, -33), k_fStretch);
    CKFxDataBase& rEvening = *rEffects.AddFilter({255, 160, 50, 24}, k_fFade);
    rEffects.SendOnEntering(intoTheSun, rEvening, CKFxDataBase::k_MsgPlay);
    rEffects.SendOnLeaving(intoTheSun, rEvening, CKFilterFxData::k_MsgFadeOut, k_fFade);

    const CKSphere outOfTheShade = getSpot(rRoad.FindAlong(k_Fields, -27), k_fStretch);
    CKFxDataBase& rSunshine = *rEffects.AddGlow({255, 226, 170, 255}, 0.35f);
    rEffects.SendOnEntering(outOfTheShade, rSunshine, CKHDRFxData::k_MsgPush, k_fFade);
    rEffects.SendOnLeaving(outOfTheShade, rSunshine, CKHDRFxData::k_MsgRemove, k_fFade);
}
} // namespace

void AddTour(Workshop& a_rShop)
{
    AddHeroes(a_rShop);
    AddTremor(a_rShop.m_Stage);
    AddScreenEffects(a_rShop);
}
