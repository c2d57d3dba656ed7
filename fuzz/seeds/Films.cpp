// Films in the scene; and on the screen, while the level is read and when it begins.

#include "authoring/Effects.h"
#include "engine/CKGameVideo.h"
#include "fuzz/SeedLevel.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "render/CRenderer.h"
#include "render/CVideoManager.h"

namespace
{
video::FilmDraft MakeFilm(u32 a_ui32Frames)
{
    video::FilmDraft draft = {
        .m_i32Width = 16, .m_i32Height = 16, .m_ui32FrameCount = a_ui32Frames, .m_ui32KeyFrameDistance = 2};
    draft.m_Paint = [](u32, gfx::Image&) {};
    draft.m_aSoundTracks = {{8000, 1, std::vector<i16>(64)}};
    return draft;
}

class FilmSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddFilms();
    void AddScreenFilms();
};
const SeedScene s_aScenes[] = {
    {"films", &FilmSeeds::AddFilms},
    {"screen-films", &FilmSeeds::AddScreenFilms},
};

void FilmSeeds::AddFilms()
{
    CKVideoPlayerBase* pFilm = m_rWorld.AddFilm("FILM.MKV", MakeFilm(6));
    pFilm->m_pTargetTexture = m_pTexture;
    m_rLevel.m_Contents.m_apObjects.push_back(pFilm);
    AddGeometry(*AddNode());

    auto* pSegment = Add<CKVideoSegment>();
    pSegment->m_pPlayer = pFilm;
    pSegment->m_ui32JumpFrame = 2;
    pSegment->m_ui32LoopFrame = 3;
    pSegment->m_ui32EndFrame = 5;
}

void FilmSeeds::AddScreenFilms()
{
    CKVideoPlayerBase* pLoading = m_rWorld.AddFilm("LOADING.MKV", MakeFilm(3));
    pLoading->m_ui32Flags |= CKVideoPlayerBase::k_Loop;
    m_rWorld.m_GameManager.m_pDefaultLoadingVideo = m_rLevel.m_pEntry->m_pLoadingVideo = pLoading;

    auto* pOpening = m_rWorld.NewGameData<CKGameVideo>("opening");
    pOpening->m_pVideo = m_rWorld.AddFilm("OPENING.MKV", MakeFilm(2));
    pOpening->m_pVideo->m_ui32Flags |= CKVideoPlayerBase::k_MuteEffects | CKVideoPlayerBase::k_InMemory;
    pOpening->m_pOwner = m_rLevel.m_pEntry;
    m_rLevel.m_pEntry->m_Items.push_back(pOpening);
    m_rWorld.m_GameManager.m_pStartLevel = m_rLevel.m_pEntry;
    m_rWorld.m_GameManager.m_pIntroVideo = pOpening->m_pVideo;

    CVideoManager& rFilms = *m_rLevel.m_pGraphic->m_pRenderer->m_pVideoManager;
    rFilms.m_pLinkedEffect = Add<CColorizedScreenFx>();
    m_rLevel.m_Contents.m_apObjects.insert(m_rLevel.m_Contents.m_apObjects.end(), {&rFilms, pLoading});
}
} // namespace
