#pragma once

// An oscillation that lasts for a while, faster and wider or less so as it goes on.

#include "core/CKCpntBase.h"
#include "render/curves/CKKeyArray.h"

// Where somebody is on the curve.
struct CKSinCurveState
{
    bool m_bActive = false;
    f32 m_fTime = 0.0f;
    f32 m_fPhase = 0.0f; // radians
    f32 m_fValue = 0.0f;
};

class CKSinCurve2DCpnt : public CKClass<CKSinCurve2DCpnt, CKCpntBase, 6, 34>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    static void StartState(CKSinCurveState& a_rState) { a_rState = {true}; }
    static void StopState(CKSinCurveState& a_rState) { a_rState = {}; }
    f32 Evaluate(f32 a_fTimeStep, CKSinCurveState& a_rState) const; // stops it at the curve's end

    f32 m_fDuration = 0.0f;
    f32 m_fFrequency = 0.0f; // turns per second
    f32 m_fAmplitude = 0.0f;
    CKKeyArray m_FrequencyKeys; // factors, over the share of the duration that has passed
    CKKeyArray m_AmplitudeKeys;
};
