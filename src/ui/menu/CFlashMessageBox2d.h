#pragma once

// Asks the player a question and waits for the answer, or shows a notice without buttons. Meanwhile picture, sound and
// input go on, and the game stands. A box without a screen, as between two levels, answers what is preselected, and
// tells its message on standard error.

#include "core/CKBaseObject.h"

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

    // Wait for the answer; the preselected one holds after the time limit, in seconds.
    virtual Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected,
                                  Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit);
    Answer ShowMessage(std::u16string_view a_sText, Type a_eType, Answer a_ePreselected,
                       Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit, bool a_bAutoClose = false);

    virtual void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames) {} // and returns at once
    virtual void FinishNotice(Condition a_pCondition) {}               // when it has been seen for a second
    void Hold();                                                       // keeps what is shown, and the keys for it
    virtual void Release() {}                                          // ends whatever is shown
    bool IsShowing() const;

    void Render(const CKTimer& a_rTimer); // over everything else
    CKFlashUI* GetFlashUI() const;

    CKMenuMessageBox* m_pScreen = nullptr;
};
