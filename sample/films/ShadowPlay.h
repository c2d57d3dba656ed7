#pragma once

// Films of puppets that cast their shadows on a lit sheet, to music.

#include "authoring/FilmWriter.h"

video::FilmDraft MakeTheftFilm();     // Pell strikes the bell, until somebody wants his hammer
video::FilmDraft MakeDepartureFilm(); // three friends walk through a storm at night
video::FilmDraft MakeLarksFilm();     // twelve larks come free, and sing the evening in
