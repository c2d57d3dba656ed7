#include "render/CVideoManager.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CRenderList.h"
#include "render/CScreenFxBase.h"

#include <algorithm>

static const CKClassDescriptor<CVideoManager> s_Descriptor;

CVideoManager::CVideoManager()
{
    Pages().m_pVideoManager = this;
}

CVideoManager::~CVideoManager()
{
    Pages().m_pVideoManager = nullptr;
}

void CVideoManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pLinkedEffect);
    else if (a_rIo.IsIn(CKLoadContext::Game))
    {
        a_rIo.Counted<u32>(m_apPlayList);
        a_rIo.Unused(std::array{0.5f, 0.5f});
        std::erase(m_apPlayList, nullptr);
    }
}

void CVideoManager::Unload()
{
    Super::Unload();
    m_pLinkedEffect = nullptr;
}

void CVideoManager::ReleaseLinks()
{
    m_pLinkedEffect = nullptr;
    m_apPlayList.clear();
}

// Players may stop and start others meanwhile.
template <class Operation, class... T>
void CVideoManager::SendToPlaying(Operation a_Operation, const T&... a_rArguments)
{
    for (std::size_t i = 0; i < m_apPlaying.size();)
    {
        CKVideoPlayerBase* pPlayer = m_apPlaying[i];
        (pPlayer->*a_Operation)(a_rArguments...);
        if (i < m_apPlaying.size() && m_apPlaying[i] == pPlayer)
            ++i;
    }
}

void CVideoManager::Update(const CKTimer&)
{
    SendToPlaying(&CKVideoPlayerBase::Update);
}

void CVideoManager::QueueForRender(const CRenderView& a_rView, f32)
{
    SendToPlaying(&CKVideoPlayerBase::Advance, a_rView.m_rTimer);
}

void CVideoManager::Draw(const CKTimer&)
{
    SendToPlaying(&CKVideoPlayerBase::Draw);
}

void CVideoManager::PausePlaying()
{
    SendToPlaying(&CKVideoPlayerBase::Pause);
}

void CVideoManager::ResumePlaying()
{
    SendToPlaying(&CKVideoPlayerBase::Resume);
}

// Not those that begin because another has ended.
void CVideoManager::StopAll()
{
    for (CKVideoPlayerBase* pPlayer : std::vector(m_apPlaying))
        pPlayer->Stop();
    if (m_pLinkedEffect)
        m_pLinkedEffect->m_ui32RenderFlags &= ~CScreenFxBase::k_ui32On;
}

void CVideoManager::PauseAll()
{
    m_apPaused.clear();
    for (CKVideoPlayerBase* pPlayer : m_apPlaying)
        if (!pPlayer->IsPaused())
        {
            pPlayer->Pause();
            m_apPaused.push_back(pPlayer);
        }
}

void CVideoManager::ResumeAll()
{
    for (CKVideoPlayerBase* pPlayer : std::exchange(m_apPaused, {}))
        pPlayer->Resume();
}

void CVideoManager::OnLanguageChanged(u32 a_ui32Value, u32)
{
    if (static_cast<u8>(a_ui32Value) == 0)
        for (CKVideoPlayerBase* pPlayer : m_apPlayList)
            pPlayer->ReopenForLanguage();
}

CKVideoPlayerBase* CVideoManager::FindOnScreen() const
{
    const auto found = std::ranges::find(m_apPlaying, false, &CKVideoPlayerBase::IsTexturePlayer);
    return found == m_apPlaying.end() ? nullptr : *found;
}

void CVideoManager::StopFirstPlayingVideo()
{
    if (CKVideoPlayerBase* pPlayer = FindOnScreen())
        pPlayer->Stop();
}

bool CVideoManager::HasLetterboxedVideo() const
{
    return std::ranges::any_of(m_apPlaying, [](const CKVideoPlayerBase* a_pPlayer)
                               { return a_pPlayer->HasFlag(CKVideoPlayerBase::k_KeepAspect); });
}

void CVideoManager::PlayLoadingVideo()
{
    if (!m_pLoadingPlayer)
        return;
    m_pLoadingPlayer->Stop();
    m_pLoadingPlayer->m_ui32Flags |= CKVideoPlayerBase::k_Unmanaged;
    m_pLoadingPlayer->Play();
}

void CVideoManager::UpdateLoadingVideo(const CKTimer& a_rTimer)
{
    if (!m_pLoadingPlayer || !m_pLoadingPlayer->IsPlaying())
        return;
    m_pLoadingPlayer->Update();
    m_pLoadingPlayer->Advance(a_rTimer);
    m_pLoadingPlayer->Draw();
}

// Also one that has ended, or never began.
void CVideoManager::StopLoadingVideo()
{
    if (CKVideoPlayerBase* pPlayer = std::exchange(m_pLoadingPlayer, nullptr))
    {
        pPlayer->Stop();
        pPlayer->m_ui32Flags &= ~CKVideoPlayerBase::k_Unmanaged;
    }
}

void CVideoManager::AddPlayer(CKVideoPlayerBase& a_rPlayer)
{
    if (!a_rPlayer.IsPlaying())
        m_apPlaying.push_back(&a_rPlayer);
}

void CVideoManager::RemovePlayer(CKVideoPlayerBase& a_rPlayer)
{
    std::erase(m_apPlaying, &a_rPlayer);
    std::erase(m_apPaused, &a_rPlayer);
}

void CVideoManager::SuspendStreams()
{
    if (m_ui32Suspensions++ == 0)
        Pages().m_pSoundManager->StopStreamsAndWait();
}

void CVideoManager::ReleaseStreams()
{
    if (m_ui32Suspensions != 0 && --m_ui32Suspensions == 0)
        Pages().m_pSoundManager->m_StreamManager.m_bSuspended = false;
}

void CVideoManager::MuteEffects()
{
    CKSoundManager& rSound = *Pages().m_pSoundManager;
    if (std::exchange(rSound.m_bMutedByVideo, true))
        return;
    rSound.m_fSavedEffectsVolume = rSound.m_fEffectsVolume;
    rSound.SetEffectsVolume(0.0f);
}

void CVideoManager::UnmuteEffects()
{
    CKSoundManager& rSound = *Pages().m_pSoundManager;
    if (std::exchange(rSound.m_bMutedByVideo, false))
        rSound.SetEffectsVolume(rSound.m_fSavedEffectsVolume);
}
