#include "game/manager/CKHudRules.h"

#include "core/CKBodyIo.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/TextureIo.h"

void CKHudRules::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fCoinMultiplierDuration, m_fMoneyShowTime, m_fComboWindow, m_fComboWindowAcceleration, m_ui8StockMax,
                 m_fStockShowDuration, m_fPanelShowDuration, m_fPanelHeightOffset, m_fPanelWidgetSpeed,
                 m_fGaugeFastFillLimit, m_fGaugeBase, m_fGaugeStep, m_ui8GaugeMaxLevel, m_fGaugeFastFillRate,
                 m_fGaugeSlowFillRate, m_fKnockOutGain, m_fGaugeLowThreshold, m_fSpecialBase, m_fSpecialStep,
                 m_ui8SpecialMaxLevel, m_fSpecialLowThreshold, m_pKnockOutParticles);
    a_rIo.Reversed(m_apCharacterPortraits);
}
