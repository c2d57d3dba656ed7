#pragma once

// An airlock: the passage where one sector goes and another comes. Whoever enters one of its boxes needs that sector.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKSas : public CKClass<CKSas, CKBaseObject, 12, 17>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    i32 m_i32SectorA = 0;
    i32 m_i32SectorB = 0;
    CKBox m_BoxA;
    CKBox m_BoxB;
};
