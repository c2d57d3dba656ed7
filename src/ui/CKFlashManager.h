#pragma once

// Plays the animated menus and displays.

#include "core/CKBaseObject.h"

class CKFlashManager : public CKClass<CKFlashManager, CKBaseObject, 13, 28>
{
public:
    CKFlashManager();
    ~CKFlashManager() override;
    u8 IsFileOwned() const override { return 0; }

    void StopAllPlaying() {}
};
