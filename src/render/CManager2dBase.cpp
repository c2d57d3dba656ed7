#include "render/CManager2dBase.h"

#include "core/CKYellowPages.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"

CManager2dBase* CManager2dBase::Get()
{
    return Pages().m_pViewManager ? Pages().m_pGraphic->m_pRenderer->m_pManager2d : nullptr;
}
