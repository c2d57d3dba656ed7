// The players' fight gauges, and what they earn with knock-outs in a row.

#include "core/CKYellowPages.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceHola.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/hud/CKQ4InGameInterfaceRight.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CViewManager.h"

#include <algorithm>

CKQ4FightPanel* CKQ4GameManager::GetFightPanel(u32 a_ui32Player) const
{
    if (a_ui32Player == 0)
        return GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left);
    return GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
}

// In a contest players choose their heroes; in the adventure each hero has his side.
u32 CKQ4GameManager::GetPlayerOfHero(u8 a_ui8Hero) const
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    if (!pHeroes || !pHeroes->IsEventMode())
        return a_ui8Hero;
    if (a_ui8Hero == GetCharacter(0))
        return 0;
    return a_ui8Hero == GetCharacter(1) ? 1 : a_ui8Hero;
}

CKHeroAccess* CKQ4GameManager::GetHeroOfPlayer(u32 a_ui32Player) const
{
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    if (!pHeroes)
        return nullptr;
    return pHeroes->GetHero(GetHeroNumber(a_ui32Player));
}

// Where there are no heroes, somebody plays all the same.
bool CKQ4GameManager::IsDriven(u32 a_ui32Player) const
{
    const CKHeroAccess* pHero = GetHeroOfPlayer(a_ui32Player);
    return GetHeroGroup() ? pHero && pHero->IsControlled() && !pHero->IsSuspended() : a_ui32Player == 0;
}

bool CKQ4GameManager::IsFightOn() const
{
    const auto* pEnemies = CastTo<CKGrpQ4Enemy>(m_pEnemyGroup);
    return pEnemies && pEnemies->IsZoneAlert();
}

// --- Gauges

f32 CKQ4GameManager::GetFightGaugeMaximum() const
{
    return m_HudRules.GetGaugeMaximum(GetCurrentPlayer()->GetFightGaugeLevel());
}

f32 CKQ4GameManager::GetPlayerGauge(u8 a_ui8Hero) const
{
    const u32 ui32Player = GetPlayerOfHero(a_ui8Hero);
    return ui32Player < m_aFights.size() ? m_aFights[ui32Player].m_fGauge : 0.0f;
}

void CKQ4GameManager::SetPlayerHoldingFlag(u8 a_ui8Hero, bool a_bHolding)
{
    if (const u32 ui32Player = GetPlayerOfHero(a_ui8Hero); ui32Player < m_aFights.size())
        m_aFights[ui32Player].m_bHolding = a_bHolding;
}

void CKQ4GameManager::DrawFightGauge(u32 a_ui32Player)
{
    CKQ4FightPanel* pPanel = GetFightPanel(a_ui32Player);
    const f32 gauge = m_aFights[a_ui32Player].m_fGauge;
    if (const f32 full = m_HudRules.GetGaugeFullScale(); pPanel && !pPanel->IsGaugeLent() && full > 0.0f)
        pPanel->m_Gauge.SetFill(gauge / full, gauge <= m_HudRules.m_fGaugeLowThreshold);
}

void CKQ4GameManager::DrawGaugeRooms()
{
    const f32 full = m_HudRules.GetGaugeFullScale();
    for (u32 i = 0; i < m_aFights.size(); ++i)
        if (CKQ4FightPanel* pPanel = GetFightPanel(i); pPanel && !pPanel->IsGaugeLent() && full > 0.0f)
            pPanel->m_Gauge.SetRoom(GetFightGaugeMaximum() / full);
}

void CKQ4GameManager::UpdateFightGauge(u32 a_ui32Player, f32 a_fSeconds)
{
    CKFightScore& rFight = m_aFights[a_ui32Player];
    const f32 before = rFight.m_fGauge;
    if (rFight.m_bHolding)
        rFight.m_fGauge = std::max(rFight.m_fGauge - a_fSeconds, 0.0f);
    else
        m_HudRules.RefillGauge(rFight.m_fGauge, GetFightGaugeMaximum(), a_fSeconds);
    if (rFight.m_fGauge != before)
        DrawFightGauge(a_ui32Player);

    CKQ4FightPanel* pPanel = GetFightPanel(a_ui32Player);
    if (!pPanel || pPanel->IsGaugeLent())
        return;
    if ((rFight.m_bHolding || IsFightOn()) && IsDriven(a_ui32Player))
        pPanel->m_Gauge.Show();
    else if (!rFight.m_bHolding && m_fPanelShowTime <= 0.0f)
        pPanel->m_Gauge.Hide();
}

void CKQ4GameManager::StartFightGaugeUpgrade()
{
    CKQ4Player& rPlayer = *GetCurrentPlayer();
    rPlayer.m_ui8FightGaugeLevel =
        static_cast<u8>(std::min<u32>(rPlayer.GetFightGaugeLevel() + 1u, m_HudRules.m_ui8GaugeMaxLevel));
    KeepPanelsShown();
    bool bSeen = false;
    for (u32 i = static_cast<u32>(m_aFights.size()); i-- > 0;)
        if (CKQ4FightPanel* pPanel = GetFightPanel(i); pPanel && IsDriven(i))
        {
            pPanel->PopUpGauge();
            bSeen = true;
        }
    if (!bSeen)
        ShowRaisedFightGauge();
}

// --- Combos

void CKQ4GameManager::OnEnemyKnockedOut(u8 a_ui8Hero, const CKVector3& a_vWhere)
{
    const u32 ui32Player = GetPlayerOfHero(a_ui8Hero);
    if (ui32Player >= m_aFights.size())
        return;
    CKFightScore& rFight = m_aFights[ui32Player];
    if (!rFight.m_bHolding)
    {
        const f32 gain = f32(rFight.m_ui32Combo) * m_HudRules.m_fKnockOutGain;
        rFight.m_fGauge = std::min(rFight.m_fGauge + gain, GetFightGaugeMaximum());
        DrawFightGauge(ui32Player);
    }
    const CKGrpQ4Hero* pHeroes = GetHeroGroup();
    if (IsDriven(ui32Player) || (pHeroes && pHeroes->IsEventMode()))
        AddToCombo(ui32Player, a_vWhere);
}

void CKQ4GameManager::AddToCombo(u32 a_ui32Player, const CKVector3& a_vWhere)
{
    CKFightScore& rFight = m_aFights[a_ui32Player];
    rFight.m_fComboTime = m_HudRules.m_fComboWindow;
    ++rFight.m_ui32Combo;
    if (CKQ4FightPanel* pPanel = GetFightPanel(a_ui32Player))
        pPanel->ShowCombo(rFight.m_ui32Combo);
    CKVector2 vPlace;
    if (CParticlesNodeFx* pStars = m_HudRules.m_pKnockOutParticles;
        pStars && rFight.m_ui32Combo > 1 && Pages().m_pViewManager->ProjectToScreen(a_vWhere, vPlace, false))
        pStars->StartBurst({vPlace.x, 1.0f - vPlace.y, 0.0f});
    u32& rui32Best = GetCurrentPlayer()->m_ui32BestCombo;
    rui32Best = std::max(rui32Best, rFight.m_ui32Combo);
}

void CKQ4GameManager::UpdateCombo(u32 a_ui32Player, f32 a_fSeconds)
{
    CKFightScore& rFight = m_aFights[a_ui32Player];
    if (rFight.m_fComboTime <= 0.0f)
        return;
    rFight.m_fComboAge += a_fSeconds;
    rFight.m_fComboTime -= (rFight.m_fComboAge * m_HudRules.m_fComboWindowAcceleration + 1.0f) * a_fSeconds;
    CheerCombo(a_ui32Player);
    if (rFight.m_fComboTime <= 0.0f)
        EndCombo(a_ui32Player);
}

// At some numbers the crowd waves, and the hero drops something good.
void CKQ4GameManager::CheerCombo(u32 a_ui32Player)
{
    constexpr CKVector3 k_vToss = {0.0f, 4.0f, 0.0f};
    constexpr f32 k_fAboveHead = 0.5f;
    const auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right);
    CKFightScore& rFight = m_aFights[a_ui32Player];
    if (!pRight || rFight.m_ui32Cheered == rFight.m_ui32Combo)
        return;
    const auto milestone = std::ranges::find(pRight->m_aui32ComboMilestones, rFight.m_ui32Combo);
    if (milestone == pRight->m_aui32ComboMilestones.end())
        return;
    rFight.m_ui32Cheered = rFight.m_ui32Combo;
    const auto place = static_cast<u32>(milestone - pRight->m_aui32ComboMilestones.begin());
    if (auto* pCrowd = GetHud<CKQ4InGameInterfaceHola>(Display::k_Hola); pCrowd && place > 0)
        pCrowd->StartWave(place - 1);
    CKGrpQ4Hero* pHeroes = GetHeroGroup();
    const CKHeroAccess* pHero = GetHeroOfPlayer(a_ui32Player);
    if (pHero && !pHeroes->IsEventMode())
        pHeroes->DropBonus(CKGrpQ4Hero::Bonus::Combo,
                           pHero->GetPosition() + k_vWorldUp * (pHero->GetHeight() + k_fAboveHead), k_vToss);
}

void CKQ4GameManager::EndCombo(u32 a_ui32Player)
{
    CKFightScore& rFight = m_aFights[a_ui32Player];
    u32 reward = 0;
    if (const auto* pRight = GetHud<CKQ4InGameInterfaceRight>(Display::k_Right))
        for (std::size_t i = 0; i < pRight->m_aui32ComboMilestones.size(); ++i)
            if (const u32 least = pRight->m_aui32ComboMilestones[i]; least > 0 && least <= rFight.m_ui32Combo)
                reward = pRight->m_aui32ComboRewards[i];
    rFight = {.m_fGauge = rFight.m_fGauge, .m_bHolding = rFight.m_bHolding};
    if (const CKGrpQ4Hero* pHeroes = GetHeroGroup(); !pHeroes || !pHeroes->IsEventMode())
        AddMoney(reward, static_cast<u8>(a_ui32Player));
    if (CKQ4FightPanel* pPanel = GetFightPanel(a_ui32Player))
        pPanel->HideCombo();
}
