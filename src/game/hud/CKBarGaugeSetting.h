#pragma once

// How a bar of a display fills.

#include "core/CKBodyIo.h"

struct CKBarGaugeSetting
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_fWidth, m_fHeight, m_fUnused, m_fOffset); }

    f32 m_fWidth = 0.0f;
    f32 m_fHeight = 0.0f;
    f32 m_fUnused = 0.0f;
    f32 m_fOffset = 0.0f;
    bool m_bFromRight = false; // shrinks towards its right end
};
