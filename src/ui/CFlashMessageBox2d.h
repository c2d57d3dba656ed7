#pragma once

// Asks the player a question, or shows a notice without buttons. It has no screen yet: it answers with its first button
// at once, and tells messages on standard error.

#include "core/CKBaseObject.h"

class CKLocText;

class CFlashMessageBox2d : public CKClass<CFlashMessageBox2d, CKBaseObject, 13, 52>
{
public:
    enum Type : u32
    {
        k_OneButton = 1,
        k_YesNo = 3,
    };
    enum Answer : u32
    {
        k_Ok = 0,
        k_Yes = 5,
        k_No = 6,
    };
    using Condition = bool (*)(); // true ends the wait
    static constexpr f32 k_fNoTimeLimit = -1.0f;

    // Waits for the answer; the preselected one holds after the time limit.
    virtual Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected,
                                  Condition a_pCondition = nullptr, f32 a_fSeconds = k_fNoTimeLimit);

    virtual void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames) {} // and returns at once
    virtual void FinishNotice(Condition a_pCondition) {}               // when it has been seen for a second
    virtual void Release() {}                                          // ends whatever is shown
};
