#include "render/curves/CKQuakeCpnt.h"

#include "core/CKClass.h"
#include "render/curves/CKQuakeCpntUpdater.h"

static const CKClassDescriptor<CKQuakeCpnt> s_Descriptor;

void CKQuakeCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration);
    a_rIo.CountedRecords<u32>(m_aEntries, [](CKBodyIo& a_rIo, CKQuakeEntry& a_rEntry)
                              { a_rIo.Fields(a_rEntry.m_pCurve, a_rEntry.m_ui32Channels, a_rEntry.m_afWeights); });
}

void CKQuakeCpnt::Start(CKQuakeCpntUpdater& a_rUpdater) const
{
    a_rUpdater.m_bActive = true;
    a_rUpdater.m_fTime = 0.0f;
    a_rUpdater.m_aCurveStates.assign(m_aEntries.size(), CKSinCurveState{true});
}

void CKQuakeCpnt::Stop(CKQuakeCpntUpdater& a_rUpdater) const
{
    a_rUpdater.m_bActive = false;
    a_rUpdater.m_fTime = 0.0f;
    a_rUpdater.m_aCurveStates.assign(m_aEntries.size(), CKSinCurveState());
}

void CKQuakeCpnt::Evaluate(CKQuakeChannels& a_rafChannels, f32 a_fTimeStep, CKQuakeCpntUpdater& a_rUpdater) const
{
    a_rafChannels = {};
    if (!a_rUpdater.m_bActive)
        return;
    a_rUpdater.m_fTime += a_fTimeStep;
    if (a_rUpdater.m_fTime >= m_fDuration)
    {
        Stop(a_rUpdater);
        return;
    }
    a_rUpdater.m_aCurveStates.resize(m_aEntries.size()); // a sector may have brought the entries since the start
    for (std::size_t i = 0; i < m_aEntries.size(); ++i)
    {
        const CKQuakeEntry& rEntry = m_aEntries[i];
        if (!rEntry.m_pCurve)
            continue;
        const f32 value = rEntry.m_pCurve->Evaluate(a_fTimeStep, a_rUpdater.m_aCurveStates[i]);
        for (std::size_t channel = 0; channel < a_rafChannels.size(); ++channel)
            if (rEntry.m_ui32Channels >> channel & 1)
                a_rafChannels[channel] += value * rEntry.m_afWeights[channel / 3];
    }
}
