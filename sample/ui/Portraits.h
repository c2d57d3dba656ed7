#pragma once

// The faces of those who enter the sports events, and the texts with their names.

#include "platform/gfx/Image.h"

class CKLocTextAccessor;
class World;
class SampleLevel;

const gfx::Image& GetPortrait(u32 a_ui32Entrant);
const gfx::Image& GetFadedPortrait(u32 a_ui32Entrant); // of who can't be chosen
gfx::Image PaintNobody();                              // whoever joins takes this place

void AddEntrants(World& a_rWorld, SampleLevel& a_rLevel); // their names and faces, for all that the level shows
