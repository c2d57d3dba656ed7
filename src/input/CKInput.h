#pragma once

// Keys, pads and mouse, and the actions that they stand for.

#include "core/CKBaseObject.h"
#include "platform/Keys.h"

class CKInput : public CKClass<CKInput, CKManagerBase, 0, 4>
{
public:
    void OnWindowActivate(bool a_bActive) {}
    void FeedKeyMessage(platform::Key a_eKey, bool a_bDown) {}
};
