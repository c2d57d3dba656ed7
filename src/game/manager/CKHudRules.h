#pragma once

// How the adventure's gauges, combos and counters behave in a level.

#include "platform/gfx/Texture.h"

#include <array>

class CKBodyIo;
class CParticlesNodeFx;

struct CKHudRules
{
    static constexpr std::size_t k_CharacterCount = 12;

    void TransferBody(CKBodyIo& a_rIo);

    // How much the gauges hold.
    f32 GetGaugeMaximum(u8 a_ui8Level) const { return f32(a_ui8Level) * m_fGaugeStep + m_fGaugeBase; }
    f32 GetGaugeFullScale() const { return GetGaugeMaximum(m_ui8GaugeMaxLevel); }
    f32 GetSpecialMaximum(u8 a_ui8Level) const;
    f32 GetSpecialFullScale() const { return GetSpecialMaximum(m_ui8SpecialMaxLevel); }

    bool RefillGauge(f32& a_rfGauge, f32 a_fMaximum, f32 a_fSeconds) const; // false: it is full

    // Times in seconds, rates a second.
    f32 m_fCoinMultiplierDuration = 0.0f;
    f32 m_fMoneyShowTime = 0.0f;
    f32 m_fComboWindow = 0.0f;
    f32 m_fComboWindowAcceleration = 0.0f; // it runs faster the longer the combo lasts
    u8 m_ui8StockMax = 0;
    f32 m_fStockShowDuration = 0.0f;
    f32 m_fPanelShowDuration = 0.0f;
    f32 m_fPanelHeightOffset = 0.0f; // of what floats over a hero
    f32 m_fPanelWidgetSpeed = 0.0f;  // in pictures
    f32 m_fGaugeFastFillLimit = 0.0f;
    f32 m_fGaugeBase = 0.0f; // the fight gauge holds this much, and a step more with each level
    f32 m_fGaugeStep = 0.0f;
    u8 m_ui8GaugeMaxLevel = 0;
    f32 m_fGaugeFastFillRate = 0.0f;
    f32 m_fGaugeSlowFillRate = 0.0f;
    f32 m_fKnockOutGain = 0.0f;
    f32 m_fGaugeLowThreshold = 0.0f;
    f32 m_fSpecialBase = 0.0f; // likewise
    f32 m_fSpecialStep = 0.0f;
    u8 m_ui8SpecialMaxLevel = 0;
    f32 m_fSpecialLowThreshold = 0.0f;
    CParticlesNodeFx* m_pKnockOutParticles = nullptr;
    std::array<gfx::Ref<gfx::Texture>, k_CharacterCount> m_apCharacterPortraits;
};
