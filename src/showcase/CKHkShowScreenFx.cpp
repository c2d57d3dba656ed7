#include "showcase/CKHkShowScreenFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CPostRenderingFx.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowScreenFx> s_Descriptor;

// Seconds. Tint and ripple take as long as their records say.
constexpr f32 k_fBlurTime = 1.0f;
constexpr f32 k_fGlowTime = 6.0f;

void CKHkShowScreenFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aSpots, m_fBlurOpacity, m_fGlowIntensity);
    a_rIo.Fields(m_pOverlay, m_pDistortion, m_pPostRendering, m_pTint, m_pRipple, m_pBlur, m_pGlow);
}

bool CKHkShowScreenFx::IsComplete() const
{
    return m_pOverlay && m_pDistortion && m_pPostRendering && m_pTint && m_pRipple && m_pBlur && m_pGlow;
}

void CKHkShowScreenFx::OnBirth()
{
    m_eSpot = m_eShown = k_EffectCount;
}

// Tint and ripple end by themselves.
void CKHkShowScreenFx::OnDeath()
{
    if (m_pPostRendering)
        m_pPostRendering->SetFlags(CPostRenderingFx::k_Blur | CPostRenderingFx::k_Glow, false);
}

void CKHkShowScreenFx::Update(const CKTimer& a_rTimer)
{
    static constexpr std::array k_apTurns = {&CKHkShowScreenFx::ShowTint, &CKHkShowScreenFx::ShowRipple,
                                             &CKHkShowScreenFx::ShowBlur, &CKHkShowScreenFx::ShowGlow};
    const Effect eBefore = std::exchange(m_eSpot, FindSpot());
    const bool first = m_eShown == k_EffectCount && m_eSpot != eBefore;
    if (first)
        m_eShown = m_eSpot;
    m_fTime = first ? 0.0f : m_fTime + a_rTimer.FrameTime();
    if (m_eShown != k_EffectCount && !(IsComplete() && (this->*k_apTurns[m_eShown])(first)))
        m_eShown = k_EffectCount;
}

CKHkShowScreenFx::Effect CKHkShowScreenFx::FindSpot() const
{
    const CKVector3 vTarget = Pages().m_pSrvCamera->GetTargetPosition();
    const auto isAround = [&](const CKSphere& r) { return IsWithinDistance(vTarget, r.centre, r.radius); };
    return Effect(std::ranges::find_if(m_aSpots, isAround) - m_aSpots.begin());
}

// Softly from 0 to 1 and back.
f32 CKHkShowScreenFx::GetSwell(f32 a_fDuration) const
{
    return 0.5f - 0.5f * std::cos(k_fTwoPi * m_fTime / a_fDuration);
}

bool CKHkShowScreenFx::ShowTint(bool a_bFirst)
{
    if (a_bFirst)
    {
        m_pOverlay->StartFromData(*m_pTint);
        m_pOverlay->SetOn(true);
    }
    return m_pOverlay->IsOn();
}

bool CKHkShowScreenFx::ShowRipple(bool a_bFirst)
{
    if (a_bFirst)
        m_pDistortion->SetData(m_pRipple);
    return m_pDistortion->m_pData == m_pRipple;
}

bool CKHkShowScreenFx::ShowBlur(bool)
{
    const bool on = m_fTime < k_fBlurTime;
    m_pBlur->m_fOpacity = m_fBlurOpacity * GetSwell(k_fBlurTime);
    m_pPostRendering->m_pBlurData = m_pBlur;
    m_pPostRendering->SetFlags(CPostRenderingFx::k_Blur, on);
    return on;
}

bool CKHkShowScreenFx::ShowGlow(bool)
{
    const bool on = m_fTime < k_fGlowTime;
    m_pGlow->m_fIntensity = m_fGlowIntensity * GetSwell(k_fGlowTime);
    m_pPostRendering->m_pHDRData = m_pGlow;
    m_pPostRendering->SetFlags(CPostRenderingFx::k_Glow, on);
    return on;
}
