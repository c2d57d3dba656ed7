#include "render/CKAnmKeyFrameController.h"

#include "core/CKClass.h"

#include <cmath>

static const CKClassDescriptor<CKAnmKeyFrameController> s_Descriptor;

static f32 Wrap(f32 a_fTime, f32 a_fDuration)
{
    return a_fTime - std::trunc(a_fTime / a_fDuration) * a_fDuration;
}

void CKAnmKeyFrameController::ForgetAnimation()
{
    m_pAnimation = m_pCurrentAnimation = nullptr;
    m_fTime = m_fWrappedTime = 0.0f;
}

void CKAnmKeyFrameController::Unload()
{
    Super::Unload();
    ForgetAnimation();
}

void CKAnmKeyFrameController::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsReading() && a_rIo.IsIn(CKLoadContext::Level))
        ForgetAnimation();
}

void CKAnmKeyFrameController::SetAnimation(const gfx::Clip* a_pAnimation, f32 a_fStartTime)
{
    m_pAnimation = a_pAnimation;
    m_fTime = a_fStartTime;
    SetFlag(k_Held, false);
}

void CKAnmKeyFrameController::DropAnimation()
{
    ForgetAnimation();
    SetFlag(k_ClipChanged, true);
}

bool CKAnmKeyFrameController::IsEnding(f32 a_fWithin) const
{
    return m_pAnimation && Wrap(m_fTime, GetDuration()) + a_fWithin >= GetDuration();
}

bool CKAnmKeyFrameController::CapturePose(CAnimControllerBase* a_pChain)
{
    if (!Super::CapturePose(a_pChain))
        return false;
    DropAnimation();
    return true;
}

void CKAnmKeyFrameController::Reset()
{
    Super::Reset();
    ForgetAnimation();
}

void CKAnmKeyFrameController::UpdateTime()
{
    if (Has(k_Held))
        return MarkEvaluated();
    m_fWrappedTime = m_fTime > GetDuration() ? Wrap(m_fTime, GetDuration()) : m_fTime;
    m_pCurrentAnimation = m_pAnimation;
}

CAnimPose CKAnmKeyFrameController::ComputePose()
{
    gfx::Interpolator* pInterpolator = GetInterpolator();
    if (!pInterpolator)
        return {};
    UpdateTime();
    m_fWeight = 1.0f;
    m_aEffectiveMask = m_aNodeMask;
    if (Has(k_ClipChanged) || pInterpolator->GetClip() != m_pCurrentAnimation)
    {
        pInterpolator->SetClip(m_pCurrentAnimation);
        SetFlag(k_ClipChanged, false);
    }
    if (m_pCurrentAnimation)
    {
        // Others may have changed the pose of a skeleton.
        if (pInterpolator->GetTime() != m_fWrappedTime || Has(k_SkeletonPose))
            pInterpolator->SetTime(m_fWrappedTime);
        MarkEvaluated();
    }
    return {pInterpolator, m_aEffectiveMask, m_fWeight};
}

void CKAnmKeyFrameController::UpdateFlags()
{
    const bool output = Has(k_Enabled) && (m_pAnimation || Has(k_Held));
    SetFlag(k_Output, output);
    SetFlag(k_FullOutput, output && !Has(k_Overlay));
}

const CKSphere* CKAnmKeyFrameController::GetBoundingSphere()
{
    if (Has(k_Held))
        return &m_vSphere;
    if (!m_pAnimation)
        return nullptr;
    m_vSphere = {m_pAnimation->m_vCentre, m_pAnimation->m_fRadius};
    return &m_vSphere;
}
