#pragma once

// Shows an effect at a place while the camera's target stands on a plate.

#include "showcase/CKHkShowPlate.h"

class CKFxDataBase;
class CKMarkerBeacon;

class CKHkShowEffect : public CKClass<CKHkShowEffect, CKHkShowPlate, 2, 357>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKFxDataBase* m_pFxData = nullptr;
    CKMarkerBeacon* m_pPlace = nullptr;

protected:
    void Begin() override;
    void End() override;
};
