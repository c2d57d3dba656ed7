#include "authoring/Cameras.h"

#include "camera/CKCamera.h"
#include "camera/CKCameraSector.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "camera/CKSrvCamera.h"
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

CKQuakeCameraLauncher* MakeJolt(CKLevelDraft& a_rLevel, f32 a_fSeconds, f32 a_fStrength)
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
        pQuake->m_aEntries.push_back({pCurve, a_ui32Channels, {0.08f, 1.5f, 0.0f, 0.0f}}); // metres, degrees
    };
    constexpr u32 k_ui32Bob = 1 << 1;
    constexpr u32 k_ui32Nod = 1 << 3;
    constexpr u32 k_ui32Roll = 1 << 5;
    addSwing(7.0f, k_ui32Bob | k_ui32Nod);
    addSwing(4.0f, k_ui32Roll);

    auto* pLauncher = a_rLevel.New<CKQuakeCameraLauncher>();
    pLauncher->m_pQuake = a_rLevel.New<CKQuakeCpntUpdater>();
    pLauncher->m_pQuake->m_pQuake = pQuake;
    pLauncher->m_fFactor = a_fStrength;
    return pLauncher;
}
