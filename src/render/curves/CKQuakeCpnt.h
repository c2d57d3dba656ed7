#pragma once

// A shake: oscillations that move, turn, stretch and shear something along its axes.

#include "core/CKCpntBase.h"
#include "core/CKTypes.h"

#include <array>
#include <vector>

class CKQuakeCpntUpdater;
class CKSinCurve2DCpnt;

// Three values each, along right, up and at: way, turn in degrees, stretch, shear towards at.
using CKQuakeChannels = std::array<f32, 12>;

struct CKQuakeEntry
{
    CKSinCurve2DCpnt* m_pCurve = nullptr;
    u32 m_ui32Channels = 0;           // bits: which ones the curve moves
    std::array<f32, 4> m_afWeights{}; // for ways, turns, stretches and shears
};

// Many may play the same one: each has an updater.
class CKQuakeCpnt : public CKClass<CKQuakeCpnt, CKCpntBase, 12, 217>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Start(CKQuakeCpntUpdater& a_rUpdater) const;
    void Stop(CKQuakeCpntUpdater& a_rUpdater) const;
    void Evaluate(CKQuakeChannels& a_rafChannels, f32 a_fTimeStep, CKQuakeCpntUpdater& a_rUpdater) const;

    f32 m_fDuration = 0.0f;
    std::vector<CKQuakeEntry> m_aEntries;
};
