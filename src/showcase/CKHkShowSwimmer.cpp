#include "showcase/CKHkShowSwimmer.h"

#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKWaterWaveFx.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowSwimmer> s_Descriptor;

void CKHkShowSwimmer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pWake, m_vMiddle, m_fRadius, m_fSpeed);
}

void CKHkShowSwimmer::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_pHeld = nullptr;
}

void CKHkShowSwimmer::OnLevelStop()
{
    Super::OnLevelStop();
    m_pHeld = nullptr;
}

void CKHkShowSwimmer::Begin()
{
    if (!m_pHeld)
        m_pHeld = Pages().m_pSrvFx->Take<CKWaterWaveNodeFx>(m_pWake, this);
}

void CKHkShowSwimmer::Continue(const CKTimer& a_rTimer)
{
    if (!m_pNode || !(m_fRadius > 0.0f))
        return;
    m_fHeading = WrapAnglePositive(m_fHeading + m_fSpeed / m_fRadius * a_rTimer.FrameTime());
    const CKVector3 vOut = {std::sin(m_fHeading), 0.0f, std::cos(m_fHeading)};
    m_pNode->SetPosition(m_vMiddle + vOut * m_fRadius);
    m_pNode->AlignAtAxisWithRight({vOut.z, 0.0f, -vOut.x}, k_vWorldUp);
    if (m_pHeld)
        m_pHeld->MoveTo(m_pNode->GetPosition(), this);
}

void CKHkShowSwimmer::End()
{
    if (!m_pHeld)
        return;
    m_pHeld->StopEmitting(this);
    m_pHeld->Release(this);
    m_pHeld = nullptr;
}
