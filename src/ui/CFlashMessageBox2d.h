#pragma once

// Asks the player a question, or shows a notice without buttons.

#include "core/CKBaseObject.h"

class CFlashMessageBox2d : public CKClass<CFlashMessageBox2d, CKBaseObject, 13, 52>
{
public:
    virtual void ShowNotice(u32 a_ui32TextId, bool a_bRunTwoFrames) {} // and returns at once
    virtual void Release() {}                                          // ends whatever is shown
};
