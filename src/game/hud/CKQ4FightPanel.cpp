#include "game/hud/CKQ4FightPanel.h"

#include "game/CKQ4GameManager.h"
#include "game/hud/HudParts.h"

CKQ4FightPanel::CKQ4FightPanel(CKMenuCounts a_Counts, u8 a_ui8Player, const CKHudGauge::Parts& a_rGauge,
                               const Combo& a_rCombo)
    : CKMenuInterfaceBase(std::move(a_Counts)), m_Gauge(*this, a_rGauge), m_ui8Player(a_ui8Player), m_Combo(a_rCombo)
{
}

void CKQ4FightPanel::ResetFights()
{
    m_Gauge.Reset();
    m_bRaisePending = m_bGaugeLent = false;
}

void CKQ4FightPanel::PopUpGauge()
{
    if (m_Gauge.IsShown())
        return RaiseGauge();
    m_bRaisePending = true;
    m_Gauge.Show();
}

void CKQ4FightPanel::RaiseGauge()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.ShowRaisedFightGauge();
    const f32 full = rGame.m_HudRules.GetGaugeFullScale();
    if (full > 0.0f)
        m_Gauge.Sparkle((rGame.GetFightGaugeMaximum() - 0.5f * rGame.m_HudRules.m_fGaugeStep) / full);
}

void CKQ4FightPanel::ShowCombo(u32 a_ui32Count)
{
    WriteNumber(*this, m_Combo.m_ui8Text, a_ui32Count);
    Send(a_ui32Count == 1 ? m_Combo.m_ui8Show : m_Combo.m_ui8Changed);
}

void CKQ4FightPanel::UpdateFights(bool a_bGaugeIsThere)
{
    if (a_bGaugeIsThere && std::exchange(m_bRaisePending, false))
        RaiseGauge();
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const bool bInUse = rGame.m_aFights[m_ui8Player].m_bHolding || m_bGaugeLent;
    m_Gauge.Update(GetFrameTime(), rGame.GetHeroOfPlayer(m_ui8Player), bInUse);
}
