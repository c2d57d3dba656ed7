#pragma once

// Films that a page of the menus shows, each with words that are only read.

#include "authoring/Screens.h"

class CKPageFilm;
class CKVideoPlayerBase;

void PrepareForPage(CKVideoPlayerBase& a_rFilm);
void AddWordsToFilm(Screens& a_rScreens, CKPageFilm& a_rFilm, const Words& a_raWords); // of the page's next film
