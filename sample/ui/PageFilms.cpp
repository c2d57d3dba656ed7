#include "sample/ui/PageFilms.h"

#include "game/menus/CKPageFilm.h"
#include "render/CKVideoPlayerBase.h"
#include "script/speech/CKSekensLauncherCpnt.h"

void PrepareForPage(CKVideoPlayerBase& a_rFilm)
{
    a_rFilm.m_ui32Flags |= CKVideoPlayerBase::k_KeepOverlays | CKVideoPlayerBase::k_MuteEffects;
}

void AddWordsToFilm(Screens& r, CKPageFilm& a_rFilm, const Words& a_raWords)
{
    constexpr Person k_Writer = {"Writer", nullptr};
    constexpr f32 k_fSeconds = 600.0f; // longer than any film, wherever its part of it lies
    if (!a_rFilm.m_pWords)
        a_rFilm.m_pWords = r.m_rLevel.New<CKSekensLauncherCpnt>();
    a_rFilm.m_pWords->m_apSekens.push_back(r.m_rLevel.m_Speech.Add({{{k_Writer, a_raWords, k_fSeconds}}}));
}
