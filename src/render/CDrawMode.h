#pragma once

// How a drawn pixel mixes with what is there already.

#include "platform/gfx/State.h"

enum class CDrawMode : u8
{
    Opaque = 0,
    Blended = 1,
    Additive = 2,
    Subtractive = 3,
};

struct CBlendFactors
{
    gfx::Blend m_eSource;
    gfx::Blend m_eDestination;
};

constexpr CBlendFactors GetBlendFactors(CDrawMode a_eMode)
{
    constexpr CBlendFactors k_aFactors[] = {{gfx::Blend::One, gfx::Blend::Zero},
                                            {gfx::Blend::SourceAlpha, gfx::Blend::InverseSourceAlpha},
                                            {gfx::Blend::SourceAlpha, gfx::Blend::One},
                                            {gfx::Blend::Zero, gfx::Blend::InverseSourceColour}};
    return k_aFactors[static_cast<u8>(a_eMode) & 3];
}
