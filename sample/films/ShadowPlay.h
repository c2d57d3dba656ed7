#pragma once

// Two films of puppets that cast their shadows on a lit sheet, with a harp.

#include "authoring/FilmWriter.h"

video::FilmDraft MakeTheftFilm();     // Pell strikes the bell, until somebody wants his hammer
video::FilmDraft MakeDepartureFilm(); // three friends walk through a storm at night
