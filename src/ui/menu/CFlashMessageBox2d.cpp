#include "ui/menu/CFlashMessageBox2d.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLocText.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/CLocManager.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "platform/TimeSource.h"
#include "ui/menu/CKMenuMessageBox.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashUI.h"

#include <algorithm>
#include <cstdio>

static const CKClassDescriptor<CFlashMessageBox2d> s_Descriptor;

namespace
{
// Of Latin, Greek and Cyrillic letters.
std::string ToUtf8(std::u16string_view a_sText)
{
    std::string sBytes;
    for (const char16_t character : a_sText)
        if (character < 0x80)
            sBytes += static_cast<char>(character);
        else if (character < 0x800)
            sBytes += {static_cast<char>(0xC0 | character >> 6), static_cast<char>(0x80 | (character & 0x3F))};
        else
            sBytes += '?';
    return sBytes;
}

// By type and button.
CFlashMessageBox2d::Answer GetAnswer(CFlashMessageBox2d::Type a_eType, u8 a_ui8Button)
{
    using enum CFlashMessageBox2d::Answer;
    constexpr CFlashMessageBox2d::Answer k_aaAnswers[][CKMenuMessageBox::k_ui8ButtonCount] = {
        {k_NoAnswer, k_NoAnswer, k_NoAnswer}, {k_Ok, k_NoAnswer, k_NoAnswer},
        {k_Ok, k_Cancel, k_Cancel},           {k_Yes, k_No, k_No},
        {k_Retry, k_Cancel, k_Cancel},        {k_Yes, k_No, k_Cancel},
        {k_Abort, k_Retry, k_Ignore},
    };
    return k_aaAnswers[a_eType][a_ui8Button];
}

// The game's clock may stand, but players don't.
f64 GetSeconds()
{
    return static_cast<f64>(platform::GetTimeSource().GetNanoseconds()) * 1e-9;
}

// Other messages don't interrupt a notice.
bool RunNoticeFrame()
{
    CKTrcMessageQueue& rQueue = *Pages().m_pTrcMessageQueue;
    const bool bAllowed = rQueue.m_bAllowGroupB.exchange(false);
    const bool bMayContinue = Pages().m_pGameLoop->RunBlockedFrame();
    if (bAllowed)
        rQueue.m_bAllowGroupB = true;
    return bMayContinue;
}
} // namespace

void CFlashMessageBox2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pScreen);
}

void CFlashMessageBox2d::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level || !GetFlashUI())
        return;
    m_pScreen->EndBox();
    m_fBackdropAlpha = 0.0f;
}

i32 CFlashMessageBox2d::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_ui16ButtonPressed)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_Button = static_cast<u8>(a_rPayload.GetValue().m_ui32 % CKMenuMessageBox::k_ui8ButtonCount);
    Pages().m_pInput->ClearInputStates(); // the press goes no further
    return 0;
}

CKFlashUI* CFlashMessageBox2d::GetFlashUI() const
{
    return m_pScreen ? m_pScreen->GetFlashUI() : nullptr;
}

// Some moments have no screen: those between two levels, and all in a game without menus.
bool CFlashMessageBox2d::CanShow() const
{
    const CKFlashUI* pMovie = GetFlashUI();
    return pMovie && pMovie->IsLoaded() && IsA<CKCommonGameManager>(Pages().m_pGameManager);
}

CFlashMessageBox2d::Answer CFlashMessageBox2d::ShowLocMessage(const CKLocText* a_pText, Type a_eType,
                                                              Answer a_ePreselected, Condition a_pCondition,
                                                              f32 a_fSeconds)
{
    return ShowMessage(a_pText ? std::u16string_view(a_pText->m_sText) : std::u16string_view(), a_eType, a_ePreselected,
                       a_pCondition, a_fSeconds);
}

CFlashMessageBox2d::Answer CFlashMessageBox2d::ShowMessage(std::u16string_view a_sText, Type a_eType,
                                                           Answer a_ePreselected, Condition a_pCondition,
                                                           f32 a_fSeconds, bool a_bAutoClose)
{
    if (!CanShow())
    {
        std::fprintf(stderr, "%s\n", ToUtf8(a_sText).c_str());
        return a_ePreselected;
    }
    const std::u16string sText(a_sText); // a copy: the level's own texts change with the language
    Prepare(a_bAutoClose);
    Arrange(sText, a_eType, a_ePreselected);
    m_pScreen->Tick(true);
    ++m_ui32Depth;
    m_Button.reset();
    const std::optional<Answer> early = Wait(sText, a_eType, a_ePreselected, a_pCondition, a_fSeconds);
    if (--m_ui32Depth == 0)
        Finish();
    const std::optional<u8> button = std::exchange(m_Button, std::nullopt); // or it would answer the question around
    if (early)
        return *early;
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
        pGame->OnQuestionAnswered(*button);
    return GetAnswer(a_eType, *button);
}

// Answers what ends it without a button. The game may go on to ask something else meanwhile: this question comes back
// then.
std::optional<CFlashMessageBox2d::Answer> CFlashMessageBox2d::Wait(std::u16string_view a_sText, Type a_eType,
                                                                   Answer a_ePreselected, Condition a_pCondition,
                                                                   f32 a_fSeconds)
{
    const f64 start = GetSeconds();
    while (!m_Button)
    {
        if (!Pages().m_pGameLoop->RunBlockedFrame() || Pages().m_pTrcMessageQueue->CanDispatch() || !CanShow())
            return a_ePreselected;
        Arrange(a_sText, a_eType, a_ePreselected);
        m_NoticeStart.reset();
        m_pScreen->Tick(false);
        if (a_pCondition && a_pCondition())
            return k_ConditionMet;
        if (a_fSeconds != k_fNoTimeLimit && GetSeconds() - start >= a_fSeconds)
            return a_ePreselected;
    }
    return std::nullopt;
}

void CFlashMessageBox2d::Prepare(bool a_bAutoClose)
{
    Pages().m_pInput->EnableControlGroup(k_MenuControls, true);
    Pages().m_pFlashManager->m_bModal = true;
    m_pScreen->ShowBox(a_bAutoClose);
}

void CFlashMessageBox2d::Arrange(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected)
{
    Hold();
    m_pScreen->SetTexts(a_sText, a_eType);
    m_pScreen->SetupBox(a_eType, a_ePreselected);
}

void CFlashMessageBox2d::Finish()
{
    m_pScreen->Dismiss();
    Pages().m_pFlashManager->m_bModal = false;
}

void CFlashMessageBox2d::Hold()
{
    if (CKFlashUI* pMovie = GetFlashUI())
        pMovie->SetFlag(CKFlashUI::k_Paused, false);
    Pages().m_pFlashManager->m_bModal = true;
}

void CFlashMessageBox2d::Release()
{
    if (!GetFlashUI())
        return;
    m_pScreen->EndBox();
    Pages().m_pFlashManager->m_bModal = false;
}

bool CFlashMessageBox2d::IsShowing() const
{
    const CKFlashUI* pMovie = GetFlashUI();
    return pMovie && !pMovie->HasFlag(CKFlashUI::k_Paused);
}

void CFlashMessageBox2d::ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames)
{
    if (!CanShow())
        return;
    if (!GetFlashUI()->IsPlaying())
        Prepare(false);
    m_NoticeStart = GetSeconds();
    Arrange(Pages().m_pLocManager->GetText(a_ui32TextId)->m_sText, k_Notice, k_NoAnswer);
    for (u32 i = 0; a_bRunTwoFrames && i < 2; ++i)
        RunNoticeFrame();
}

void CFlashMessageBox2d::FinishNotice(Condition a_pCondition)
{
    constexpr f64 k_fNoticeTime = 1.0;
    if (!IsShowing() || !m_NoticeStart)
        return;
    while (GetSeconds() - *m_NoticeStart < k_fNoticeTime && RunNoticeFrame() && CanShow())
        if (a_pCondition && a_pCondition())
            break;
    m_NoticeStart.reset();
    Finish();
}

// The backdrop stays for a moment when the box goes, so that the next question finds it there.
void CFlashMessageBox2d::Render(const CKTimer& a_rTimer)
{
    constexpr f32 k_fBackdropAlpha = 225.0f;
    constexpr f32 k_fHoldTime = 0.25f;
    constexpr f32 k_fFadeSpeed = 900.0f;
    constexpr f32 k_fLongestStep = 0.1f;
    CKFlashUI* pMovie = GetFlashUI();
    if (!pMovie)
        return;
    const f32 step = a_rTimer.m_afFrameTime[CKTimer::k_RealTime];
    if (pMovie->IsPlaying() && IsShowing())
    {
        m_fBackdropAlpha = k_fBackdropAlpha;
        m_fBackdropHold = k_fHoldTime;
    }
    if (m_fBackdropAlpha <= 0.0f)
        return;
    pMovie->Update(a_rTimer);
    m_pScreen->DrawOver(static_cast<u8>(m_fBackdropAlpha), a_rTimer);
    m_fBackdropHold -= step;
    if (m_fBackdropHold <= 0.0f)
        m_fBackdropAlpha = std::max(m_fBackdropAlpha - std::min(step, k_fLongestStep) * k_fFadeSpeed, 0.0f);
}
