#pragma once

#include "core/CKMath.h"
#include "platform/gfx/Texture.h"

namespace gfx
{

enum class Blend : u8
{
    Zero = 1,
    One = 2,
    SourceColour = 3,
    InverseSourceColour = 4,
    SourceAlpha = 5,
    InverseSourceAlpha = 6,
    DestinationColour = 9,
};

enum class Compare : u8
{
    Less = 2,
    LessEqual = 4,
    Greater = 5,
    Always = 8,
};

enum class Cull : u8
{
    None = 1,
    Back = 2, // front faces run counter-clockwise in the picture
};

// How things are drawn.
struct State
{
    bool m_bDepthTest = true;
    bool m_bDepthWrite = true;
    Compare m_eDepthCompare = Compare::LessEqual;
    Cull m_eCull = Cull::Back;
    Blend m_eSource = Blend::One; // one and zero: no blending
    Blend m_eDestination = Blend::Zero;
    Compare m_eAlphaTest = Compare::Always; // or Greater
    u8 m_ui8AlphaReference = 0;
    bool m_bFog = false;
    CKColour m_FogColour;
    f32 m_fFogDensity = 0.0f;

    Filter m_eFilter = Filter::Linear; // these two for DrawScreen and DrawWorld; meshes follow their textures
    Address m_eAddress = Address::Wrap;

    bool operator==(const State&) const = default;
};

State& GetState(); // what the next draw uses; belongs to the thread that has the context

// Whatever is changed while it lives is undone when it goes.
class ScopedState
{
public:
    ScopedState() = default;
    ~ScopedState() { GetState() = m_Before; }
    ScopedState(const ScopedState&) = delete;
    ScopedState& operator=(const ScopedState&) = delete;

private:
    const State m_Before = GetState();
};

} // namespace gfx
