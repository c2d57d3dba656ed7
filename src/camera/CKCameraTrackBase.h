#pragma once

// Base of the cameras that the camera service can show: each kind moves eye and target point in its own way.

#include "camera/CKCameraPose.h"
#include "core/CKBaseObject.h"

class CKSrvCamera;

class CKCameraTrackBase : public CKClass<CKCameraTrackBase, CKBaseObject, 7, 0>
{
public:
    enum Flag : u32
    {
        k_WatchesTarget = 1 << 0, // a CKCamera looks at the service's target instead of its target point
        k_KeepsTarget = 1 << 1,   // it turns away from its target point as far as the target would leave the picture
        k_Steady = 1 << 2,        // a CKCameraFollow hardly turns by itself: for fights
        k_SmoothEye = 1 << 5,     // it follows the points that are written into it, instead of showing them at once
        k_SmoothTarget = 1 << 6,
        k_WaitsForKeys = 1 << 7, // of a sector: it doesn't turn the view away while somebody holds his
        k_LeadsOn = 1 << 8,      // a CKCameraFollow after it looks on the same way, instead of the way its target faces
    };
    static constexpr f32 k_fLookHeight = 1.3f; // above a target's node

    void TransferBody(CKBodyIo& a_rIo) override;

    // It becomes the current camera, or is given another target. The camera before it may be null.
    virtual void Enter(CKSrvCamera& a_rService, const CKCameraTrackBase* a_pBefore) {}
    virtual void Advance(CKSrvCamera& a_rService, const CKTimer& a_rTimer) {}
    virtual CKCameraPose GetPose(const CKSrvCamera& a_rService) const = 0;
    virtual bool CanShow(const CKVector3& a_vTarget) const { return true; } // else a sector does without it
    virtual bool CanShowBoth(const CKSrvCamera& a_rService, const CKBox& a_rBox) const { return true; }
    virtual bool LooksElsewhere(const CKSrvCamera& a_rService) const { return false; } // than the view does now
    virtual bool FramesTwo() const { return false; } // it keeps the second player in the picture, too
    virtual bool IsPressed() const { return false; } // a wall keeps the eye from stepping back

    virtual bool IsTrackFinished() const { return false; }
    virtual void RestartTrack() {}

    u32 m_ui32Flags = 0;
    f32 m_fBlendTime = 1.0f; // seconds, unless whoever asks for the camera names a time
    CKCameraLens m_Lens;
    CKVector3 m_v3TargetPoint; // what a CKCamera looks at; whoever steers the view writes it

protected:
    CKCameraPose MakePose(const CKVector3& a_vEye, const CKVector3& a_vTargetPoint) const;
    CKCameraPose MakeWatchingPose(const CKVector3& a_vEye, const CKVector3& a_vSubject) const;
    static CKVector3 GetSubject(const CKSrvCamera& a_rService);
};
