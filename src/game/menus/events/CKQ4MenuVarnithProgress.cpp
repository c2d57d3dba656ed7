#include "game/menus/events/CKQ4MenuVarnithProgress.h"

#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/events/CKEventSeries.h"
#include "game/progress/CKQ4Player.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuVarnithProgress> s_Descriptor;

CKQ4MenuVarnithProgress::CKQ4MenuVarnithProgress()
    : CKClass({.m_ui8Screen = Screen::k_VarnithProgress,
               .m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount})
{
}

void CKQ4MenuVarnithProgress::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventSeries::Next next =
        CKEventSeries{rGame.GetCurrentPlayer()->m_ui16EventsUnlocked}.FindNext(rGame.m_ui8MenuEvent);
    m_ui8NextEvent = next.m_ui8Event;
    m_bFinished = rGame.IsSeries() && next.m_bFinished;
    WriteVerdict();
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        WritePlayer(player);
}

static std::string WriteNumber(bool a_bShown, i64 a_i64Number)
{
    return a_bShown ? std::to_string(a_i64Number) : std::string();
}

void CKQ4MenuVarnithProgress::WritePlayer(u32 a_ui32Player) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const u8 ui8Hero = rGame.IsInEventMode() ? rGame.GetCharacter(a_ui32Player) : u8(a_ui32Player);
    const auto& rapPortraits = rGame.m_HudRules.m_apCharacterPortraits;
    if (CBillboard2d* pPortrait = GetBoundObject<CBillboard2d>(k_Portrait + a_ui32Player))
        pPortrait->SetTexture(ui8Hero < rapPortraits.size() ? rapPortraits[ui8Hero] : gfx::Ref<gfx::Texture>());
    if (CText2d* pName = GetBoundObject<CText2d>(k_Name + a_ui32Player); pName && rGame.m_pCharacterNames)
        pName->SetLocText(rGame.m_pCharacterNames->GetText(ui8Hero));
    if (CKFlashText* pWins = GetText(k_WinsText + a_ui32Player))
        pWins->SetTextA(std::to_string(rGame.m_aui32Wins[a_ui32Player]));
    if (CKFlashText* pPoints = GetText(k_PointsText + a_ui32Player))
        pPoints->SetTextA(WriteNumber(rGame.IsSeries(), rGame.m_ai32Points[a_ui32Player]));
    if (CWidget2dBase* pSign = GetBoundObject<CWidget2dBase>(k_Points + a_ui32Player))
        rGame.IsSeries() ? pSign->Show() : pSign->Hide();
}

// Who has won as often as the other is told apart by his points, but only in a series. There is no tie at its end.
void CKQ4MenuVarnithProgress::WriteVerdict() const
{
    constexpr u32 k_ui32Ahead = 25, k_ui32Behind = 26, k_ui32Equal = 27;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const auto& rWins = rGame.m_aui32Wins;
    auto& rPoints = rGame.m_ai32Points;
    if (m_bFinished && rWins[0] == rWins[1] && rPoints[0] == rPoints[1])
        ++rPoints[0];
    const auto order = rWins[0] != rWins[1] || !rGame.IsSeries() ? rWins[0] <=> rWins[1] : rPoints[0] <=> rPoints[1];
    const auto write = [&](u32 a_ui32Player, bool a_bAhead)
    {
        if (CKFlashText* pVerdict = GetText(k_Verdict + a_ui32Player))
            pVerdict->SetLocText(rGame.GetText(order == 0 ? k_ui32Equal : a_bAhead ? k_ui32Ahead : k_ui32Behind));
    };
    write(0, order > 0);
    write(1, order < 0);
}

void CKQ4MenuVarnithProgress::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    constexpr u32 k_ui32AskRestart = 31;
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_GoOn)
        GoOn();
    else if (CKQ4GameManager& rGame = *CKQ4GameManager::Get();
             a_ui8Widget == k_StartAgain && rGame.Confirm(k_ui32AskRestart))
        rGame.RestartLevel();
}

// After a series, the level's scripts know what to do for whoever has won it.
void CKQ4MenuVarnithProgress::GoOn() const
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (m_bFinished)
    {
        const auto& rWins = rGame.m_aui32Wins;
        const auto& rPoints = rGame.m_ai32Points;
        const bool bFirstWins = rWins[0] > rWins[1] || (rWins[0] == rWins[1] && rPoints[0] >= rPoints[1]);
        rGame.SetFlag(bFirstWins ? CKQ4GameManager::k_ContestOver : CKQ4GameManager::k_SeriesOver, true);
        return rGame.RequestPhase(CKQ4GameManager::k_Play);
    }
    if (rGame.IsSeries())
    {
        rGame.m_ui8MenuEvent = rGame.m_ui8CurrentEvent = m_ui8NextEvent;
        rGame.SetEventPlace(m_ui8NextEvent);
    }
    rGame.StartEvent();
}
