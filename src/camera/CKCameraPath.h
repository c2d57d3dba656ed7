#pragma once

// A camera that flies along a curve, for cinematics.

#include "camera/CKCameraTrackBase.h"

class CKSplineBase;

class CKCameraPath : public CKClass<CKCameraPath, CKCameraTrackBase, 7, 3>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Advance(CKSrvCamera& a_rService, const CKTimer& a_rTimer) override;
    CKCameraPose GetPose(const CKSrvCamera& a_rService) const override;
    bool IsTrackFinished() const override { return m_fProgress >= 1.0f; }
    void RestartTrack() override { m_fProgress = 0.0f; }

    CKSplineBase* m_pCurve = nullptr;
    f32 m_fSpeed = 0.0f;                    // in game time, like the actors that it shows
    CKSplineBase* m_pTargetCurve = nullptr; // ends with the first one. Null: the camera watches the service's target

private:
    f32 m_fProgress = 0.0f; // 0 to 1
};
