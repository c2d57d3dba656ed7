#include "script/cinematics/CKLetterbox.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboard2d.h"

void CKLetterbox::Look::Join(const Look& a_rOther)
{
    if (a_rOther.GetShownHeight() * a_rOther.m_BarColour.a > GetShownHeight() * m_BarColour.a)
    {
        m_fBarHeight = a_rOther.m_fBarHeight;
        m_fOutside = a_rOther.m_fOutside;
        m_BarColour = a_rOther.m_BarColour;
    }
    if (a_rOther.m_FadeColour.a > m_FadeColour.a)
        m_FadeColour = a_rOther.m_FadeColour;
}

void CKLetterbox::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pUpperBar, m_pLowerBar, m_pFade);
}

void CKLetterbox::Show(const Look& a_rLook)
{
    m_Shown = a_rLook;
    const f32 centre = 0.5f * a_rLook.m_fBarHeight - a_rLook.m_fOutside;
    Place(m_pUpperBar, a_rLook.m_BarColour, a_rLook.m_fBarHeight, 1.0f - centre);
    Place(m_pLowerBar, a_rLook.m_BarColour, a_rLook.m_fBarHeight, centre);
    Place(m_pFade, a_rLook.m_FadeColour, 1.0f, 0.5f);
}

void CKLetterbox::Place(CBillboard2d* a_pPicture, CKColour a_Colour, f32 a_fHeight, f32 a_fCentre)
{
    constexpr f32 k_fWidth = 1.5f; // of the picture, whatever its shape
    CScene2d* pScene = Pages().m_pManager2d->m_pSceneA;
    if (!a_pPicture || !pScene)
        return;
    if (a_Colour.a == 0)
    {
        pScene->RemoveWidget(a_pPicture);
        return;
    }
    if (a_pPicture->m_pOwner != pScene)
        pScene->AddWidget(*a_pPicture);
    a_pPicture->m_bWidthOfScreen = true;
    a_pPicture->SetSize({k_fWidth, a_fHeight});
    a_pPicture->SetPosition({0.5f, a_fCentre});
    a_pPicture->SetColor(a_Colour);
}
