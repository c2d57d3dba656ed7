#pragma once

// A bench under a lamp. Whoever rests there is asked whether to save, and begins there again.

#include "sample/levels/Workshop.h"

// The start's number never changes. The bench stands behind the place, which faces whoever comes.
void AddSaveBench(World& a_rWorld, Workshop& a_rShop, const Place& a_rPlace, const char* a_szName, u32 a_ui32Start,
                  const Words& a_raTitle);
