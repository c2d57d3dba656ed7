#pragma once

// The hammer of a tower clock, and its pieces. The pieces lie around the origin; the whole one is held there.

#include "sample/props/Palette.h"

Model MakeHammerHead();
Model MakeHammerShaft();
Model MakeHammerRibbon();
Model MakeHammer();
