#pragma once

// Keeps walls and ground from between a subject and the eye: it draws the eye in along the line of sight, ahead of
// time where it can see a wall coming, and lets it out again.

#include "core/CKMath.h"

#include <array>

struct CKSightLine
{
    // How much of the way from the subject to the eye is free, 0 to 1, for something of this radius.
    f32 FindFreeShare(f32 a_fRadius) const;
    bool IsFree(f32 a_fRadius = 0.0f) const { return FindFreeShare(a_fRadius) == 1.0f; }
    f32 FindOpenShare() const; // the same for what gives way to the view

    CKVector3 m_vSubject;
    CKVector3 m_vEye;

private:
    f32 FindFreeShare(f32 a_fStart, f32 a_fRadius, bool a_bGivesWay = false) const; // from there on
};

class CKCameraBoom
{
public:
    static constexpr f32 k_fClearance = 0.3f;      // that the eye keeps from walls
    static constexpr f32 k_fLeastClearance = 0.1f; // while it is on its way there
    static constexpr f32 k_fTopSpeed = 25.0f;      // along the line
    static constexpr f32 k_fLongestStep = 0.01f;   // seconds: longer frames are worked off in several steps
    static constexpr f32 k_fForecastStep = 0.12f;  // seconds

    // Where the camera would like to be: now, and a forecast step later each.
    using Forecast = std::array<CKSightLine, 5>;

    void Reset() { *this = CKCameraBoom(); }
    void Settle(const CKSightLine& a_rLine);
    // False: a wall came too suddenly for the top speed, and the eye has jumped in front of it.
    bool Step(const Forecast& a_rForecast, f32 a_fSeconds);
    // So many seconds are enough to get clear of the walls on this line.
    bool CanClear(const CKSightLine& a_rLine, f32 a_fSeconds) const;
    void LetOut(const CKSightLine& a_rLine, f32 a_fSeconds); // whatever stands in the way

    // A point moves towards the subject as the eye does.
    CKVector3 DrawIn(const CKVector3& a_vSubject, const CKVector3& a_vPoint) const;
    bool IsOut(f32 a_fShare = 1.0f) const { return m_fShare >= a_fShare; }

    static u32 CountSteps(f32 a_fSeconds);

private:
    f32 ChooseSpeed(const Forecast& a_rForecast, f32 a_fFreeNow) const;
    void Move(f32 a_fWantedSpeed, f32 a_fTopSpeed, f32 a_fSeconds);

    f32 m_fShare = 1.0f; // of the line, from the subject to where the eye is
    f32 m_fSpeed = 0.0f; // shares per second
};
