#pragma once

// The screen of the message box: a question and up to three buttons. The box steps and draws it, over everything else.

#include "ui/menu/CFlashMessageBox2d.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKMenuMessageBox : public CKClass<CKMenuMessageBox, CKMenuInterfaceBase, 12, 461>
{
public:
    enum Bound : u8
    {
        k_MessageText,
        k_BoundCount
    };
    enum Out : u8
    {
        k_NoButton = 2,
        k_OneButton,
        k_TwoButtons,
        k_ThreeButtons,
        k_OutCount
    };
    static constexpr u8 k_ui8ButtonCount = 3;

    CKMenuMessageBox();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Open() override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    void ShowBox(bool a_bAutoClose); // deaf for a moment, so that nobody answers by mistake
    void SetTexts(std::u16string_view a_sMessage, CFlashMessageBox2d::Type a_eType);
    void SetupBox(CFlashMessageBox2d::Type a_eType, CFlashMessageBox2d::Answer a_ePreselected);
    void Tick(bool a_bInputBlocked); // once a frame
    void EndBox();                   // hides what is shown
    void Dismiss();
    void DrawOver(u8 a_ui8BackdropAlpha, const CKTimer& a_rTimer);

    f32 m_fAutoCloseDelay = 0.0f;

private:
    bool HasButtons() const { return m_Type && *m_Type != CFlashMessageBox2d::k_Notice; }
    void RenderPointers(const CKTimer& a_rTimer);

    std::optional<CFlashMessageBox2d::Type> m_Type; // that is shown
    bool m_bInputBlocked = false;                   // presses give no answer
    f32 m_fAutoCloseLeft = 0.0f;
};
