#pragma once

// A volume on its way to another.

#include "core/CKApproach.h"

#include <cmath>

class CKVolumeFade
{
public:
    explicit CKVolumeFade(f32 a_fVolume) : m_Approach{a_fVolume, 0.0f, a_fVolume} {}

    void Set(f32 a_fVolume) { m_Approach = {a_fVolume, 0.0f, a_fVolume}; }
    void GoTo(f32 a_fVolume, f32 a_fSeconds)
    {
        if (a_fSeconds <= 0.0f)
            Set(a_fVolume);
        else
            m_Approach = {a_fVolume, std::abs(a_fVolume - m_Approach.current) / a_fSeconds, m_Approach.current};
    }
    f32 Update(f32 a_fSeconds) { return ApproachValue(m_Approach, a_fSeconds); }
    f32 Get() const { return m_Approach.current; }

private:
    CKApproach m_Approach;
};
