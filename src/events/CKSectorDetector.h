#pragma once

// The zones of one sector.

#include "core/CKBaseObject.h"

#include <vector>

class CKDetectorBase;

class CKSectorDetector : public CKClass<CKSectorDetector, CKBaseObject, 12, 157>
{
public:
    void Unload() override { m_apDetectors.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<CKDetectorBase*> m_apDetectors;
};
