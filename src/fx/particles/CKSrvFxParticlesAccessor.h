#pragma once

// Names one of the level's burst sources.

#include "engine/CKAccessorBase.h"

class CKParticlesCpnt;

class CKSrvFxParticlesAccessor : public CKClass<CKSrvFxParticlesAccessor, CKAccessorBase, 12, 176>
{
public:
    void Unload() override { m_pTarget = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;

    CKParticlesCpnt* m_pTarget = nullptr;
};
