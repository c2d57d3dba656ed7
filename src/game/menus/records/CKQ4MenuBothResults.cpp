#include "game/menus/records/CKQ4MenuBothResults.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "game/menus/PageParts.h"
#include "game/menus/records/RecordHolder.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

#include <cmath>
#include <cstdlib>

static const CKClassDescriptor<CKQ4MenuBothResults> s_Descriptor;

CKQ4MenuBothResults::CKQ4MenuBothResults()
    : CKClass({.m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_FirstRow + CKQ4RecordTable::k_ui32MostCategories * k_CellCount})
{
}

void CKQ4MenuBothResults::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        WaitForHands(*this);
    if (a_ePhase != CKStatePhase::Enter)
        return;
    m_Focus.Lock(k_fSeesPage);
    Enter();
}

static void Write(CKFlashText* a_pText, const std::u16string& a_rsText)
{
    if (a_pText)
        a_pText->SetText(a_rsText);
}

static void Write(CKFlashText* a_pText, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text)
{
    if (a_pText && a_pTexts)
        a_pText->SetLocText(a_pTexts->GetText(a_ui32Text));
}

void CKQ4MenuBothResults::Enter() const
{
    constexpr u32 k_ui32Points = 50; // "Points: ", which is what all the rows tell
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    for (u32 text = k_WinnerText; text < m_OutMessages.size(); ++text)
        Write(GetText(text), {});
    for (const u32 player : {0, 1})
        WritePlayer(player);
    if (!rResults.HasValues())
        return;
    WriteWinner();
    const u8 ui8Event = rResults.GetEvent();
    const CKLocTextAccessor* pNames = rGame.m_Contests.m_apEventAttemptTexts[ui8Event];
    const CKLocText* pName = pNames ? pNames->GetText(0) : nullptr;
    Write(GetText(k_EventText), rGame.WriteText(k_ui32Points) + (pName ? pName->m_sText : std::u16string()));
    u32 rows = 0;
    for (u32 i = 0; i < CKQ4RecordTable::k_aui8CategoryCounts[ui8Event]; ++i)
        if (rGame.GetScoringWeight(ui8Event, i) > 0) // what is worth nothing is left out
            WriteRow(rows++, i);
}

void CKQ4MenuBothResults::WriteWinner() const
{
    constexpr u32 k_ui32Equal = 27, k_ui32Wins = 51;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    const std::array<i32, 2>& raiScores = rResults.GetScores();
    if (rResults.GetWhose() == CKEventResults::Whose::Friends)
        Write(GetText(k_WinnerText), rGame.WriteText(StoryTurns::k_ui32BothWin));
    else if (raiScores[0] == raiScores[1])
        Write(GetText(k_WinnerText), rGame.m_pConfirmAccessor, k_ui32Equal);
    else
        Write(GetText(k_WinnerText), rGame.WriteText(k_ui32Wins, raiScores[0] > raiScores[1] ? 0 : 1));
}

void CKQ4MenuBothResults::WritePlayer(u32 a_ui32Player) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    const bool bChanged = StoryTurns::Get(rGame) == 1u; // and each stays on his own side
    const u8 ui8Hero = rResults.GetEntry(bChanged ? 1 - a_ui32Player : a_ui32Player).m_ui8Character;
    ShowPortrait(*this, k_FirstPortrait + a_ui32Player, ui8Hero);
    if (CText2d* pName = GetBoundObject<CText2d>(k_FirstName + a_ui32Player); pName && rGame.m_pCharacterNames)
        pName->SetLocText(rGame.m_pCharacterNames->GetText(ui8Hero));
    if (CKFlashText* pScore = GetText(k_FirstScore + a_ui32Player))
        pScore->SetTextA(rResults.HasValues() ? std::to_string(rResults.GetScores()[a_ui32Player]) : "---");
}

void CKQ4MenuBothResults::WriteRow(u32 a_ui32Row, u32 a_ui32Category) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    const u8 ui8Event = rResults.GetEvent();
    const u32 ui32First = k_FirstRow + a_ui32Row * k_CellCount;
    const CKLocTextAccessor* pLabels = rGame.m_Contests.m_apCategoryNames[ui8Event];
    const CKLocText* pLabel = pLabels ? pLabels->GetText(a_ui32Category) : nullptr;
    const f32 weight = f32(rGame.GetScoringWeight(ui8Event, a_ui32Category));
    Write(GetText(ui32First + k_Label), pLabel ? pLabel->m_sText : std::u16string());
    for (const u32 player : {0, 1})
        if (CKFlashText* pPoints = GetText(ui32First + k_FirstPoints + player))
        {
            const f32 value = rResults.GetEntry(player).m_afValues[a_ui32Category];
            const f32 shown =
                std::strtof(CKQ4RecordTable::WriteValue(ui8Event, a_ui32Category, value).c_str(), nullptr);
            pPoints->SetTextA(std::to_string(std::lrint(shown * weight)));
        }
}

void CKQ4MenuBothResults::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_GoOn && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        CloseAndGoTo(CKQ4GameManager::Get()->m_EventWay.EndResult());
}
