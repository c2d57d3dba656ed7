#include "render/CLightComponent.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CLightComponent> s_Descriptor;

void CLightComponent::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Flags, m_Color, m_ui32ParamA, m_ui32ParamB, m_vVector);
    if (a_rIo.IsReading())
        m_ColorAnim = {};
    if (m_ui32Flags & k_Animated)
        a_rIo.Fields(m_ColorAnim.m_fPeriod, m_ColorAnim.m_Gradient);
}

void CLightComponent::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

void CLightComponent::Update(const CKTimer& a_rTimer)
{
    if (!(m_ui32Flags & k_Animated))
        return;
    auto& [fPeriod, fTime, gradient] = m_ColorAnim;
    fTime += a_rTimer.FrameTime();
    if (fTime > fPeriod)
        fTime = 0.0f;
    m_Color = gradient.Evaluate(fPeriod > 0.0f ? fTime / fPeriod : 0.0f);
}
