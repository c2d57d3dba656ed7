#pragma once

// Asks the player a question and waits for the answer, or shows a notice without buttons. Meanwhile picture, sound and
// input go on, and the game stands. Without a screen, as between two levels, the preselected answer holds at once, and
// messages go to standard error.

#include "core/CKBaseObject.h"

#include <optional>
#include <string_view>

class CKFlashUI;
class CKLocText;
class CKMenuMessageBox;

class CFlashMessageBox2d : public CKClass<CFlashMessageBox2d, CKBaseObject, 13, 52>
{
public:
    enum Type : u32
    {
        k_Notice,
        k_OneButton,
        k_OkCancel,
        k_YesNo,
        k_RetryCancel,
        k_YesNoCancel,
        k_AbortRetryIgnore,
    };
    enum Answer : u32
    {
        k_Ok = 0,
        k_Cancel = 1,
        k_Abort = 2,
        k_Retry = 3,
        k_Ignore = 4,
        k_Yes = 5,
        k_No = 6,
        k_ConditionMet = 8,
        k_NoAnswer = 10,
    };
    using Condition = bool (*)(); // true ends the wait
    static constexpr f32 k_fNoTimeLimit = -1.0f;
    static constexpr u16 k_ui16ButtonPressed = 0x2301; // from the screen, with the button's number

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    virtual bool CanAsk() const { return CanShow(); }

    // Wait for the answer; the preselected one holds after the time limit, in seconds.
    virtual Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected,
                                  Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit);
    Answer ShowMessage(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected,
                       Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit, bool a_bAutoClose = false);

    virtual void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames); // and returns at once
    virtual void FinishNotice(Condition a_pCondition);               // when it has been seen for a second
    void Hold();                                                     // keeps what is shown, and the keys for it
    virtual void Release();                                          // ends whatever is shown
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
