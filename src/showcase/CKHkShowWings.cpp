#include "showcase/CKHkShowWings.h"

#include "core/CKClass.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKHedgeHopTrailFx.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkShowWings> s_Descriptor;

void CKHkShowWings::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTrails, m_fSpan);
}

void CKHkShowWings::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_pHeld = nullptr;
}

void CKHkShowWings::Begin()
{
    End();
    m_pHeld = Pages().m_pSrvFx->Take<CKHedgeHopTrailNodeFx>(m_pTrails, this);
}

void CKHkShowWings::Continue(const CKTimer&)
{
    constexpr f32 k_fWidth = 0.16f; // at the wing
    if (!m_pHeld || !m_pNode)
        return;
    m_pNode->UpdateWorldMatrix();
    for (const u32 wing : {0u, 1u})
    {
        const f32 side = wing == 0 ? 0.5f : -0.5f;
        const CKMatrix& rPlace = m_pNode->GetWorldMatrix();
        m_pHeld->SetPoints(wing, TransformPoint(rPlace, {side * m_fSpan, 0, 0}),
                           TransformPoint(rPlace, {side * (m_fSpan - k_fWidth), 0, 0}), this);
    }
}

void CKHkShowWings::End()
{
    if (m_pHeld)
        m_pHeld->Release(this);
    m_pHeld = nullptr;
}
