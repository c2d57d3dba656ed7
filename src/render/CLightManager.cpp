#include "render/CLightManager.h"

#include "core/CKClass.h"
#include "platform/gfx/Lighting.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CLightManager> s_Descriptor;

void CLightManager::SelectLightSet(CLightSet* a_pSet, bool a_bFlat)
{
    m_pCurrentSet = a_pSet;
    m_bCurrentFlat = a_bFlat;
    gfx::SetLighting({});
}

bool CLightManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}
