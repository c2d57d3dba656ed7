#include "game/menus/CKPageFilm.h"

#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKPlayerBase.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "render/CKVideoPlayerBase.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CKInterfaceButton.h"

CKVideoPlayerBase* CKPageFilm::FindFilm(const CKInterfaceButton& a_rButton)
{
    const auto& raFilms = a_rButton.m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms;
    return raFilms.empty() ? nullptr : raFilms.front().m_pPlayer;
}

void CKPageFilm::Follow(const CKInterfaceButton& a_rButton, u32 a_ui32Words)
{
    CKVideoPlayerBase* pFilm = FindFilm(a_rButton);
    if (m_pFilm || !pFilm || !pFilm->IsPlaying())
        return;
    m_pFilm = pFilm;
    m_ui32Words = a_ui32Words;
    m_rPage.m_ui32Flags |= CKMenuInterfaceBase::k_Deaf;
    m_rPage.ResumeFlash(false);
    CKQ4GameManager::Get()->m_Pointers.Hide();
    Pages().m_pInput->ClearInputStates();
    if (!m_pWords || m_pWords->IsSekensActive(a_ui32Words))
        return;
    if (CKSekens* pWords = GetListItem(m_pWords->m_apSekens, a_ui32Words))
        pWords->AttachVideo(*pFilm);
    m_pWords->PlaySekens(a_ui32Words);
}

void CKPageFilm::Update()
{
    if (!m_pFilm)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.m_Pointers.Hide();
    if (m_pFilm->IsPlaying())
    {
        if (!rGame.IsMenuActionHeld())
            return;
        m_pFilm->Stop();
        Pages().m_pInput->ClearInputStates(); // the same key would leave the page
    }
    rGame.GetCopyPlayer()->UpdateProfile(); // pages that begin with what was saved know that it has been seen
    ShowPage();
}

void CKPageFilm::ShowPage()
{
    Forget();
    m_rPage.m_ui32Flags &= ~CKMenuInterfaceBase::k_Deaf;
    m_rPage.ResumeFlash(true);
    m_rPage.ReplayCurrentVideo();
}

void CKPageFilm::Forget()
{
    if (std::exchange(m_pFilm, nullptr) && m_pWords)
        m_pWords->StopSekens(m_ui32Words, true);
}
