#pragma once

// A camera that shows the points written into it: by the level, or in every frame by whoever drives it.

#include "camera/CKCameraTrackBase.h"

#include <optional>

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
    bool CanShowBoth(const CKSrvCamera& a_rService, const CKBox& a_rBox) const override;
    bool LooksElsewhere(const CKSrvCamera& a_rService) const override;
    bool FramesTwo() const override { return m_bFramesTwo; }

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
    // Steps back until two players fit into the picture; nothing if they never do.
    std::optional<f32> FindRetreat(const CKSrvCamera& a_rService, const CKBox& a_rBox) const;
    static CKVector3 FindMiddle(const CKVector3& a_vEye, const CKVector3& a_vFirst, const CKVector3& a_vSecond,
                                const CKBox& a_rBox);
    CKVector3 StepBack(const CKVector3& a_vEye, f32 a_fRetreat) const;
    bool SeesBoth(const CKSrvCamera& a_rService, f32 a_fRetreat) const;
    void TakeInSecond(const CKSrvCamera& a_rService, f32 a_fClosed);

    Follower m_Eye;
    Follower m_Target;
    bool m_bFramesTwo = false;
    f32 m_fRetreat = 0.0f;
    f32 m_fHiddenTime = 0.0f; // seconds that something has stood before one of the two
    CKVector3 m_vSecond;
    f32 m_fSecondShare = 0.0f; // 1: he counts as much as the target
};
