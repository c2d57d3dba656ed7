#include "render/CScreenFxBase.h"

#include "render/CRenderer.h"

bool CScreenFxBase::IsActive()
{
    return CRenderer::IsSceneDrawn();
}
