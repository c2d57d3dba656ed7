#pragma once

// The stations of a path.

#include "core/CKCpntBase.h"

#include <vector>

class CKPathStepCpnt : public CKClass<CKPathStepCpnt, CKCpntBase, 6, 17>
{
public:
    void Unload() override { m_afSteps.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    u32 CountStepsInRange(f32 a_fFrom, f32 a_fTo) const; // one at the range's end lies beyond it
    u32 CountStepsBefore(f32 a_fDistance) const;

    std::vector<f32> m_afSteps; // distances along the path, ascending
};
