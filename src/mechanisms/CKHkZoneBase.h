#pragma once

// Base of mechanisms that watch a zone.

#include "mechanisms/CKHkMecaBase.h"

class CKDetectorBase;

class CKHkZoneBase : public CKClass<CKHkZoneBase, CKHkMecaBase, 2, 243>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;
    void Activate() override;

    CKDetectorBase* m_pDetector = nullptr;
};
