#include "render/CKDynamicBoundingSphere.h"

#include "core/CKClass.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CKDynamicBoundingSphere> s_Descriptor;

void CKDynamicBoundingSphere::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    CRenderLock lock; // an ancestor may be in the picture
    UpdateWorldMatrix();
    ResetMotion();
}

void CKDynamicBoundingSphere::ResetMotion()
{
    m_vMotion = {};
    m_vPreviousPosition = m_vCurrentPosition = GetWorldPosition();
}

void CKDynamicBoundingSphere::QueueForRender(const CRenderView& a_rView)
{
    Super::QueueForRender(a_rView);
    if (!(m_ui8VolumeFlags & k_Moving))
        return;
    m_vPreviousPosition = m_vCurrentPosition;
    m_vCurrentPosition = GetWorldPosition();
    m_vMotion = m_vCurrentPosition - m_vPreviousPosition;
}
