// The film that opens the game, and the one of the loading screen. Both are there before the levels.

#include "authoring/World.h"
#include "render/CKVideoPlayerBase.h"
#include "sample/films/FilmArt.h"

static void AddFilms(World& a_rWorld)
{
    CKQ4GameManager& rGame = a_rWorld.m_GameManager;
    rGame.m_pDefaultLoadingVideo = a_rWorld.AddFilm("FILMS\\LOADING.MKV", MakeLoadingFilm());
    rGame.m_pDefaultLoadingVideo->m_ui32Flags |= CKVideoPlayerBase::k_Loop;
    rGame.m_pIntroVideo = a_rWorld.AddFilm("FILMS\\OPENING.MKV", MakeOpeningFilm());
    rGame.m_pIntroVideo->m_ui32Flags |= CKVideoPlayerBase::k_MuteEffects;
    rGame.m_pSecondVideo = a_rWorld.AddPlayer(*rGame.m_pIntroVideo); // for those who wait at the title
}
static const Topic s_Topic(Topic::Game, AddFilms);
