#pragma once

// Knows the zones in which a carried enemy isn't passed on to the partner.

#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKDetectorBase;
class CKHeroAccess;

class CKHkQ4PassManager : public CKClass<CKHkQ4PassManager, CKHkMecaBase, 2, 149>
{
public:
    void UnloadMecaData() override { m_apZones.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override; // heroes know it from then on

    bool IsInZone(const CKHeroAccess& a_rHero) const; // also while the zones are switched off

    std::vector<CKDetectorBase*> m_apZones;
};
