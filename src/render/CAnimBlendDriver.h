#pragma once

// Fades from one clip to another: of a blender's two children, one is the target and comes in while the other one goes.

#include "core/CKTypes.h"

class CKAnmKeyFrameController;
class CKBlenderController;
class CKBodyIo;
namespace gfx
{
struct Clip;
}

class CAnimBlendDriverBase
{
public:
    enum Mode : u32
    {
        k_NoFade,
        k_FromFrozenPose,  // what was seen stands still while it goes
        k_FromRunningClip, // the old clip plays on; of a mixed pose, none can
    };

    void Init(CKBlenderController* a_pBlender);
    void Clear() { Init(nullptr); }
    void TransferBody(CKBodyIo& a_rIo);

    // The other child becomes the target and plays the clip (null: nothing). Again in the same frame, it gets another
    // clip. Answers the mode, which is none when there was no pose to start from.
    u32 CrossFadeTo(const gfx::Clip* a_pAnimation, u32 a_ui32Mode, f32 a_fDuration, f32 a_fStartTime = 0.0f);
    u32 StartFade(u32 a_ui32Mode, f32 a_fDuration);
    bool Update(f32 a_fFrameTime); // false: no fade runs
    void StopFade();               // the target is there

    // Without a fade.
    void SetAnimationNow(const gfx::Clip* a_pAnimation, f32 a_fStartTime = 0.0f);
    void SetActiveIndex(u32 a_ui32Index);
    void SetBoth(const gfx::Clip* a_pAnimationA, const gfx::Clip* a_pAnimationB, f32 a_fTimeA, f32 a_fTimeB,
                 f32 a_fWeight); // 0: only A, 1: only B
    void SetWeight(f32 a_fWeight);

    // The target; null without a blender of two clips.
    CKAnmKeyFrameController* GetActiveController() const { return GetController(m_ui32Target); }
    CKAnmKeyFrameController* GetController(u32 a_ui32Index) const;

    CKBlenderController* m_pBlender = nullptr;
    f32 m_fDuration = 0.0f;
    f32 m_fRemaining = 0.0f;
    u32 m_ui32Target = 0; // 0 or 1
    u32 m_ui32Mode = k_NoFade;
};

class CAnimBlendDriver : public CAnimBlendDriverBase
{
public:
    bool Update(f32 a_fFrameTime); // moves the time of a clip that plays on as well
};
