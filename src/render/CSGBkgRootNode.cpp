#include "render/CSGBkgRootNode.h"

#include "core/CKClass.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"

static const CKClassDescriptor<CSGBkgRootNode> s_Descriptor;

void CSGBkgRootNode::QueueForRender(const CRenderView& a_rView)
{
    Super::QueueForRender({a_rView.m_raLists, a_rView.m_rTimer, *Pages().m_pViewManager->m_pBackgroundCamera});
}
