#pragma once

#include "fuzz/Archive.h"

class EngineBox;

// Takes a world through all that reads its files or lives on what they hold: the start, frames, sectors, scripts,
// saving and loading, another language, a restart and a second visit. The box is fresh and without a game manager, and
// is so again afterwards. Answers whether a level was played.
bool Play(EngineBox& a_rEngine, const Archive& a_rWorld);

// Where the engine in this box keeps its saved games.
std::filesystem::path GetSavePath(const EngineBox& a_rEngine);
