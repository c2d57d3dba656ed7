#include "render/CClone.h"

#include "core/CKClass.h"
#include "render/CRenderList.h"

static const CKClassDescriptor<CClone> s_Descriptor;

void CClone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_Binding.m_ui32CloneValue);
}

void CClone::AfterLoad(CKLoadContext a_eContext)
{
    CSGBranch::AfterLoad(a_eContext); // geometries that it names belong to its model, and stay there
    m_Binding.HangInstance(*this);
}

void CClone::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    if (m_Binding.m_pInstance && std::exchange(m_Frame.m_bObjectsDirty, false))
        m_WorldSphere = TransformSphere(m_Binding.m_pInstance->m_Sphere);
    if (m_Binding.Show(*this, a_rView.m_MainFrustum.Test(m_WorldSphere)))
        Stamp();
    QueueChildren(a_rView);
}
