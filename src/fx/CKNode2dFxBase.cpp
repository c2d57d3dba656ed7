#include "fx/CKNode2dFxBase.h"

#include "core/CKClass.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboardPart2d.h"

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

void CKNode2dFxBase::SetPicture(gfx::Ref<gfx::Texture> a_pTexture, CDrawMode a_eDrawMode)
{
    CBillboardPart2d* pPicture = m_pWidget ? m_pWidget->GetPicture() : nullptr;
    if (!pPicture)
        return;
    pPicture->SetTexture(std::move(a_pTexture));
    pPicture->m_eDrawMode = a_eDrawMode;
}

void CKNode2dFxBase::PlacePicture(CKColour a_Color, const CKVector2& a_vSize, const CKVector2& a_vMiddle,
                                  f32 a_fDegrees)
{
    CBillboardPart2d* pPicture = m_pWidget ? m_pWidget->GetPicture() : nullptr;
    if (!pPicture)
        return;
    pPicture->SetColor(a_Color);
    pPicture->SetSize(a_vSize);
    pPicture->m_bWidthOfScreen = true;
    m_pWidget->SetPosition(a_vMiddle);
    m_pWidget->m_fAngle = a_fDegrees;
}
