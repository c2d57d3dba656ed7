#include "game/menus/events/CKQ4MenuVarnithProgress.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/PageParts.h"
#include "game/menus/records/RecordHolder.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

#include <bit>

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
    WriteCourse();
    constexpr u32 k_ui32AnotherRound = 39;
    if (const CKQ4GameManager& rGame = *CKQ4GameManager::Get(); !rGame.m_EventWay.GetSeries().IsOn())
        NameButton(*this, k_GoOn, rGame.WriteText(k_ui32AnotherRound));
}

// They follow each other.
static u32 GetPlayedEvents()
{
    const CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    return rWay.GetOpenEvents() & ((2u << rWay.GetEvent()) - 1);
}

void CKQ4MenuVarnithProgress::WritePlayer(u32 a_ui32Player) const
{
    constexpr u32 k_ui32Ahead = 25, k_ui32Behind = 26, k_ui32Equal = 27, k_ui32Wins = 49, k_ui32Points = 50;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventSeries& rSeries = rGame.m_EventWay.GetSeries();
    const u8 ui8Hero = rGame.GetHeroNumber(a_ui32Player);
    ShowPortrait(*this, k_Portrait + a_ui32Player, ui8Hero);
    if (CText2d* pName = GetBoundObject<CText2d>(k_Name + a_ui32Player); pName && rGame.m_pCharacterNames)
        pName->SetLocText(rGame.m_pCharacterNames->GetText(ui8Hero));
    const auto order = rSeries.Compare();
    const bool bAhead = a_ui32Player == 0 ? order > 0 : order < 0;
    if (CKFlashText* pVerdict = GetText(k_Verdict + a_ui32Player))
        pVerdict->SetLocText(rGame.GetText(order == 0 ? k_ui32Equal : bAhead ? k_ui32Ahead : k_ui32Behind));
    WriteCount(k_WinsText + a_ui32Player, k_ui32Wins, i32(rSeries.GetWins(a_ui32Player)));
    if (rSeries.IsOn())
        WriteCount(k_PointsText + a_ui32Player, k_ui32Points, rSeries.GetPoints(a_ui32Player));
    else if (CKFlashText* pPoints = GetText(k_PointsText + a_ui32Player))
        pPoints->SetText({});
}

void CKQ4MenuVarnithProgress::WriteCount(u32 a_ui32Out, u32 a_ui32Label, i32 a_i32Count) const
{
    const CKLocText* pLabel = CKQ4GameManager::Get()->GetText(a_ui32Label);
    const std::string sCount = std::to_string(a_i32Count);
    std::u16string sText = pLabel ? pLabel->m_sText : std::u16string();
    if (CKFlashText* pText = GetText(a_ui32Out))
        pText->SetText(sText.append(sCount.begin(), sCount.end()));
}

static void FillIn(std::u16string& a_rsText, std::u16string_view a_sName, std::u16string_view a_sValue)
{
    if (const std::size_t place = a_rsText.find(a_sName); place != a_rsText.npos)
        a_rsText.replace(place, a_sName.size(), a_sValue);
}

// Who has won a series is told at its feast, and once before that, if nobody can catch up any more.
void CKQ4MenuVarnithProgress::WriteCourse() const
{
    constexpr u32 k_ui32Played = 43, k_ui32AllPlayed = 54, k_ui32Decided = 84;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventWay& rWay = rGame.m_EventWay;
    CText2d* pCourse = GetBoundObject<CText2d>(k_Course);
    if (!pCourse)
        return;
    const u32 ui32All = rWay.GetOpenEvents();
    const u32 ui32Played = GetPlayedEvents(), ui32Left = u32(std::popcount(ui32All ^ ui32Played));
    const CKEventSeries& rSeries = rWay.GetSeries();
    const u32 ui32Text = ui32Left == 0                          ? k_ui32AllPlayed
                         : rSeries.HasJustBeenDecided(ui32Left) ? k_ui32Decided
                                                                : k_ui32Played;
    std::u16string sText = rSeries.IsOn() ? rGame.WriteText(ui32Text, rSeries.Compare() > 0 ? 0 : 1) : u"";
    for (const auto& [sName, ui32Events] : {std::pair{u"%PLAYED%", ui32Played}, {u"%ALL%", ui32All}})
        FillIn(sText, sName, std::u16string(1, static_cast<char16_t>(u'0' + std::popcount(ui32Events))));
    pCourse->SetString(sText);
}

void CKQ4MenuVarnithProgress::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    constexpr u32 k_ui32AskRepeat = 53;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_GoOn)
        CloseAndGoTo(rGame.m_EventWay.GoOn());
    else if (a_ui8Widget == k_StartAgain && rGame.Confirm(k_ui32AskRepeat))
        CloseAndGoTo(rGame.m_EventWay.PlayAgain());
    else if (a_ui8Widget == k_Leave)
        rGame.ReturnToStartLevel();
}
