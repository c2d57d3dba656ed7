#include "game/menus/records/CKQ4MenuRecord.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/StoryTurns.h"
#include "game/menus/PageParts.h"
#include "game/menus/records/RecordHolder.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKQ4MenuRecord> s_Descriptor;

CKQ4MenuRecord::CKQ4MenuRecord() : CKClass({.m_ui8Screen = Screen::k_Record, .m_ui32BoundObjects = k_BoundCount}) {}

u8 CKQ4MenuRecord::GetDefaultFocus(u32) const
{
    return CKQ4GameManager::Get()->m_EventWay.GetResults().AreShown() ? k_Back : k_Event;
}

void CKQ4MenuRecord::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        ShowRecords();
        if (IsSigned())
            BeginSigning();
    }
    else if (a_ePhase == CKStatePhase::Update && m_bTurnsOver && HasArrived(k_InClosed))
    {
        m_bTurnsOver = false;
        Step(CKStatePhase::Leave, Screen::k_Record);
        Step(CKStatePhase::Enter, Screen::k_Record);
    }
    else if (a_ePhase == CKStatePhase::Update && IsSigned() && !IsClosing())
        ReadLetters();
}

void CKQ4MenuRecord::OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget)
{
    auto* pEvent = CastTo<CKInterfaceButtonDouble>(&a_rWidget);
    if (!pEvent)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (std::exchange(m_bFromElsewhere, false))
        m_ui8Event = rGame.GetPhase() == CKQ4GameManager::k_FrontEnd ? u8(0) : rGame.m_EventWay.GetEvent();
    m_ui8Event = std::min(m_ui8Event, u8(CKQ4GameManager::k_ui32EventCount - 1));
    pEvent->m_ui8CurrentValue = m_ui8Event;
}

void CKQ4MenuRecord::ShowRecords() const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (u8 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
    {
        const CKQ4RecordTable::Entry& rRecord = rGame.GetCurrentPlayer()->m_Records.m_aRanks[rank][m_ui8Event];
        ShowPortrait(*this, k_FirstPortrait + rank, rRecord.m_ui8Character);
        ShowName(rank, rRecord.m_sName);
        if (CText2d* pScore = GetBoundObject<CText2d>(k_FirstScore + rank))
            pScore->SetStringA(std::to_string(rGame.GetEventScore(m_ui8Event, rRecord.m_afValues)));
    }
}

void CKQ4MenuRecord::ShowName(u32 a_ui32Rank, const std::u16string& a_rsName) const
{
    const auto* pHolder = CastTo<CKInterfaceButton>(GetWidget(u8(k_FirstHolder + a_ui32Rank)));
    if (CTextPart2d* pName = pHolder && pHolder->m_pTextWidget ? pHolder->m_pTextWidget->GetText() : nullptr)
        pName->SetString(a_rsName);
}

// --- After an event

bool CKQ4MenuRecord::IsSigned()
{
    const CKEventResults& rResults = CKQ4GameManager::Get()->m_EventWay.GetResults();
    return rResults.HasRecord(0) || rResults.HasRecord(1);
}

// Other events have to wait: in their place stands what is to be done. Whoever signs doesn't go back.
void CKQ4MenuRecord::BeginSigning()
{
    RecallLetters();
    constexpr u32 k_ui32GoOn = 52, k_ui32TypeName = 58;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    NameButton(*this, k_Back, rGame.WriteText(k_ui32GoOn));
    BeginName(rGame.m_EventWay.GetResults().HasRecord(0) ? 0 : 1);
    m_Focus.MoveAll(k_Back); // also after letters that were turned on their own page
    auto* pEvent = CastTo<CKInterfaceButtonDouble>(GetWidget(k_Event));
    if (!pEvent)
        return;
    pEvent->SetFlag(CKInterfaceWidgetBase::k_Skipped, true);
    if (CTextPart2d* pValue = pEvent->m_pValueWidget ? pEvent->m_pValueWidget->GetText() : nullptr)
        pValue->SetLocText(rGame.GetText(k_ui32TypeName));
    for (CWidget2dBase* pArrow : pEvent->m_apArrows)
        if (pArrow)
            pArrow->Hide();
}

void CKQ4MenuRecord::RecallLetters()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const std::optional<u32> turn = StoryTurns::Get(rGame);
    if (turn && !std::exchange(m_bRecalled, true))
        rGame.m_EventWay.SignRecord(0, m_asTurnLetters[*turn]);
}

void CKQ4MenuRecord::KeepLetters()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (const std::optional<u32> turn = StoryTurns::Get(rGame); turn && std::exchange(m_bRecalled, false))
        m_asTurnLetters[*turn] = rGame.m_EventWay.GetResults().GetSignature(0);
}

void CKQ4MenuRecord::BeginName(u32 a_ui32Player)
{
    m_ui32Signer = a_ui32Player;
    m_sTyped.reset();
    m_fBlink = 0.0f;
}

// Once the first player has typed his name, his friend may. False: everybody has.
bool CKQ4MenuRecord::PassOn()
{
    const CKEventResults& rResults = CKQ4GameManager::Get()->m_EventWay.GetResults();
    if (!IsSigned() || !m_sTyped || m_ui32Signer != 0 || !rResults.HasRecord(1))
        return false;
    ShowName(rResults.GetRank(0), rResults.GetSignature(0));
    BeginName(1);
    return true;
}

bool CKQ4MenuRecord::IsTyping() const
{
    return IsSigned() && IsLetterTyped();
}

// Whose name is due is pointed at: a cursor in it would look like a letter that is gone. Nobody stays without a name.
void CKQ4MenuRecord::ReadLetters()
{
    constexpr f32 k_fBlink = 0.4f;
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    const CKEventResults& rResults = rWay.GetResults();
    if (const char16_t cLetter = TakeTypedLetter())
    {
        m_Focus.MoveAll(k_Back);
        if (!m_sTyped)
            m_sTyped = cLetter == k_cErase ? rResults.GetSignature(m_ui32Signer) : u"";
        if (cLetter != k_cErase && m_sTyped->size() < CKQ4RecordTable::k_NameLength)
            *m_sTyped += cLetter;
        else if (cLetter == k_cErase && !m_sTyped->empty())
            m_sTyped->pop_back();
        if (!m_sTyped->empty())
            rWay.SignRecord(m_ui32Signer, *m_sTyped);
    }
    m_fBlink += GetFrameTime();
    std::u16string sName = m_sTyped.value_or(rResults.GetSignature(m_ui32Signer));
    if (std::fmod(m_fBlink, 2.0f * k_fBlink) < k_fBlink)
        sName = u"> " + sName + u" <";
    ShowName(rResults.GetRank(m_ui32Signer), sName);
}

void CKQ4MenuRecord::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_Event)
    {
        const auto* pEvent = CastTo<CKInterfaceButtonDouble>(GetWidget(k_Event));
        if (!pEvent || a_ui8State != CKInterfaceButtonDouble::k_Pressed || pEvent->m_ui8CurrentValue == m_ui8Event)
            return;
        m_ui8Event = pEvent->m_ui8CurrentValue;
        m_bTurnsOver = true;
        CloseAndGoTo(Screen::k_Record);
    }
    else if (a_ui8State == CKInterfaceButton::k_Pressed && a_ui8Widget == k_Back)
    {
        if (!PassOn())
            Leave();
    }
    else if (a_ui8State == CKInterfaceButton::k_Pressed)
        Choose(a_ui8Widget - k_FirstHolder);
}

// Whoever chooses his new record changes its letters.
void CKQ4MenuRecord::Choose(u32 a_ui32Rank)
{
    const CKEventResults& rResults = CKQ4GameManager::Get()->m_EventWay.GetResults();
    for (const u32 player : {0, 1})
        if (rResults.GetRank(player) == a_ui32Rank)
        {
            m_ui32Signer = player;
            return CloseAndGoTo(Screen::k_RecordName);
        }
    m_Row = a_ui32Rank;
    CloseAndGoTo(Screen::k_RecordInfo);
}

void CKQ4MenuRecord::Leave()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    m_bFromElsewhere = true;
    KeepLetters();
    if (rGame.GetPhase() == CKQ4GameManager::k_FrontEnd)
        CloseAndGoTo(Screen::k_Main_PC);
    else if (rGame.m_EventWay.GetResults().AreShown())
        CloseAndGoTo(rGame.m_EventWay.EndResult());
    else
        CloseAndGoTo(rGame.IsInEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory);
}

std::optional<CKQ4MenuRecord::Row> CKQ4MenuRecord::TakeRow()
{
    const std::optional<u32> rank = std::exchange(m_Row, std::nullopt);
    if (!rank)
        return std::nullopt;
    return Row{m_ui8Event, CKQ4GameManager::Get()->GetCurrentPlayer()->m_Records.m_aRanks[*rank][m_ui8Event]};
}
