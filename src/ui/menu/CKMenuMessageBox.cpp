#include "ui/menu/CKMenuMessageBox.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CLocManager.h"
#include "game/CKCommonGameManager.h"
#include "render/COverlayStates.h"
#include "render/CViewManager.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CTextPart2d.h"
#include "ui/widgets/CWidget2dBase.h"

#include <ranges>

static const CKClassDescriptor<CKMenuMessageBox> s_Descriptor;

using Box = CFlashMessageBox2d;

namespace
{
struct Arrangement
{
    u8 m_ui8Out;
    u8 m_ui8Buttons;
    u32 m_aui32Captions[CKMenuMessageBox::k_ui8ButtonCount]; // program texts
};

// By type.
constexpr Arrangement k_aArrangements[] = {
    {CKMenuMessageBox::k_NoButton, 0, {2, 3, 3}},     {CKMenuMessageBox::k_OneButton, 1, {2, 3, 3}},
    {CKMenuMessageBox::k_TwoButtons, 2, {2, 3, 3}},   {CKMenuMessageBox::k_TwoButtons, 2, {0, 1, 3}},
    {CKMenuMessageBox::k_TwoButtons, 2, {5, 3, 3}},   {CKMenuMessageBox::k_ThreeButtons, 3, {0, 1, 3}},
    {CKMenuMessageBox::k_ThreeButtons, 3, {4, 5, 6}},
};

u8 GetPreselectedButton(u8 a_ui8Buttons, Box::Answer a_eAnswer)
{
    if (a_ui8Buttons == 2)
        return a_eAnswer == Box::k_Cancel || a_eAnswer == Box::k_No ? 1 : 0;
    if (a_ui8Buttons != 3)
        return 0;
    if (a_eAnswer == Box::k_Cancel || a_eAnswer == Box::k_Ignore)
        return 2;
    return a_eAnswer == Box::k_Retry || a_eAnswer == Box::k_No ? 1 : 0;
}

// The key that leaves a page says no, or cancels.
u8 GetBackButton(Box::Type a_eType)
{
    return a_eType == Box::k_AbortRetryIgnore ? CKMenuFocus::k_ui8None
                                              : static_cast<u8>(k_aArrangements[a_eType].m_ui8Buttons - 1);
}
} // namespace

CKMenuMessageBox::CKMenuMessageBox() : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount}) {}

void CKMenuMessageBox::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fAutoCloseDelay);
}

void CKMenuMessageBox::Open()
{
    Super::Open();
    for (CKInterfaceWidgetBase* pWidget : m_Widgets)
        if (auto* pButton = CastTo<CKInterfaceButton>(pWidget))
            pButton->m_bKeepCaption = true;
    m_bInputBlocked = true;
    m_Type.reset();
}

void CKMenuMessageBox::ShowBox(bool a_bAutoClose)
{
    Step(CKStatePhase::Enter, GetScreenId());
    m_fAutoCloseLeft = a_bAutoClose ? m_fAutoCloseDelay : 0.0f;
    if (a_bAutoClose)
        m_ui32Flags |= k_Deaf;
}

void CKMenuMessageBox::SetTexts(std::u16string_view a_sMessage, Box::Type a_eType)
{
    CWidget2dBase* pMessage = GetBoundObject<CWidget2dBase>(k_MessageText);
    if (CTextPart2d* pText = pMessage ? pMessage->GetText() : nullptr)
    {
        if (pText->GetString() != a_sMessage)
            pText->SetString(a_sMessage);
        pMessage->Show();
    }
    for (u8 i = 0; i < k_ui8ButtonCount; ++i)
    {
        const auto* pButton = CastTo<CKInterfaceButton>(GetWidget(i));
        CTextPart2d* pCaption = pButton && pButton->m_pTextWidget ? pButton->m_pTextWidget->GetText() : nullptr;
        const CKLocText* pText = Pages().m_pLocManager->GetText(k_aArrangements[a_eType].m_aui32Captions[i]);
        if (pCaption && pCaption->GetLocText() != pText)
            pCaption->SetLocText(pText);
    }
}

void CKMenuMessageBox::SetupBox(Box::Type a_eType, Box::Answer a_ePreselected)
{
    if (m_Type == a_eType)
        return;
    m_Type = a_eType;
    const Arrangement& rArrangement = k_aArrangements[a_eType];
    Send(rArrangement.m_ui8Out);
    for (u8 i = 0; i < k_ui8ButtonCount; ++i)
        if (CKInterfaceWidgetBase* pButton = GetWidget(i))
        {
            const bool bShown = i < rArrangement.m_ui8Buttons;
            bShown ? pButton->Show() : pButton->Hide();
            pButton->SetFlag(CKInterfaceWidgetBase::k_Skipped, !bShown);
            if (auto* pPushButton = CastTo<CKInterfaceButton>(pButton))
                pPushButton->m_ui8ShortcutAction =
                    i == GetBackButton(a_eType) ? u8(MenuAction::k_Back) : CKInterfaceButton::k_ui8NoShortcut;
        }
    m_Focus.MoveAll(GetPreselectedButton(rArrangement.m_ui8Buttons, a_ePreselected));
}

void CKMenuMessageBox::Tick(bool a_bInputBlocked)
{
    m_fAutoCloseLeft -= GetFrameTime();
    if (m_fAutoCloseLeft <= 0.0f)
        m_ui32Flags &= ~k_Deaf;
    m_bInputBlocked = a_bInputBlocked;
    if (HasButtons())
        Step(CKStatePhase::Update, GetScreenId());
}

void CKMenuMessageBox::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest || a_ui8State != CKInterfaceButton::k_Pressed || m_bInputBlocked || !HasButtons())
        return;
    SendMessage(*Pages().m_pManager2d->m_pMessageBox, Box::k_ui16ButtonPressed, u32(a_ui8Widget));
}

void CKMenuMessageBox::EndBox()
{
    if (m_pFlashUI)
    {
        m_pFlashUI->SetFlag(CKFlashUI::k_Paused, true);
        m_pFlashUI->HideHotSpots();
    }
    m_Type.reset();
}

void CKMenuMessageBox::Dismiss()
{
    EndBox();
    Shutdown();
}

void CKMenuMessageBox::DrawOver(u8 a_ui8BackdropAlpha, const CKTimer& a_rTimer)
{
    const CBlendFactors blended = GetBlendFactors(CDrawMode::Blended);
    DrawScreenQuad(blended, {0, 0, 0, a_ui8BackdropAlpha});
    const COverlayStates states(blended);
    m_pFlashUI->Render(a_rTimer);
    for (CKInterfaceWidgetBase* pWidget : m_Widgets | std::views::reverse)
        if (pWidget)
            pWidget->Render(a_rTimer);
    if (CWidget2dBase* pMessage = GetBoundObject<CWidget2dBase>(k_MessageText))
        pMessage->Render(a_rTimer);
    RenderPointers(a_rTimer);
}

void CKMenuMessageBox::RenderPointers(const CKTimer& a_rTimer)
{
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!HasButtons() || !pGame)
        return;
    for (CWidget2dBase* pPointer : pGame->m_Pointers.m_apPointers)
        if (pPointer)
            pPointer->Render(a_rTimer);
}
