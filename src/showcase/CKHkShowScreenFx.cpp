#include "showcase/CKHkShowScreenFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CColorizedScreenFx.h"
#include "render/CDistortionScreenFx.h"
#include "render/CPostRenderingFx.h"

static const CKClassDescriptor<CKHkShowScreenFx> s_Descriptor;

void CKHkShowScreenFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fCalmTime, m_fShowTime, m_fBlurOpacity, m_fGlowIntensity);
    a_rIo.Fields(m_pOverlay, m_pDistortion, m_pPostRendering, m_pTint, m_pRipple, m_pBlur, m_pGlow);
}

bool CKHkShowScreenFx::IsComplete() const
{
    return m_pOverlay && m_pDistortion && m_pPostRendering && m_pTint && m_pRipple && m_pBlur && m_pGlow;
}

void CKHkShowScreenFx::OnBirth()
{
    m_ui32Turn = 0;
    m_fTime = -m_fCalmTime;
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
    const bool first = m_fTime <= 0.0f;
    m_fTime += a_rTimer.FrameTime();
    if (m_fTime <= 0.0f || !IsComplete() || (this->*k_apTurns[m_ui32Turn])(first))
        return;
    m_ui32Turn = (m_ui32Turn + 1) % k_apTurns.size();
    m_fTime = -m_fCalmTime;
}

// Softly from 0 to 1 and back.
f32 CKHkShowScreenFx::GetSwell() const
{
    return 0.5f - 0.5f * std::cos(k_fTwoPi * m_fTime / m_fShowTime);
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
    const bool on = m_fTime < m_fShowTime;
    m_pBlur->m_fOpacity = m_fBlurOpacity * GetSwell();
    m_pPostRendering->m_pBlurData = m_pBlur;
    m_pPostRendering->SetFlags(CPostRenderingFx::k_Blur, on);
    return on;
}

bool CKHkShowScreenFx::ShowGlow(bool)
{
    const bool on = m_fTime < m_fShowTime;
    m_pGlow->m_fIntensity = m_fGlowIntensity * GetSwell();
    m_pPostRendering->m_pHDRData = m_pGlow;
    m_pPostRendering->SetFlags(CPostRenderingFx::k_Glow, on);
    return on;
}
