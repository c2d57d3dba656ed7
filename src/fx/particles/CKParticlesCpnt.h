#pragma once

// Makes a particle node a source of bursts that many effects share, each at its own place and with its own settings.

#include "core/CKCpntBase.h"
#include "fx/particles/CKParticleSettings.h"

class CParticlesNodeFx;

class CKParticlesCpnt : public CKClass<CKParticlesCpnt, CKCpntBase, 6, 25>
{
public:
    void Unload() override { m_pParticleNode = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;

    // Without a direction or settings the node's own count. The settings must live as long as the level.
    void EmitBurst(const CKVector3& a_vPoint, const CKVector3& a_vDirection = {},
                   const CKParticleSettings* a_pSettings = nullptr);

    // By the service.
    void Start();
    void Update();
    void ClearParticles();

    CParticlesNodeFx* m_pParticleNode = nullptr;
};
