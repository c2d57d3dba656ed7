#include "fx/CKNode2dFxBase.h"

#include "core/CKClass.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CWidget2dBase.h"

void CKNode2dFxBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pWidget);
}

void CKNode2dFxBase::Show()
{
    CScene2d* pScene = Pages().m_pManager2d->m_pSceneA;
    if (pScene && m_pWidget)
        pScene->AddWidget(*m_pWidget);
}

void CKNode2dFxBase::Hide()
{
    if (CScene2d* pScene = Pages().m_pManager2d->m_pSceneA)
        pScene->RemoveWidget(m_pWidget);
}

void CKNode2dFxBase::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_Reserved, true);
}

void CKNode2dFxBase::Stop()
{
    Super::Stop();
    SetFxFlags(k_Reserved, false);
}
