#include "render/CSpawnManager.h"

#include "core/CKClass.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CSpawnManager> s_Descriptor;

bool CSpawnManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}
