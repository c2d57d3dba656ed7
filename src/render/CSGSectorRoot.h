#pragma once

// The root of a sector's part of the scene.

#include "render/CNode.h"

class CSGSectorRoot : public CKClass<CSGSectorRoot, CNode, 11, 2>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 GetSectorNumber() const override { return m_i32SectorNumber; }

    CKBaseObject* m_pSectorRef = nullptr;
    i32 m_i32SectorNumber = k_i32NoSector;
};
