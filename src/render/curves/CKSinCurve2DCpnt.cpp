#include "render/curves/CKSinCurve2DCpnt.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSinCurve2DCpnt> s_Descriptor;

void CKSinCurve2DCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fDuration, m_fFrequency, m_fAmplitude, m_FrequencyKeys, m_AmplitudeKeys);
}

f32 CKSinCurve2DCpnt::Evaluate(f32 a_fTimeStep, CKSinCurveState& a_rState) const
{
    if (!a_rState.m_bActive)
        return a_rState.m_fValue;
    a_rState.m_fTime += a_fTimeStep;
    if (a_rState.m_fTime >= m_fDuration)
    {
        StopState(a_rState);
        return 0.0f;
    }
    const f32 progress = a_rState.m_fTime / m_fDuration;
    a_rState.m_fPhase += m_FrequencyKeys.Evaluate(progress) * m_fFrequency * a_fTimeStep * k_fTwoPi;
    a_rState.m_fValue = std::sin(a_rState.m_fPhase) * m_AmplitudeKeys.Evaluate(progress) * m_fAmplitude;
    return a_rState.m_fValue;
}
