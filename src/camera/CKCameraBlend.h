#pragma once

// Leads the view from the pose that was shown at a switch to the one that the new camera gives in every frame.
//
// Between two cameras that watch the target, the eye goes around it rather than through it, and stays in front of the
// walls on its way.

#include "camera/CKCameraBoom.h"
#include "camera/CKCameraPose.h"

class CKCameraBlend
{
public:
    struct Order
    {
        f32 m_fDuration = 0.0f;
        bool m_bLinear = false; // otherwise it eases in and out
        bool m_bSameTarget = true;
    };

    // A straight way between the two eyes would lead over the subject's head.
    static bool RunsIntoSubject(const CKCameraPose& a_rFrom, const CKCameraPose& a_rTo);

    void Start(const CKCameraPose& a_rFrom, const CKCameraPose& a_rTo, const Order& a_rOrder);
    void Stop() { *this = CKCameraBlend(); }
    // The new camera's pose becomes the one to show. False: a wall has made the eye jump.
    bool Update(CKCameraPose& a_rPose, f32 a_fSeconds);

    bool IsRunning() const { return m_fTime < m_Order.m_fDuration; }

private:
    bool Step(const CKCameraPose& a_rTo, const CKVector3& a_vVelocity, f32 a_fSeconds);
    // As it will be so many seconds from now, when the subject has moved by so much.
    CKCameraPose GetPose(CKCameraPose a_To, f32 a_fAhead, const CKVector3& a_vMoved) const;
    f32 GetShare(f32 a_fTime) const;
    f32 GetTurn(const CKCameraPose& a_rFrom, const CKCameraPose& a_rTo) const;

    Order m_Order;
    f32 m_fTime = 0.0f;
    CKCameraPose m_From;
    CKCameraPose m_To; // in the last step
    bool m_bCircling = false;
    f32 m_fTurn = 0.0f; // radians around the target, from the old eye to the new one
    bool m_bAvoidsWalls = false;
    CKCameraBoom m_Boom;
};
