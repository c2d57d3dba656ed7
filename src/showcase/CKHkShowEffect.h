#pragma once

// Shows an effect at a place while the camera's target stands on a plate.

#include "showcase/CKHkShowPlate.h"

class CKFxDataBase;
class CKMarkerBeacon;

class CKHkShowEffect : public CKClass<CKHkShowEffect, CKHkShowPlate, 2, 357>
{
public:
    static constexpr f32 k_fArcLength = 3.0f; // of electric ones: so far along the place's `at`

    void TransferBody(CKBodyIo& a_rIo) override;

    CKFxDataBase* m_pFxData = nullptr;
    CKMarkerBeacon* m_pPlace = nullptr;

protected:
    void Begin() override;
    void End() override;
};
