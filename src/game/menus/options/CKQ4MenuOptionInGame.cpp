#include "game/menus/options/CKQ4MenuOptionInGame.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "render/CKVideoPlayerBase.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuOptionInGame> s_Descriptor;

static constexpr u32 k_ui32Speech = 0; // of the launcher

CKQ4MenuOptionInGame::CKQ4MenuOptionInGame()
    : CKClass({.m_ui8Screen = Screen::k_OptionInGame, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuOptionInGame::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSpeech);
}

void CKQ4MenuOptionInGame::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_eStep = Step::WaitsForPicture;
    else if (a_ePhase == CKStatePhase::Update)
        FollowFilm();
    else
    {
        ResumeCurrentVideo();
        if (m_pSpeech)
            m_pSpeech->StopSekens(k_ui32Speech, false);
    }
}

void CKQ4MenuOptionInGame::FollowFilm()
{
    constexpr u32 k_ui32LastFrame = 1601;
    constexpr f32 k_fHoldTime = 0.15f;
    const CKVideoPlayerBase* pFilm = CKQ4GameManager::Get()->GetCurrentVideo();
    if (m_eStep == Step::WaitsForPicture && pFilm && pFilm->GetCurrentFrame() > k_ui32LastFrame)
    {
        PauseCurrentVideo();
        m_fHoldTime = k_fHoldTime;
        m_eStep = Step::Holds;
    }
    else if (m_eStep == Step::Holds && (m_fHoldTime -= GetFrameTime()) <= 0.0f)
    {
        Speak();
        m_eStep = Step::Speaks;
    }
    else if (m_eStep == Step::Speaks && !(m_pSpeech && m_pSpeech->IsSekensActive(k_ui32Speech)))
        ResumeCurrentVideo();
}

void CKQ4MenuOptionInGame::Speak() const
{
    if (!m_pSpeech || !m_pSpeech->HasSekens(k_ui32Speech))
        return;
    if (!m_pSpeech->IsSekensActive(k_ui32Speech))
        m_pSpeech->PlaySekens(k_ui32Speech);
    const auto& rapElements = m_pSpeech->m_apSekens[k_ui32Speech]->m_apElements;
    const CKLocText* pText = rapElements.empty() ? nullptr : rapElements.front()->GetLineText();
    if (CText2d* pLine = GetBoundObject<CText2d>(k_Line); pLine && pText)
        pLine->SetLocText(pText);
}
