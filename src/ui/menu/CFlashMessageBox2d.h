#pragma once

// Asks the player a question and waits for the answer, or shows a notice without buttons. Meanwhile picture, sound and
// input go on, and the game stands. Without a screen, as between two levels, the preselected answer holds at once, and
// messages go to standard error.

#include "engine/CKMessageBoxBase.h"

#include <optional>
#include <string_view>

class CKFlashUI;
class CKMenuMessageBox;

class CFlashMessageBox2d : public CKClass<CFlashMessageBox2d, CKMessageBoxBase, 13, 52>
{
public:
    static constexpr u16 k_ui16ButtonPressed = 0x2301; // from the screen, with the button's number

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    bool CanAsk() const override { return CanShow(); }
    Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected,
                          Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit) override;
    Answer ShowMessage(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected,
                       Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit, bool a_bAutoClose = false);

    void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames) override;
    void FinishNotice(Condition a_pCondition) override;
    void Hold(); // keeps what is shown, and the keys for it
    void Release() override;
    bool IsShowing() const;

    void Render(const CKTimer& a_rTimer); // over everything else
    CKFlashUI* GetFlashUI() const;

    CKMenuMessageBox* m_pScreen = nullptr;

private:
    bool CanShow() const;
    void Prepare(bool a_bAutoClose);
    void Arrange(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected);
    std::optional<Answer> Wait(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected, Condition a_pCondition,
                               f32 a_fSeconds);
    void Finish();

    std::optional<u8> m_Button;       // that has been pressed
    u32 m_ui32Depth = 0;              // questions that wait for an answer, one inside the other
    std::optional<f64> m_NoticeStart; // of the last notice, in seconds
    f32 m_fBackdropAlpha = 0.0f;
    f32 m_fBackdropHold = 0.0f; // until it begins to fade
};
