#pragma once

// The menu pages and displays of the sample world.

#include "authoring/Screens.h"

void AddScreensOfPlay(World& a_rWorld, SampleLevel& a_rLevel); // that every level needs but the menus'

ScreenLook PaintLook(SampleLevel& a_rLevel); // linen paper on timber, and gold

// By topic.
void AddPauses(Screens& a_rScreens);
void AddContestDisplays(Screens& a_rScreens);
void AddTextsOfPlay(World& a_rWorld, SampleLevel& a_rLevel);
