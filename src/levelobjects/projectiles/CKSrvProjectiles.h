#pragma once

// Moves all that flies in a level. A kind that isn't listed hangs where it was launched.

#include "core/CKBaseObject.h"

#include <vector>

class CKProjectileTypeBase;

class CKSrvProjectiles : public CKClass<CKSrvProjectiles, CKSrvBase, 1, 13>
{
public:
    CKSrvProjectiles();
    ~CKSrvProjectiles() override;
    void Unload() override { m_apTypes.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override { OnLevelStop(); }
    void OnLevelStop() override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CKProjectileTypeBase*> m_apTypes;
};
