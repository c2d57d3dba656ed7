#pragma once

// A value over time, with corners at its keys or without.

#include "core/CKCpntBase.h"
#include "render/curves/CKKeyArray.h"

#include <span>

class CKCurve2DCpnt : public CKClass<CKCurve2DCpnt, CKCpntBase, 6, 363>
{
public:
    enum Mode : u32 // the curve is 0 in any other
    {
        k_Linear = 0,
        k_Smooth = 2,
    };

    void Unload() override { m_aKeys.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    f32 Evaluate(f32 a_fTime) const;

    u32 m_ui32Mode = k_Linear;
    std::vector<CKKeyArray::Key> m_aKeys; // ascending
};

// Straight from key to key. Before the first one it goes on as it begins, after the last one it stays.
f32 EvaluateLinearCurve(f32 a_fTime, std::span<const CKKeyArray::Key> a_aKeys);
// Through all keys without corners; 0 before the first and after the last one. Two keys are a line without end.
f32 EvaluateSmoothCurve(f32 a_fTime, std::span<const CKKeyArray::Key> a_aKeys);
