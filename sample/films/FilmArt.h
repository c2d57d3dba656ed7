#pragma once

// The pictures and the music of the sample world's films.

#include "authoring/FilmWriter.h"

// The sun rises behind mountains, and the game's name appears above them.
video::FilmDraft MakeOpeningFilm();

// A ring of golden beads with a light running round it; it loops, and is silent.
video::FilmDraft MakeLoadingFilm();

// Patterns of light for CKHkQ4DDR's floor, a stretch each: two for misses, then those for right steps.
video::FilmDraft MakeDanceFilm();
