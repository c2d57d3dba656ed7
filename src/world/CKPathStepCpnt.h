#pragma once

// Marks along a path, by their distance from its start: where somebody stops, or changes his pace.

#include "core/CKCpntBase.h"

#include <vector>

class CKPathStepCpnt : public CKClass<CKPathStepCpnt, CKCpntBase, 6, 17>
{
public:
    void Unload() override { m_afSteps.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    u32 CountStepsInRange(f32 a_fFrom, f32 a_fTo) const; // the end doesn't belong to it

    std::vector<f32> m_afSteps;
};
