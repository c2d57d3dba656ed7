// What a player does for each picture of the game.

#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "platform/video/Film.h"
#include "render/CKGraphic.h"
#include "render/CKSrvCinematicBase.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "render/CRenderer.h"

#include <utility>

void CKVideoPlayerBase::Update()
{
    if (HasFlag(k_Cinematic) && !Pages().m_pGameLoop->m_bInBlockedFrame && !UpdateSkip())
        return;
    if (IsManaged())
        HideWhatIsBehind();
    m_ui32RunFlags &= ~k_FrameDue;
    if (m_ui32RunFlags & k_ReadError)
        RecoverFromReadError();
    if (!m_pFilm)
        return;
    if (IsManaged())
        SetVolumes(*m_pFilm);
    if (m_JumpTarget)
        m_pFilm->GotoFrame(*std::exchange(m_JumpTarget, std::nullopt));
    if (m_pFilm->IsFrameDue())
        m_ui32RunFlags |= k_FrameDue;
}

// A cinematic film that is skipped, or has ended, covers the world until that has come to life. False: it has stopped.
bool CKVideoPlayerBase::UpdateSkip()
{
    constexpr u32 k_ui32UpdatesAfterSkip = 4;
    CKSrvCinematicBase& rCinematics = CKSrvCinematicBase::Get();
    if (m_UpdatesSinceSkip)
    {
        if (++*m_UpdatesSinceSkip > k_ui32UpdatesAfterSkip)
            Stop();
    }
    else if (rCinematics.ConfirmVideoSkip(*this) || HasFlag(k_Ended))
    {
        m_UpdatesSinceSkip = 0;
        Pages().m_pGameManager->UnfreezeWorld();
        Pause();
        rCinematics.SkipVideo();
    }
    else
        rCinematics.UpdatePlayingVideo();
    return IsPlaying();
}

void CKVideoPlayerBase::HideWhatIsBehind() const
{
    u32& rui32Skipped = Pages().m_pGraphic->m_pRenderer->m_ui32Flags;
    if (!HasFlag(k_KeepOverlays) && !(m_ui32RunFlags & k_ShowOverlays))
        rui32Skipped |= CRenderer::k_SkipOverlay;
    if (!HasFlag(k_KeepWorld) && !(m_ui32RunFlags & k_ShowWorld))
        rui32Skipped |= CRenderer::k_SkipScene;
}

// The file is opened anew, once for each place where it fails. The loading screen's film is in memory, and stays as it
// is.
void CKVideoPlayerBase::RecoverFromReadError()
{
    m_ui32RunFlags &= ~k_ReadError;
    const u32 ui32Frame = GetCurrentFrame();
    const bool bMayRetry = IsManaged() && std::exchange(m_FailedFrame, ui32Frame) < ui32Frame;
    m_pFilm.reset();
    if (bMayRetry && TryReopen(ui32Frame))
        return;
    Complain("can't be read to its end");
    SetFlag(k_Ended, true);
}

bool CKVideoPlayerBase::TryReopen(u32 a_ui32Frame)
{
    m_pFilm = Open();
    if (!m_pFilm)
        return false;
    m_pFilm->Pause(IsPaused());
    RequestGotoFrame(a_ui32Frame);
    return true;
}

void CKVideoPlayerBase::Advance(const CKTimer& a_rTimer)
{
    if ((IsManaged() && !FollowClock(a_rTimer)) || IsPaused() || !(m_ui32RunFlags & k_FrameDue))
        return;
    m_ui32RunFlags &= ~k_FrameDue;
    while (PassFrame())
        ;
}

// False while the game's clock is suspended, and the film with it.
bool CKVideoPlayerBase::FollowClock(const CKTimer& a_rTimer)
{
    const bool bSuspended = a_rTimer.m_i32Mode == CKTimer::k_Suspended;
    if (bSuspended && !IsPaused())
    {
        Pause();
        m_ui32RunFlags |= k_PausedByClock;
    }
    else if (!bSuspended && m_ui32RunFlags & k_PausedByClock)
    {
        Resume();
        m_ui32RunFlags &= ~k_PausedByClock;
    }
    return !bSuspended;
}

// True: this frame came too late to be shown, and the next one is due.
bool CKVideoPlayerBase::PassFrame()
{
    if (m_pSegment)
    {
        const bool bJumps = m_pSegment->IsAtJump();
        SetFlag(k_Ended, m_pSegment->Step());
        if (bJumps)
            return false;
    }
    m_pFilm->DecodeFrame();
    if (m_pFilm->GetFrame() == m_pFilm->GetFrameCount() && !HasFlag(k_Loop))
        SetFlag(k_Ended, true);
    if (m_pFilm->HasReadError())
        m_ui32RunFlags |= k_ReadError;

    const bool bGoesOn = !HasFlag(k_Ended) && !m_pFilm->HasReadError();
    const bool bLate = bGoesOn && m_pFilm->ShouldSkip();
    if (!bLate)
        CopyFrame();
    if (bGoesOn)
        m_pFilm->NextFrame();
    return bLate;
}

void CKVideoPlayerBase::CopyFrame()
{
    if (!m_pRaster)
        return;
    if (m_pFilm->CopyFrame(m_pRaster->Lock(), m_pRaster->m_i32Width, m_pRaster->m_i32Height))
        m_ui32RunFlags &= ~k_NothingCopied;
    m_pRaster->Unlock();
}

void CKVideoPlayerBase::Draw()
{
    if (m_pRaster && !IsTexturePlayer() && !(m_ui32RunFlags & k_NothingCopied))
        DrawFrame(*m_pRaster);
    if (HasFlag(k_Ended) && !HasFlag(k_Cinematic))
        Stop();
}
