// Cameras, and the curves that they travel on.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "camera/CKCameraBeacon.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraPath.h"
#include "camera/CKCameraSector.h"
#include "fuzz/SeedLevel.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "render/CKSpline4.h"
#include "render/CKSpline4L.h"
#include "showcase/CKHkShowCurveRider.h"
#include "showcase/CKHkShowQuakeSpot.h"

namespace
{
class CameraSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddCameras();
};
const SeedScene s_aScenes[] = {
    {"cameras", &CameraSeeds::AddCameras},
};

void CameraSeeds::AddCameras()
{
    auto* pLine = Add<CKLine>();
    pLine->SetPoints({{0, 0, 0}, {1, 0, 0}, {1, 0, 2}});
    auto* pChain = Add<CKSpline4L>();
    MakeChain(*pChain, *AddCurve(), 3);
    auto* pPath = Add<CKFlaggedPath>();
    pPath->m_pCurve = pLine;
    pPath->m_aFlagDistances = {0.0f, 3.0f};
    pPath->m_aFlagEvents.resize(2);
    pPath->m_RollKeys = {{0, 10.0f}, {1, -10.0f}};
    AddHero(*AddNode());

    auto* pRider = m_rLevel.AddActor<CKHkShowCurveRider>();
    pRider->m_pNode = AddNode();
    pRider->m_pCurve = AddCurve();
    pRider->m_fSpeed = 9.0f;

    auto* pTravel = Add<CKCameraPath>();
    pTravel->m_pCurve = pChain;
    pTravel->m_pTargetCurve = pLine;
    pTravel->m_fSpeed = 5.0f;
    AddFixedCamera(m_rLevel, {0, 3, 0}, k_All.minimum, k_All.maximum, 0.1f);
    CKCameraSector* pSector = AddFixedCamera(m_rLevel, {0, 3, 0}, {0.5f, -5, -5}, k_All.maximum, 0.1f);
    pSector->m_apCameras = {pTravel, Add<CKCameraFollow>()};
    ++pSector->m_ui8Priority;

    auto* pBeacon = m_rLevel.AddActor<CKCameraBeacon>();
    pBeacon->m_pNode = AddNode();
    pBeacon->m_ui8BeaconFlags = CKCameraBeacon::k_Active;
    pBeacon->m_fRadius = 10.0f;
    auto* pSpot = m_rLevel.AddActor<CKHkShowQuakeSpot>();
    pSpot->m_Place = {{}, 10.0f};
    pSpot->m_pLauncher = MakeJolt(m_rLevel, 0.3f, 1.0f);
}
} // namespace
