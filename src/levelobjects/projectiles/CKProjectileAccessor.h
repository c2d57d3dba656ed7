#pragma once

// Names one of the level's kinds of projectiles.

#include "engine/CKAccessorBase.h"

class CKProjectileTypeBase;

class CKProjectileAccessor : public CKClass<CKProjectileAccessor, CKAccessorBase, 12, 120>
{
public:
    void Unload() override { m_pType = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;

    CKProjectileTypeBase* m_pType = nullptr;
};
