#pragma once

// A floor to dance on. Each of the two dancers' displays shows its arrows, and asks it how they look.

#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CKInputBlockSequential;
class CKInputIconFxData;

class CKHkQ4DDR : public CKClass<CKHkQ4DDR, CKHkMecaBase, 2, 146>
{
public:
    static constexpr std::size_t k_DirectionCount = 4;

    // Called by the displays.
    virtual void OnDanceStart() {}                             // the lane is open
    virtual void OnDanceEnd() {}                               // an arrow has passed unanswered
    virtual void SetMarkerOffset(const CKVector2& a_vPlace) {} // of the mark in the picture; -1, -1: it isn't seen

    f32 m_fLaneLength = 0.0f;                                                   // in widths of a 4:3 picture
    std::array<f32, 4> m_afRatingLimits = {};                                   // of the time that an arrow takes
    std::array<CKInputIconFxData*, k_DirectionCount> m_apArrows = {};           // their pictures
    std::array<const CKInputBlockSequential*, k_DirectionCount> m_apSteps = {}; // their buttons, if those are shown
};
