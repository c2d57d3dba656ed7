#pragma once

// What heroes can do: a short scene for each move, on a green in the evening, with a straw man for those who fight.

#include "authoring/FilmWriter.h"
#include "platform/gfx/Mesh.h"

constexpr u32 k_ui32MoveSceneFrames = 40; // of each scene. After the last move, nobody does anything
constexpr u32 k_ui32MoveSceneCount = 24;

video::FilmDraft MakeMoveFilm();
gfx::Ref<gfx::Mesh> MakeStrawMan(); // around his middle
