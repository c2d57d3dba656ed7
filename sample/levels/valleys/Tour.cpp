// What shows the valleys: the heroes, the tour on which they go until somebody plays, and effects along the road.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "render/CKSpline4.h"
#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "showcase/CKHkShowQuakeSpot.h"
#include "showcase/CKHkShowScreenFx.h"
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
    const auto getSpot = [&](f32 a_fAlong) { return CKSphere{rLand.Drop(rRoad.At(a_fAlong)).m_vPoint, 3.0f}; };
    auto& raSpots = a_rShop.m_Effects.AddShow()->m_aSpots;
    raSpots[CKHkShowScreenFx::k_Blur] = getSpot(rRoad.GetPass(k_Fields) + 7.0f); // dizzy after the tremor
    raSpots[CKHkShowScreenFx::k_Ripple] = getSpot(rRoad.GetPass(k_Fields));
    raSpots[CKHkShowScreenFx::k_Tint] = getSpot(rRoad.FindAlong(k_Lakeside, -33)); // into the sun
    raSpots[CKHkShowScreenFx::k_Glow] = getSpot(rRoad.FindAlong(k_Fields, -27));   // out of the shade, towards the corn
}
} // namespace

void AddTour(Workshop& a_rShop)
{
    AddHeroes(a_rShop);
    AddTremor(a_rShop.m_Stage);
    AddScreenEffects(a_rShop);
}
