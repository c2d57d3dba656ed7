#include "render/CNode.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "platform/gfx/Atomic.h"
#include "render/CGeometry.h"
#include "render/CRenderList.h"

static const CKClassDescriptor<CNode> s_Descriptor;

void CNode::Unload()
{
    m_pFirstGeometry = nullptr;
    Super::Unload();
}

void CNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pFirstGeometry, m_fDrawDistanceSq);
}

void CNode::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    AttachGeometries();
}

void CNode::AttachGeometries()
{
    for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (pGeometry->m_pAtomic)
            pGeometry->m_pAtomic->Attach(&m_Frame);
    m_Frame.m_bObjectsDirty = true;
}

void CNode::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    if (DrawGeometries(a_rView))
        Stamp();
    QueueChildren(a_rView);
}

bool CNode::DrawGeometries(const CRenderView& a_rView)
{
    u32 ui32Mode = m_ui32Flags & k_CullMode;
    if (!m_pFirstGeometry || ui32Mode == k_DrawNever)
        return false;
    if (m_Frame.m_bObjectsDirty && (ui32Mode != k_CullStatic || m_ui16FrameStamp == 0))
        UpdateSpheres();

    gfx::Overlap eOverlap = ui32Mode == k_DrawAlways ? gfx::Overlap::Inside : a_rView.m_Frustum.Test(m_WorldSphere);
    if (eOverlap == gfx::Overlap::Outside)
        return false;
    bool bTestEach = eOverlap == gfx::Overlap::Crossing && m_pFirstGeometry->m_pNextGeometry;
    f32 fMaxDistanceSq = IsDistanceLimited() ? m_fDrawDistanceSq : CGraphicSubManagerBase::k_fAnyDistance;
    bool bDrawn = false;
    for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        const gfx::Atomic* pAtomic = pGeometry->m_pAtomic.get();
        if (!pAtomic || (bTestEach && a_rView.m_Frustum.Test(pAtomic->m_WorldSphere) == gfx::Overlap::Outside))
            continue;
        pGeometry->QueueForRender(a_rView, fMaxDistanceSq);
        bDrawn = true;
    }
    return bDrawn;
}

void CNode::UpdateSpheres()
{
    if ((m_ui32Flags & k_CullMode) == k_CullStatic)
        m_ui16FrameStamp = k_ui16SpheresComputed;
    m_Frame.m_bObjectsDirty = false;
    bool bFirst = true;
    for (CGeometry* pGeometry = m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (pGeometry->m_pAtomic)
        {
            const CKSphere& rSphere = pGeometry->GetWorldBoundingSphere();
            m_WorldSphere = bFirst ? rSphere : EncloseSpheres(m_WorldSphere, rSphere);
            bFirst = false;
        }
}

void CNode::SetDistanceLimit(bool a_bOn)
{
    SetFlags(k_DistanceUsed, a_bOn);
    if (a_bOn)
        return;
    SetFlags(k_DistanceGiven, false);
    m_fDrawDistanceSq = 1.0f;
}

bool CNode::IsDistanceLimited() const
{
    constexpr u32 k_ui32Both = k_DistanceGiven | k_DistanceUsed;
    return (m_ui32Flags & k_ui32Both) == k_ui32Both;
}

void CNode::SetAlwaysDrawn(bool a_bOn)
{
    if (a_bOn == ((m_ui32Flags & k_CullMode) == k_DrawAlways))
        return;
    SetFlags(k_CullMode, false);
    SetFlags(k_DrawAlways, a_bOn);
    if (a_bOn)
        SetDistanceLimit(false);
}

void CNode::EnsureGeometryMeshes()
{
    if (m_pFirstGeometry)
        m_pFirstGeometry->EnsureMeshes();
}
