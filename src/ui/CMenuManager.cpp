#include "ui/CMenuManager.h"

#include "core/CKClass.h"
#include "ui/CScene2d.h"
#include "ui/menu/CFlashMessageBox2d.h"

static const CKClassDescriptor<CMenuManager> s_Descriptor;

void CMenuManager::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pScene, m_pMessageBox, m_bActive);
}

void CMenuManager::Draw(const CKTimer& a_rTimer)
{
    if (m_bActive && m_pScene)
        m_pScene->Draw(a_rTimer);
}
