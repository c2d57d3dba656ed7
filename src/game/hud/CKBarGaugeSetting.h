#pragma once

// How a bar of a display fills.

#include "core/CKBodyIo.h"
#include "ui/widgets/CKGaugeShape.h"

struct CKBarGaugeSetting
{
    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_fWidth, m_fHeight, m_fUnused, m_fOffset); }
    void Fill(CNode* a_pBar, f32 a_fFill, bool a_bSecond) const // 0 to 1
    {
        SetBarGaugeFill(a_pBar, {m_fWidth, m_fOffset, m_bFromRight}, a_fFill, {}, a_bSecond);
    }

    f32 m_fWidth = 0.0f;
    f32 m_fHeight = 0.0f;
    f32 m_fUnused = 0.0f;
    f32 m_fOffset = 0.0f;
    bool m_bFromRight = false; // shrinks towards its right end
};
