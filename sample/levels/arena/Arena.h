#pragma once

// Where the sports events take place: a sandy ground between the lake and a cheering stand, on a summer evening.

#include "sample/levels/Workshop.h"

Setting MakeShore(); // its water lies along z
void AddEventPlaces(World& a_rWorld, Workshop& a_rShop);
void AddArenaScripts(World& a_rWorld, SampleLevel& a_rLevel); // who arrives, and who leaves
