#include "game/manager/CKBirdRescue.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKTimer.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "render/CKVideoPlayerBase.h"

#include <utility>

static void ShowNotice(const CKQ4GameManager& a_rGame, const CKLocText* a_pTitle)
{
    auto* pCentre = a_rGame.GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre);
    if (pCentre && a_pTitle)
        pCentre->ShowNotice(a_pTitle, {});
}

void CKBirdRescue::Begin(CKQ4GameManager& a_rGame, CKCameraBeacon* a_pBeacon, CKQ4GameBirdCluster* a_pCluster)
{
    constexpr f32 k_fDuration = 3.0f;
    End(a_rGame);
    m_bRunning = true;
    m_fTime = k_fDuration;
    m_pBeacon = a_pBeacon;
    m_pCluster = a_pCluster;
    HoldHeroes(a_rGame, true);
    if (a_pBeacon)
        a_pBeacon->SetActive(true);
}

void CKBirdRescue::HoldHeroes(CKQ4GameManager& a_rGame, bool a_bHold) const
{
    a_rGame.SetHeroesInputLocked(m_pCluster, a_bHold);
    a_rGame.SetHeroesInvulnerable(m_pCluster, a_bHold);
}

void CKBirdRescue::LookAway()
{
    if (CKCameraBeacon* pBeacon = std::exchange(m_pBeacon, nullptr))
        pBeacon->SetActive(false);
}

void CKBirdRescue::Update(CKQ4GameManager& a_rGame, const CKTimer& a_rTimer)
{
    if (!m_bRunning || !a_rTimer.IsRunning())
        return;
    HoldHeroes(a_rGame, true); // again, once a restart has set them free
    if (!std::exchange(m_bAnnounced, true))
        ShowNotice(a_rGame, a_rGame.GetText(GameText::AllBirdsFree));
    CKVideoPlayerBase* pFilm = m_pCluster ? m_pCluster->m_pVideo : nullptr;
    if (m_fTime > 0.0f)
    {
        m_fTime -= a_rTimer.FrameTime();
        if (m_fTime > 0.0f)
            return;
        LookAway();
        if (pFilm)
        {
            pFilm->m_ui32Flags |= CKVideoPlayerBase::k_Cinematic;
            pFilm->Play();
        }
    }
    if (pFilm && pFilm->IsPlaying())
        return;
    CKQ4GameBirdCluster* pCluster = m_pCluster;
    End(a_rGame);
    if (!pCluster)
        return;
    ShowNotice(a_rGame, pCluster->m_pEndNoticeText);
    pCluster->m_EndEvents.Send(pCluster);
}

void CKBirdRescue::End(CKQ4GameManager& a_rGame)
{
    if (!m_bRunning)
        return;
    LookAway();
    HoldHeroes(a_rGame, false);
    *this = {};
}
