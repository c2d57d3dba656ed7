#pragma once

// What is to be done in the sports events, shown in a few seconds, over and over.

#include "authoring/FilmWriter.h"

video::FilmDraft MakeTugFilm();
video::FilmDraft MakeDashFilm();
video::FilmDraft MakeLeapFilm();
video::FilmDraft MakeThrowFilm();
video::FilmDraft MakePoleFilm();
video::FilmDraft MakeFrogFilm();
video::FilmDraft MakeRideFilm();
video::FilmDraft MakeThreshFilm();
video::FilmDraft MakeTuneFilm();
gfx::Image MakeEventPicture(); // in place of a film that is still missing
