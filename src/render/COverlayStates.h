#pragma once

// Render states for areas that cover the picture: as long as it lives, only the blending counts. The former states
// come back when it goes.

#include "render/CDrawMode.h"

class COverlayStates : gfx::ScopedState
{
public:
    explicit COverlayStates(const CBlendFactors& a_rBlend)
    {
        gfx::State& rState = gfx::GetState();
        rState = gfx::State();
        rState.m_bDepthTest = false;
        rState.m_bDepthWrite = false;
        rState.m_eCull = gfx::Cull::None;
        rState.m_eSource = a_rBlend.m_eSource;
        rState.m_eDestination = a_rBlend.m_eDestination;
        rState.m_eAddress = gfx::Address::Clamp;
    }
};
