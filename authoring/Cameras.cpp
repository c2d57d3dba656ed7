#include "authoring/Cameras.h"

#include "camera/CKCamera.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTaskWay.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "camera/CKSrvCamera.h"
#include "render/CKSplineBase.h"
#include "render/curves/CKQuakeCpntUpdater.h"

CKCameraSector* AddFixedCamera(CKLevelDraft& a_rLevel, const CKVector3& a_vEye, const CKVector3& a_vLow,
                               const CKVector3& a_vHigh, f32 a_fBlendTime)
{
    auto* pCamera = a_rLevel.New<CKCamera>();
    pCamera->m_ui32Flags = CKCamera::k_WatchesTarget;
    pCamera->m_v3Eye = a_vEye;
    pCamera->m_v3TargetPoint = (a_vLow + a_vHigh) * 0.5f;
    pCamera->m_fBlendTime = a_fBlendTime;

    auto* pSector = a_rLevel.New<CKCameraSector>();
    pSector->m_Box = {a_vHigh, a_vLow};
    pSector->m_apCameras = {pCamera};
    a_rLevel.GetService<CKSrvCamera>()->m_apSectors.push_back(pSector);
    return pSector;
}

template <class Way>
static Way* MakeWay(CKLevelDraft& a_rLevel, const CKSplineBase& a_rCurve, f32 a_fHalfWidth, bool a_bRing)
{
    auto* pWay = a_rLevel.New<Way>();
    a_rLevel.m_Contents.m_apObjects.push_back(pWay);
    pWay->m_fHalfWidth = a_fHalfWidth;
    pWay->m_bRing = a_bRing;
    const u32 ui32Steps = std::max(u32(std::lround(a_rCurve.GetLength() / CKCameraWay::k_fSpacing)), 2u);
    for (u32 i = 0; i < ui32Steps + !a_bRing; ++i)
        pWay->m_avPoints.push_back(a_rCurve.GetPointAt(a_rCurve.GetLength() * f32(i) / f32(ui32Steps)));
    return pWay;
}

CKCameraWay* AddCameraWay(CKLevelDraft& a_rLevel, const CKSplineBase& a_rCurve, f32 a_fHalfWidth, bool a_bRing)
{
    return MakeWay<CKCameraWay>(a_rLevel, a_rCurve, a_fHalfWidth, a_bRing);
}

CKCameraTaskWay* AddCameraTaskWay(CKLevelDraft& a_rLevel, const CKSplineBase& a_rCurve, f32 a_fHalfWidth)
{
    return MakeWay<CKCameraTaskWay>(a_rLevel, a_rCurve, a_fHalfWidth, false);
}

CKQuakeCpnt* MakeShake(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fMetres, f32 a_fDegrees)
{
    auto* pQuake = a_rLevel.New<CKQuakeCpnt>();
    pQuake->m_fDuration = a_fSeconds;
    const auto addSwing = [&](f32 a_fFrequency, u32 a_ui32Channels)
    {
        auto* pCurve = a_rLevel.New<CKSinCurve2DCpnt>();
        pCurve->m_fDuration = a_fSeconds;
        pCurve->m_fFrequency = a_fFrequency;
        pCurve->m_fAmplitude = 1.0f;
        pCurve->m_FrequencyKeys.m_aKeys = {{0.0f, 1.0f}};
        pCurve->m_AmplitudeKeys.m_aKeys = {{0.0f, 1.0f}, {0.4f, 0.35f}, {1.0f, 0.0f}};
        pQuake->m_aEntries.push_back({pCurve, a_ui32Channels, {a_fMetres, a_fDegrees, 0.0f, 0.0f}});
    };
    constexpr u32 k_ui32Bob = 1 << 1;
    constexpr u32 k_ui32Nod = 1 << 3;
    constexpr u32 k_ui32Roll = 1 << 5;
    addSwing(7.0f, k_ui32Bob | k_ui32Nod);
    addSwing(4.0f, k_ui32Roll);
    return pQuake;
}

CKQuakeCameraLauncher* MakeJolt(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fStrength)
{
    auto* pLauncher = a_rLevel.New<CKQuakeCameraLauncher>();
    pLauncher->m_pQuake = a_rLevel.New<CKQuakeCpntUpdater>();
    pLauncher->m_pQuake->m_pQuake = MakeShake(a_rLevel, a_fSeconds, 0.08f, 1.5f);
    pLauncher->m_fFactor = a_fStrength;
    return pLauncher;
}
