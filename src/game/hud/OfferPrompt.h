#pragma once

#include "game/hud/CKPromptPlace.h"

// Over whoever stands at a stall or a lever, and where it covers no hero. None: that isn't what he reads about, or he
// isn't seen.
std::optional<CKPromptPlace> FindOfferPrompt(u32 a_ui32Player);
