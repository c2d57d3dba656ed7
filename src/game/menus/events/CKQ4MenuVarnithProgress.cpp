#include "game/menus/events/CKQ4MenuVarnithProgress.h"

#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/menus/records/RecordHolder.h"
#include "ui/movie/CKFlashText.h"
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
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        WritePlayer(player);
}

void CKQ4MenuVarnithProgress::WritePlayer(u32 a_ui32Player) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventSeries& rSeries = rGame.m_EventWay.GetSeries();
    const u8 ui8Hero = rGame.GetHeroNumber(a_ui32Player);
    ShowPortrait(*this, k_Portrait + a_ui32Player, ui8Hero);
    if (CText2d* pName = GetBoundObject<CText2d>(k_Name + a_ui32Player); pName && rGame.m_pCharacterNames)
        pName->SetLocText(rGame.m_pCharacterNames->GetText(ui8Hero));
    const auto order = rSeries.Compare();
    const bool bAhead = a_ui32Player == 0 ? order > 0 : order < 0;
    if (CKFlashText* pVerdict = GetText(k_Verdict + a_ui32Player))
        pVerdict->SetLocText(rGame.GetText(order == 0 ? GameText::Equal : bAhead ? GameText::Ahead : GameText::Behind));
    if (CKFlashText* pWins = GetText(k_WinsText + a_ui32Player))
        pWins->SetTextA(std::to_string(rSeries.GetWins(a_ui32Player)));
    if (CKFlashText* pPoints = GetText(k_PointsText + a_ui32Player))
        pPoints->SetTextA(rSeries.IsOn() ? std::to_string(rSeries.GetPoints(a_ui32Player)) : "");
    if (CWidget2dBase* pInSeries = GetBoundObject<CWidget2dBase>(k_InSeries + a_ui32Player))
        rSeries.IsOn() ? pInSeries->Show() : pInSeries->Hide();
}

void CKQ4MenuVarnithProgress::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_GoOn)
        CloseAndGoTo(rGame.m_EventWay.GoOn());
    else if (a_ui8Widget == k_StartAgain && rGame.Confirm(GameText::AskRestart))
        CloseAndGoTo(rGame.m_EventWay.PlayAgain());
    else if (a_ui8Widget == k_Leave)
        rGame.ReturnToStartLevel();
}
