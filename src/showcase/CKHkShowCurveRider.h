#pragma once

// Moves its node along a curve, facing the way it goes, and begins again at the end.

#include "engine/CKHkBase.h"

class CKSplineBase;

class CKHkShowCurveRider : public CKClass<CKHkShowCurveRider, CKHkBase, 2, 320>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override { MoveTo(0.0f); }
    void OnLevelRestart() override { OnLevelStart(); }
    void Update(const CKTimer& a_rTimer) override;

    CKSplineBase* m_pCurve = nullptr;
    f32 m_fSpeed = 0.0f;

private:
    void MoveTo(f32 a_fDistance);

    f32 m_fDistance = 0.0f;
};
