#pragma once

// What every widget is told.

#include "core/CKTypes.h"

namespace gfx
{
class Texture;
}

struct CEvent2d
{
    enum Kind : u32
    {
        k_FontsLoaded = 0,
        k_Layout = 1, // the picture has another shape
        k_FontRemoved = 2,
        k_IsFontUsed = 3,
        k_TextsChanged = 5, // language, named values or keys
        k_TextureRemoved = 7,
        k_KindCount
    };

    Kind m_eKind = k_Layout;
    i32 m_i32Font = -1;                       // of the two about a font
    const gfx::Texture* m_pTexture = nullptr; // that is removed
    bool m_bFontUsed = false;                 // set by whoever uses it
};
