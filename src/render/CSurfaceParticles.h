#pragma once

// Ties a material to particles that cover its surface near the camera.

#include "core/CKBaseObject.h"

class CParticleGeometry;

struct CSurfaceParticles
{
    enum class Fade : u32 // with the distance
    {
        None,
        AlphaTest,
        Alpha,
        Shrink,
    };

    void TransferBody(CKBodyIo& a_rIo);

    Fade m_eFade = Fade::None;
    f32 m_fNear = 0.0f; // up to here they are shown in full
    f32 m_fFar = 0.0f;  // and beyond this not at all
    u32 m_ui32Reserved = 0;
    CKBaseObject* m_pDrawer = nullptr;
    CParticleGeometry* m_pParticles = nullptr;
};
