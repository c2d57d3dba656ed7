// The film that opens the game, and the one of the loading screen.

#include "authoring/World.h"
#include "engine/CKGameVideo.h"
#include "render/CKVideoPlayerBase.h"
#include "sample/films/FilmArt.h"
#include "showcase/CKHkShowOpeningFilm.h"

static void AddFilms(World& a_rWorld)
{
    CKVideoPlayerBase* pLoading = a_rWorld.AddFilm("FILMS\\LOADING.MKV", MakeLoadingFilm());
    pLoading->m_ui32Flags |= CKVideoPlayerBase::k_Loop;
    a_rWorld.m_GameManager.m_pDefaultLoadingVideo = pLoading;
    for (CKGameLevel* pLevel : a_rWorld.m_GameManager.m_pGameStructure->m_Levels)
        pLevel->m_pLoadingVideo = pLoading;

    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    auto* pOpening = a_rWorld.NewGameData<CKGameVideo>("opening film");
    pOpening->m_pVideo = a_rWorld.AddFilm("FILMS\\OPENING.MKV", MakeOpeningFilm());
    pOpening->m_pVideo->m_ui32Flags |= CKVideoPlayerBase::k_MuteEffects;
    pOpening->m_pOwner = rLevel.m_pEntry;
    rLevel.m_pEntry->m_Items.push_back(pOpening);
    rLevel.AddActor<CKHkShowOpeningFilm>()->m_pFilm = pOpening;
}
static const Topic s_Topic(Topic::Life, AddFilms);
