#pragma once

// The rope of a towed cable car lies ready while the car waits: one sees where to pull before somebody rides.

#include "engine/CKHkBase.h"

class CKHkTelepherTowed;

class CKHkShowTowRope : public CKClass<CKHkShowTowRope, CKHkBase, 2, 476>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    CKHkTelepherTowed* m_pCar = nullptr;
};
