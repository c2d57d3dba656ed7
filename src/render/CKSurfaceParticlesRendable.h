#pragma once

// Draws the particles of a surface's material over that surface while it is near the camera: grass on a meadow, for
// example. Their places count from the surface's node. The surface names it as its linked geometry, and so queues it.

#include "render/CGraphicSubManagerBase.h"

class CGeometry;

class CKSurfaceParticlesRendable : public CKClass<CKSurfaceParticlesRendable, CGraphicSubManagerBase, 13, 56>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;

    CGeometry* m_pSurface = nullptr;
    CKColour m_ParticleColor;
};
