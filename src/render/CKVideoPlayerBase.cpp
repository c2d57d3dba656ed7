// A player's data, and how it starts and stops.

#include "render/CKVideoPlayerBase.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKSavingManager.h"
#include "events/CKCallbackDescriptor.h"
#include "platform/video/Film.h"
#include "render/CKSrvCinematicBase.h"
#include "render/CKVideoSegment.h"
#include "render/CVideoManager.h"
#include "render/TextureIo.h"

#include <cstdio>

CKVideoPlayerBase::CKVideoPlayerBase() = default;
CKVideoPlayerBase::~CKVideoPlayerBase() = default;

void CKVideoPlayerBase::TransferBody(CKBodyIo& a_rIo)
{
    constexpr std::size_t k_LongestName = 259;
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_EndEvents, m_pTargetTexture);
    else if (a_rIo.IsIn(CKLoadContext::Game))
    {
        u32 ui32Flags = m_ui32Flags;
        a_rIo.Fields(ui32Flags);
        a_rIo.Text(m_sFileName, k_LongestName);
        a_rIo.Fields(m_ui32Opacity, m_fAspectRatio);
        if (a_rIo.IsReading())
            m_ui32Flags = ui32Flags & ~(k_Playing | k_Paused | k_Unmanaged | k_Cinematic);
    }
}

void CKVideoPlayerBase::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level || !IsTexturePlayer() || !m_pTargetTexture)
        return;
    SetTextureFilter(HasFlag(k_LinearFilter));
    m_pTargetTexture->m_eAddressU = m_pTargetTexture->m_eAddressV = gfx::Address::Wrap;
}

void CKVideoPlayerBase::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level || a_eSave == CKLoadContext::Game)
        Pages().m_pSavingManager->AddObject(this);
}

// A film still plays when the game is quit in the middle of it. Nobody is left to hear of its end.
void CKVideoPlayerBase::Unload()
{
    m_pSegment = nullptr;
    Close();
    m_EndEvents = {};
    m_pTargetTexture = nullptr;
}

i32 CKVideoPlayerBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MessagePlay:
        Play();
        return 0;
    case k_MessageStop:
        Stop();
        return 0;
    case k_MessageGotoFrame:
        if (const u32 ui32Frame = a_rPayload.GetValue().m_ui32; IsPlaying())
            RequestGotoKeyFrame(ui32Frame);
        else
            Play(ui32Frame);
        return 0;
    default:
        return 1;
    }
}

i32 CKVideoPlayerBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    constexpr u32 k_ui32CurrentFrame = 5;
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32CurrentFrame)
        return 1;
    a_rDescriptor.SetIntCallback<&CKVideoPlayerBase::GetCurrentFrame>();
    return 0;
}

i32 CKVideoPlayerBase::Play(u32 a_ui32Frame, CKVideoSegment* a_pSegment)
{
    if (m_UpdatesSinceSkip) // it is about to stop, and wouldn't free the world a second time
    {
        Stop();
        SetFlag(k_Cinematic, true);
    }
    if (!IsPlaying() && !IsTexturePlayer())
    {
        CKSrvCinematicBase::Get().ForgetVideo();
        for (CVideoManager& rManager = *Pages().m_pVideoManager; rManager.IsAnyVideoPlaying();)
            rManager.StopFirstPlayingVideo();
    }
    if (HasFlag(k_Cinematic))
    {
        Pages().m_pGameManager->FreezeWorld(); // pauses the films that play
        Resume();
    }
    SetSegment(a_pSegment);
    if (StartAt(a_pSegment ? a_pSegment->m_ui32StartFrame : a_ui32Frame) != 1)
        return 0;
    if (IsManaged())
        HideWhatIsBehind();
    return 1;
}

i32 CKVideoPlayerBase::StartAt(u32 a_ui32Frame)
{
    if (IsPlaying())
        return 1;
    Prepare();
    if (a_ui32Frame == 1 && IsManaged())
        SendMessage(*Pages().m_pGameManager, k_MessagePlay, this);
    if (!m_pFilm)
    {
        Close();
        AnnounceEnd();
        return 0;
    }
    CreateRaster();
    if (IsManaged())
    {
        SilenceGame();
        Pages().m_pVideoManager->AddPlayer(*this);
    }
    SetFlag(k_Playing, true);
    SetFlag(k_Ended, false);
    m_ui32RunFlags = k_NothingCopied;
    m_FailedFrame.reset();
    SetOpacity(m_ui32Opacity);
    RequestGotoKeyFrame(a_ui32Frame);
    Resume();
    return 1;
}

i32 CKVideoPlayerBase::Prepare()
{
    if (!m_pFilm)
        m_pFilm = Open();
    if (!m_pFilm)
        Complain("is missing or can't be read");
    return m_pFilm ? 1 : 0;
}

void CKVideoPlayerBase::Complain(const char* a_szWhat)
{
    if (!std::exchange(m_bComplained, true))
        std::fprintf(stderr, "the film %s %s\n", m_sFileName.c_str(), a_szWhat);
}

void CKVideoPlayerBase::CreateRaster()
{
    constexpr i32 k_i32Depth = 32;
    if (!m_pFilm->HasPictures())
        return;
    m_pRaster = gfx::Raster::Create(gfx::RasterKind::Texture, m_pFilm->GetWidth(), m_pFilm->GetHeight(), k_i32Depth,
                                    !HasFlag(k_HasAlpha));
    if (IsTexturePlayer() && m_pTargetTexture)
        m_pTargetTexture->SetRaster(m_pRaster);
}

void CKVideoPlayerBase::DestroyRaster()
{
    if (m_pRaster && IsTexturePlayer() && m_pTargetTexture)
        m_pTargetTexture->SetRaster(nullptr);
    m_pRaster = nullptr;
}

void CKVideoPlayerBase::SilenceGame() const
{
    if (!HasFlag(k_KeepStreams))
        Pages().m_pVideoManager->SuspendStreams();
    if (HasFlag(k_MuteEffects))
        CVideoManager::MuteEffects();
}

void CKVideoPlayerBase::Pause()
{
    SetFlag(k_Paused, true);
    if (m_pFilm)
        m_pFilm->Pause(true);
}

void CKVideoPlayerBase::Resume()
{
    SetFlag(k_Paused, false);
    if (m_pFilm)
        m_pFilm->Pause(false);
}

void CKVideoPlayerBase::Stop()
{
    if (!IsPlaying())
        return;
    Close();
    AnnounceEnd();
}

// Gives back all that a start has taken.
void CKVideoPlayerBase::Close()
{
    if (IsPlaying() && IsManaged())
    {
        Pages().m_pVideoManager->RemovePlayer(*this);
        if (!HasFlag(k_KeepStreams))
            Pages().m_pVideoManager->ReleaseStreams();
        CVideoManager::UnmuteEffects();
    }
    DestroyRaster();
    SetSegment(nullptr);
    SetFlag(k_Playing | k_Paused | k_Ended, false);
    m_pFilm.reset();
}

void CKVideoPlayerBase::AnnounceEnd()
{
    const bool bSkipped = std::exchange(m_UpdatesSinceSkip, std::nullopt).has_value();
    if (HasFlag(k_Cinematic) && !bSkipped) // it still holds the world
        Pages().m_pGameManager->UnfreezeWorld();
    SetFlag(k_Cinematic, false);
    if (!IsManaged())
        return;
    m_EndEvents.Send(this);
    SendMessage(*Pages().m_pGameManager, k_MessageStop, this);
}

void CKVideoPlayerBase::ReopenForLanguage()
{
    if (HasFlag(k_Unmanaged | k_InMemory) || !m_pFilm || m_pFilm->CountSoundTracks() < 2)
        return;
    const u32 ui32Frame = m_pFilm->GetFrame();
    const bool bPlayed = IsPlaying();
    Stop();
    Reopen();
    if (bPlayed && Play() == 1)
        RequestGotoKeyFrame(ui32Frame);
}

void CKVideoPlayerBase::Reopen()
{
    Close();
    Prepare();
}

void CKVideoPlayerBase::RequestGotoKeyFrame(u32 a_ui32Near)
{
    if (m_pFilm)
        RequestGotoFrame(m_pFilm->FindKeyFrame(a_ui32Near));
}

void CKVideoPlayerBase::AttachSegment(CKVideoSegment& a_rSegment)
{
    SetSegment(&a_rSegment);
    RequestGotoKeyFrame(a_rSegment.m_ui32StartFrame);
}

void CKVideoPlayerBase::SetSegment(CKVideoSegment* a_pSegment)
{
    if (m_pSegment && m_pSegment != a_pSegment)
        m_pSegment->MarkIdle();
    m_pSegment = a_pSegment;
}

u32 CKVideoPlayerBase::GetCurrentFrame() const
{
    return m_pFilm && IsPlaying() ? m_JumpTarget.value_or(m_pFilm->GetFrame()) : 0;
}

u32 CKVideoPlayerBase::GetFrameCount() const
{
    return m_pFilm ? m_pFilm->GetFrameCount() : ~0u;
}

f32 CKVideoPlayerBase::GetFrameRate() const
{
    return m_pFilm ? static_cast<f32>(m_pFilm->GetFrameRate()) : 0.0f;
}

f32 CKVideoPlayerBase::GetCurrentTime() const
{
    return m_pFilm ? static_cast<f32>(m_pFilm->GetFrame()) / GetFrameRate() : 0.0f;
}

void CKVideoPlayerBase::SetOpacity(u32 a_ui32Opacity)
{
    m_ui32Opacity = a_ui32Opacity;
    m_eBlendMode = a_ui32Opacity == k_ui32Opaque ? CDrawMode::Opaque : CDrawMode::Blended;
}

void CKVideoPlayerBase::SetTextureFilter(bool a_bLinear)
{
    SetFlag(k_LinearFilter, a_bLinear);
    if (IsTexturePlayer() && m_pTargetTexture)
        m_pTargetTexture->m_eFilter = a_bLinear ? gfx::Filter::Linear : gfx::Filter::Nearest;
}

void CKVideoPlayerBase::SetFlag(u32 a_ui32Flags, bool a_bOn)
{
    if (a_bOn)
        m_ui32Flags |= a_ui32Flags;
    else
        m_ui32Flags &= ~a_ui32Flags;
}
