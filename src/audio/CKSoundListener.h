#pragma once

// The ear: where it is and which way it looks.

#include "core/CKMath.h"

class CSGMovable;

class CKSoundListener
{
public:
    enum Mode : u8
    {
        k_Camera,
        k_Object // the followed one; without it the camera
    };

    void SetFollowedObject(CSGMovable* a_pNode); // a node takes the position too
    void UseCameraPosition(bool a_bOn) { m_ui8PositionMode = a_bOn ? k_Camera : k_Object; }
    void UseCameraOrientation(bool a_bOn) { m_ui8OrientationMode = a_bOn ? k_Camera : k_Object; }

    CKMatrix GetPose() const;

    u8 m_ui8PositionMode = k_Camera;
    u8 m_ui8OrientationMode = k_Camera;

private:
    CSGMovable* m_pFollowedObject = nullptr;
};
