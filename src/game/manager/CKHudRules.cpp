#include "game/manager/CKHudRules.h"

#include "core/CKBodyIo.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/TextureIo.h"

#include <algorithm>

void CKHudRules::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fCoinMultiplierDuration, m_fMoneyShowTime, m_fComboWindow, m_fComboWindowAcceleration, m_ui8StockMax,
                 m_fStockShowDuration, m_fPanelShowDuration, m_fPanelHeightOffset, m_fPanelWidgetSpeed,
                 m_fGaugeFastFillLimit, m_fGaugeBase, m_fGaugeStep, m_ui8GaugeMaxLevel, m_fGaugeFastFillRate,
                 m_fGaugeSlowFillRate, m_fKnockOutGain, m_fGaugeLowThreshold, m_fSpecialBase, m_fSpecialStep,
                 m_ui8SpecialMaxLevel, m_fSpecialLowThreshold, m_pKnockOutParticles);
    a_rIo.Reversed(m_apCharacterPortraits);
}

f32 CKHudRules::GetSpecialMaximum(u8 a_ui8Level) const
{
    const u32 steps = a_ui8Level < 2 ? a_ui8Level : 2 * (a_ui8Level - 1);
    return m_fSpecialBase + f32(steps) * m_fSpecialStep;
}

// Fast at first, so that a hero isn't helpless for long.
bool CKHudRules::RefillGauge(f32& a_rfGauge, f32 a_fMaximum, f32 a_fSeconds) const
{
    const f32 fastLimit = std::min(m_fGaugeFastFillLimit, a_fMaximum);
    if (a_rfGauge >= a_fMaximum)
        return false;
    if (a_rfGauge < fastLimit)
        a_rfGauge = std::min(a_rfGauge + a_fSeconds * m_fGaugeFastFillRate, fastLimit);
    else
        a_rfGauge = std::min(a_rfGauge + a_fSeconds * m_fGaugeSlowFillRate, a_fMaximum);
    return true;
}
