#include "render/CCloneManager.h"

#include "core/CKClass.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CCloneManager> s_Descriptor;

bool CCloneManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}
