#pragma once

// A camera that shows the points written into it: by the level, or in every frame by whoever drives it.

#include "camera/CKCameraTrackBase.h"

class CKCamera : public CKClass<CKCamera, CKCameraTrackBase, 7, 1>
{
public:
    static constexpr f32 k_fMostRoll = 80.0f;
    static constexpr f32 k_fLeastDistance = 5.0f; // nobody is shown until his hat fills the picture

    void TransferBody(CKBodyIo& a_rIo) override;

    void Enter(CKSrvCamera& a_rService, const CKCameraTrackBase* a_pBefore) override;
    void Advance(CKSrvCamera& a_rService, const CKTimer& a_rTimer) override;
    CKCameraPose GetPose(const CKSrvCamera& a_rService) const override;
    bool CanShow(const CKVector3& a_vTarget) const override;

    CKVector3 m_v3Eye;
    f32 m_fRoll = 0.0f; // degrees about the viewing direction

private:
    struct Follower
    {
        void Follow(const CKVector3& a_vGoal, bool a_bSmooth, f32 a_fSeconds);

        CKVector3 m_vGoal;
        CKVector3 m_vShown;
    };

    CKVector3 GetWantedTarget(const CKSrvCamera& a_rService) const;

    Follower m_Eye;
    Follower m_Target;
};
