#pragma once

// Switches particles on: for a while, until it is stopped, for one burst, or for good.

#include "script/cinematics/CKCinematicBlocBase.h"

#include <vector>

class CParticlesNodeFx;

class CKParticleCinematicBloc : public CKClass<CKParticleCinematicBloc, CKCinematicBlocBase, 8, 12>
{
public:
    enum ParticleFlag : u32 // in m_ui32Flags
    {
        k_Burst = 1 << 7,
        k_Timed = 1 << 8,
        k_StaysOn = 1 << 9, // the step ends at once, and the particles go on
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_apParticles.clear(); }

    std::vector<CParticlesNodeFx*> m_apParticles;
    f32 m_fDuration = 0.0f; // with k_Timed

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    f32 m_fRemaining = 0.0f;
};
