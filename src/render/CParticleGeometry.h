#pragma once

// Particles on a scene node: a tank that somebody fills, or an emitter with its tank.

#include "render/CGeometry.h"

class CNode;

class CParticleGeometry : public CKClass<CParticleGeometry, CGeometry, 10, 1>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void ComputeRenderList() override;
    CBlendState GetBlendState() override;
    bool IsDrawable() const override; // false while no particle is alive

    // Write particles and constants in place; m_ui32Active tells how many are alive. Null when there is none.
    gfx::ParticleTank* GetTank() const { return m_pAtomic ? m_pAtomic->m_pTank.get() : nullptr; }
    // That of a node's first geometry, for who writes into these arrays (ParticleTank::Array). Null if it lacks any.
    static gfx::ParticleTank* FindTank(const CNode* a_pNode, u32 a_ui32Arrays);
    gfx::Emitter* GetEmitter() const { return m_pAtomic ? m_pAtomic->m_pEmitter.get() : nullptr; }
    void SetTank(std::unique_ptr<gfx::ParticleTank> a_pTank);  // gives it a material if it has none
    void SetEmitter(std::unique_ptr<gfx::Emitter> a_pEmitter); // with a new tank
    void ComputeBounds();                                      // after moving particles

    u32 m_ui32ParticleData = 0; // what the file stores of a tank without an emitter: ParticleData

protected:
    void DrawAtomic() override;

private:
    void TransferTank(CKBodyIo& a_rIo);
};
