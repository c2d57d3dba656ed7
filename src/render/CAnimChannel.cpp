#include "render/CAnimChannel.h"

#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"

#include <cmath>

void CAnimChannel::Init(CKBlenderController* a_pBlender, const CAnimationDictionary* a_pClips, u32 a_ui32Column)
{
    m_Driver.Init(a_pBlender);
    m_pClips = a_pClips;
    m_ui32Column = a_ui32Column;
    m_i32Clip = k_i32NoClip;
}

void CAnimChannel::Play(i32 a_i32Clip, f32 a_fStartTime, f32 a_fFadeTime)
{
    const gfx::Clip* pClip = FindClip(a_i32Clip);
    if (a_fFadeTime <= 0.0f)
        m_Driver.SetAnimationNow(pClip, a_fStartTime);
    else
        m_Driver.CrossFadeTo(pClip, CAnimBlendDriver::k_FromFrozenPose, a_fFadeTime, a_fStartTime);
    m_i32Clip = a_i32Clip;
}

void CAnimChannel::FadeOut(f32 a_fFadeTime)
{
    Play(k_i32NoClip, 0.0f, a_fFadeTime);
}

void CAnimChannel::Advance(f32 a_fStep)
{
    if (CKAnmKeyFrameController* pController = m_Driver.GetActiveController())
        pController->m_fTime += a_fStep;
}

const gfx::Clip* CAnimChannel::FindClip(i32 a_i32Clip) const
{
    return m_pClips && a_i32Clip >= 0 ? m_pClips->GetAnimation(static_cast<u32>(a_i32Clip), m_ui32Column) : nullptr;
}

f32 CAnimChannel::GetTime() const
{
    const CKAnmKeyFrameController* pController = m_Driver.GetActiveController();
    const f32 duration = GetDuration();
    return pController && duration > 0.0f ? std::fmod(pController->m_fTime, duration) : 0.0f;
}

f32 CAnimChannel::GetDuration() const
{
    const CKAnmKeyFrameController* pController = m_Driver.GetActiveController();
    return pController && pController->m_pAnimation ? pController->GetDuration() : 0.0f;
}

bool CAnimChannel::IsEnding(f32 a_fWithin) const
{
    const CKAnmKeyFrameController* pController = m_Driver.GetActiveController();
    return !pController || !pController->m_pAnimation || pController->IsEnding(a_fWithin);
}
