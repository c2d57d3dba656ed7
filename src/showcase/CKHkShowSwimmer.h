#pragma once

// Swims in circles and leaves ripples while the camera's target stands on a plate.

#include "showcase/CKHkShowPlate.h"

class CKWaterWaveFxData;
class CKWaterWaveNodeFx;

class CKHkShowSwimmer : public CKClass<CKHkShowSwimmer, CKHkShowPlate, 2, 358>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;
    void OnLevelStop() override;

    CKWaterWaveFxData* m_pWake = nullptr;
    CKVector3 m_vMiddle;
    f32 m_fRadius = 1.0f;
    f32 m_fSpeed = 0.9f;

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;

private:
    CKWaterWaveNodeFx* m_pHeld = nullptr;
    f32 m_fHeading = 0.0f; // from the middle, in radians
};
