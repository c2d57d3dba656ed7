#pragma once

// Draws the scene and everything on top of it, pass by pass.

#include "core/CKBaseObject.h"

class CRenderer : public CKClass<CRenderer, CKBaseObject, 13, 1>
{
public:
    // The next picture leaves these out.
    enum Flag : u32
    {
        k_SkipScene = 1 << 1,
        k_SkipOverlay = 1 << 2,
        k_SkipClear = 1 << 3,
    };

    u8 IsFileOwned() const override { return 0; }

    i32 Init(CKAppConfig& a_rConfig) { return 1; }
    void Shutdown() {}
    void Restart() {} // a level has started

    u32 m_ui32Flags = 0; // Flag
};
