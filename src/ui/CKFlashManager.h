#pragma once

// Plays the animated menus and displays.

#include "core/CKBaseObject.h"

class CKFlashManager : public CKClass<CKFlashManager, CKBaseObject, 13, 28>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    CKFlashManager();
    ~CKFlashManager() override;

    void StopAllPlaying() {}
};
