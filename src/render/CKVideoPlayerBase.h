#pragma once

// Plays one film.

#include "core/CKBaseObject.h"

class CKVideoPlayerBase : public CKClass<CKVideoPlayerBase, CKBaseObject, 13, 40>
{
public:
    enum Flag : u32
    {
        k_Playing = 1 << 0,
    };

    u32 m_ui32Flags = 0;
};
