#pragma once

// Plays one clip, over and over.

#include "render/CAnimControllerBase.h"

class CKAnmKeyFrameController : public CKClass<CKAnmKeyFrameController, CAnimControllerBase, 13, 45>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetAnimation(const gfx::Clip* a_pAnimation, f32 a_fStartTime = 0.0f); // null: nothing
    void DropAnimation();                                                      // never looks at it again
    f32 GetDuration() const { return m_pAnimation ? m_pAnimation->m_fDuration : 1.0f; }
    bool IsEnding(f32 a_fWithin) const; // the clip comes to its end, for this time, within so many seconds

    bool CapturePose(CAnimControllerBase* a_pChain) override;
    void Reset() override;
    void UpdateTime() override;
    const CKSphere* GetBoundingSphere() override;

    f32 m_fTime = 0.0f;        // moved on by whoever owns the animation; never starts again by itself
    f32 m_fWrappedTime = 0.0f; // within the clip, at the last picture
    const gfx::Clip* m_pAnimation = nullptr;
    const gfx::Clip* m_pCurrentAnimation = nullptr; // at the last picture
    u16 m_ui16TimeStamp = 0;                        // of the picture for which the time has been moved on

protected:
    CAnimPose ComputePose() override;
    void UpdateFlags() override;

private:
    void ForgetAnimation();
};
