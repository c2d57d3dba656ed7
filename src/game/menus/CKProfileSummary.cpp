#include "game/menus/CKProfileSummary.h"

#include "core/CKText.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameState.h"
#include "engine/CKGameStructureBase.h"
#include "game/progress/CKQ4Player.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CText2d.h"

#include <array>

void CKProfileSummary::WriteLine(Line a_eLine, const char* a_szFormat, ...) const
{
    CText2d* pText = m_rPage.GetBoundObject<CText2d>(a_eLine);
    if (!pText)
        return;
    std::array<char, 64> acText;
    va_list arguments;
    va_start(arguments, a_szFormat);
    VFormatBounded(acText, a_szFormat, arguments);
    va_end(arguments);
    pText->SetStringA(acText.data());
}

void CKProfileSummary::Clear() const
{
    for (u8 line = 0; line < k_LineCount; ++line)
        WriteLine(Line(line), "---");
}

void CKProfileSummary::Write(const CKQ4Player& a_rPlayer) const
{
    const u32 seconds = static_cast<u32>(a_rPlayer.m_fPlayTime);
    const CKQ4Player::BirdCounts birds = a_rPlayer.GetCageBirdCounts();
    WriteLine(k_PlayTime, "%u h %u min %u s", seconds / 3600, seconds / 60 % 60, seconds % 60);
    WriteLine(k_Money, "%u", a_rPlayer.m_ui32Money);
    WriteLine(k_Enemies, "%u", a_rPlayer.m_ui32EnemyTally);
    WriteLine(k_Birds, "%u / %u ", birds.m_ui32Freed, birds.m_ui32Total);
    WriteLine(k_BestCombo, "%u", a_rPlayer.m_ui32BestCombo);
    WriteLine(k_FightGauge, "%u", a_rPlayer.GetFightGaugeLevel());
    WriteLine(k_SpecialItems, "%u", a_rPlayer.GetSpecialGaugeLevel());
    WriteLine(k_Health, "%u", a_rPlayer.m_ui8HealthMax);
    WriteLine(k_Coins, "%u", a_rPlayer.m_ui32CoinsCollected);
}

// Where the game goes on.
void CKProfileSummary::WritePlace(const CKQ4Player& a_rPlayer) const
{
    CText2d* pText = m_rPage.GetBoundObject<CText2d>(k_Place);
    const CKGameState* pState = a_rPlayer.m_pProfileData;
    if (!pText || !pState)
        return;
    const CKGameSpawnPoint* pPlace = pState->m_pSpawnPoint;
    if (!pPlace && pState->m_pOwner)
        pPlace = pState->m_pOwner->GetFirstPlace();
    if (pPlace && pPlace->m_pTitle)
        pText->SetLocText(pPlace->m_pTitle);
    else
        pText->SetString(u"Erreur : Pas de nom associ\u00E9");
}

void CKProfileSummary::WriteCompletion(u32 a_ui32Done, u32 a_ui32Total) const
{
    WriteLine(k_Completion, "%.0f/100",
              a_ui32Total != 0 ? static_cast<f64>(a_ui32Done) * 100.0 / static_cast<f64>(a_ui32Total) : 0.0);
}
