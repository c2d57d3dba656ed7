// What is seen when a level begins, and when a hero is down: the view rises above him, or watches him sink into the
// dark.

#include "camera/CKCamera.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "sample/ui/Screens.h"

static void AddOpeningFade(SampleLevel& a_rLevel)
{
    CColorizedScreenFx& rFade = *(a_rLevel.m_pGameManager->m_pScreenFx = a_rLevel.New<CColorizedScreenFx>());
    rFade.SetFlags(CColorizedScreenFx::k_IgnoresPause, true); // a page may open at once
    a_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(rFade);
}

void AddFades(SampleLevel& a_rLevel)
{
    AddOpeningFade(a_rLevel);
    CKKnockOut& rKnockOut = a_rLevel.m_pGameManager->m_KnockOut;
    rKnockOut.m_pEntryCameraA = a_rLevel.New<CKCamera>();
    rKnockOut.m_pEntryCameraB = a_rLevel.New<CKCamera>();
    for (CKCamera* pCamera : {rKnockOut.m_pEntryCameraA, rKnockOut.m_pEntryCameraB})
        pCamera->m_fBlendTime = 0.4f;

    rKnockOut.m_pEntryOverlay = a_rLevel.New<CColorizedScreenFx>();
    a_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*rKnockOut.m_pEntryOverlay);
    CColorizedScreenData& rDark = *(rKnockOut.m_pEntryOverlayFx = a_rLevel.New<CColorizedScreenData>());
    rDark.m_ColorA = {24, 16, 32, 0};
    rDark.m_ColorB = {24, 16, 32, 255};
    rDark.m_fTimeThere = rKnockOut.m_fEntryFallDuration;
    rDark.m_eFade = CColorizedScreenFx::Fade::There;
    rDark.m_ui8Flags = CColorizedScreenData::k_StaysOn;
}
