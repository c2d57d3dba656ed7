#include "script/cinematics/CKPlayVideoCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKUtils.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKVideoPlayerBase.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKDisplayPictureCinematicBloc.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKPlayVideoCinematicBloc> s_Descriptor;

static CKSekens* GetSubtitles(const CKPlayVideoCinematicBloc::Item& a_rItem)
{
    return Pages().m_pSrvSekensor->GetSekens(u32(a_rItem.m_i32Sekens));
}

// It also ends what others say: films speak for themselves.
static void EndSpeech()
{
    SendMessage(*Pages().m_pSrvSekensor, CKSrvSekensor::k_MessageStop);
}

void CKPlayVideoCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.CountedRecords<u32>(m_aItems, [](CKBodyIo& a_rIo, Item& a_rItem) { a_rIo.Fields(a_rItem.m_pPlayer); });
    for (Item& rItem : m_aItems)
        a_rIo.Fields(rItem.m_i32Sekens);
    for (Item& rItem : m_aItems)
        a_rIo.Fields(rItem.m_bSkippable);
    a_rIo.Fields(m_fFadeTime, m_pFade);
}

void CKPlayVideoCinematicBloc::Unload()
{
    m_Current.reset();
    m_aItems.clear();
}

const CKPlayVideoCinematicBloc::Item* CKPlayVideoCinematicBloc::GetCurrent() const
{
    return m_Current ? &m_aItems[*m_Current] : nullptr;
}

bool CKPlayVideoCinematicBloc::IsItemSkippable() const
{
    return m_Current && GetCurrent()->m_bSkippable;
}

bool CKPlayVideoCinematicBloc::IsFilmOn() const
{
    return m_Current && GetCurrent()->m_pPlayer && GetCurrent()->m_pPlayer->IsPlaying();
}

void CKPlayVideoCinematicBloc::OnUpdate(const CKTimer&)
{
    if (!IsFilmOn())
        NextItem();
    if (!IsFilmOn())
        return;
    CKSekens* pSubtitles = GetSubtitles(*GetCurrent());
    if (pSubtitles && !pSubtitles->IsIdle())
        pSubtitles->SyncToVideoTime(GetCurrent()->m_pPlayer->GetCurrentTime(), true);
}

void CKPlayVideoCinematicBloc::NextItem()
{
    const std::size_t next = m_Current ? *m_Current + 1 : 0;
    if (next >= m_aItems.size())
        return Finish();
    EndSpeech();
    StopFilm();
    m_Current = next;
    Play(m_aItems[next]);
}

// A film that can't be played is over with the next update.
void CKPlayVideoCinematicBloc::Play(const Item& a_rItem)
{
    CKVideoPlayerBase* pPlayer = a_rItem.m_pPlayer;
    if (!pPlayer)
        return;
    FadeFromBlack();
    pPlayer->m_ui32Flags |= CKVideoPlayerBase::k_Cinematic;
    if (pPlayer->Play() != 1)
        return;
    Pages().m_pSrvCinematic->m_pPlayingVideoBloc = this;
    CoverPictures(true);
    CKSekens* pSubtitles = GetSubtitles(a_rItem);
    if (pSubtitles)
    {
        pSubtitles->SetExternallyDriven(true);
        Pages().m_pSrvSekensor->RequestPlay(pSubtitles);
    }
    if (pSubtitles || m_fFadeTime > 0.0f || a_rItem.m_bSkippable) // then there is a question
        pPlayer->m_ui32RunFlags |= CKVideoPlayerBase::k_ShowOverlays;
}

void CKPlayVideoCinematicBloc::StopFilm()
{
    if (IsFilmOn())
        GetCurrent()->m_pPlayer->Stop();
    CoverPictures(false);
}

// The last film covers the world until that has come to life, and stops by itself.
void CKPlayVideoCinematicBloc::OnEnd(End a_eEnd)
{
    CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
    if (rCinematics.m_pPlayingVideoBloc == this)
        rCinematics.m_pPlayingVideoBloc = nullptr;
    if (a_eEnd != End::Finished)
        StopFilm();
    CoverPictures(false);
    if (a_eEnd != End::Aborted)
        FadeFromBlack();
    EndSpeech();
}

void CKPlayVideoCinematicBloc::CoverPictures(bool a_bCovered) const
{
    if (!m_pScene)
        return;
    for (CKCinematicNodeBase* pNode : m_pScene->GetActiveNodes())
        if (auto* pPicture = CastTo<CKDisplayPictureCinematicBloc>(pNode))
            pPicture->SetVideoShowing(a_bCovered);
}

void CKPlayVideoCinematicBloc::FadeFromBlack() const
{
    if (!m_pFade || !(m_fFadeTime > 0.0f))
        return;
    m_pFade->Start({0, 0, 0, 255}, CDrawMode::Blended, CColorizedScreenFx::Layer::OverVideo,
                   CColorizedScreenFx::Fade::There, {0, 0, 0, 0}, m_fFadeTime, 1.0f);
    m_pFade->SetFlags(CColorizedScreenFx::k_IgnoresPause, true); // the film freezes the world
    m_pFade->SetOn(true);
}
