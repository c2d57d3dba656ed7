#pragma once

// Throws bonuses over a lawn while somebody stands on the plate.

#include "showcase/CKHkShowPlate.h"

class CKBonusData;

class CKHkShowSower : public CKClass<CKHkShowSower, CKHkShowPlate, 2, 398>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKBonusData* m_pBonuses = nullptr;
    CKVector3 m_vFrom;
    CKVector3 m_vDirection;

protected:
    void Begin() override;
};
