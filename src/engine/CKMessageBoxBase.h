#pragma once

// Asks the player a question and waits for the answer, or shows a notice without buttons: what the engine needs of the
// game's message box.

#include "core/CKBaseObject.h"

class CKLocText;

class CKMessageBoxBase : public CKBaseObject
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

    virtual bool CanAsk() const = 0;
    // Waits for the answer; the preselected one holds after the time limit, in seconds.
    virtual Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected,
                                  Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit) = 0;

    virtual void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames) = 0; // and returns at once
    virtual void FinishNotice(Condition a_pCondition) = 0;               // when it has been seen for a second
    virtual void Release() = 0;                                          // ends whatever is shown
};
