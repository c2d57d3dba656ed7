#pragma once

// Makes a particle node a source of bursts that many effects share, each at its own place and with its own settings.

#include "core/CKCpntBase.h"
#include "fx/particles/CKParticleSettings.h"

#include <optional>
#include <vector>

class CParticlesNodeFx;

class CKParticlesCpnt : public CKClass<CKParticlesCpnt, CKCpntBase, 6, 25>
{
public:
    static constexpr std::size_t k_MostPending = 64; // of more, the oldest one goes

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    // A direction is where the emitter's own `at` points for this once. The settings stay their owner's, and must live
    // as long as the level does.
    void EmitBurst(const CKVector3& a_vPoint, const CKVector3& a_vDirection = {},
                   const CKParticleSettings* a_pSettings = nullptr);

    // By the service.
    void Start(); // the node's settings of now are those of every burst that doesn't change them
    void Stop();  // what flies is gone, too
    void Update();
    void ClearParticles() { m_aPending.clear(); }

    CParticlesNodeFx* m_pParticleNode = nullptr;

private:
    struct Burst
    {
        CKVector3 m_vPoint;
        CKVector3 m_vDirection;
        const CKParticleSettings* m_pSettings = nullptr;
    };

    void StartBursts();

    std::vector<Burst> m_aPending; // the oldest first
    std::optional<CKParticleSettings> m_OwnSettings;
};
