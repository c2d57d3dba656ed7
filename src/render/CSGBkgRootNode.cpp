#include "render/CSGBkgRootNode.h"

#include "core/CKClass.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CSGBkgRootNode> s_Descriptor;

void CSGBkgRootNode::QueueForRender(const CRenderView& a_rView)
{
    CRenderView view = a_rView;
    view.m_Frustum = *Pages().m_pViewManager->m_pBackgroundCamera;
    Super::QueueForRender(view);
}
