#pragma once

// One function a level, in a folder of its own. Levels.cpp lists them.

#include "authoring/World.h"

#include <optional>
#include <string_view>

void FillLoft(World& a_rWorld, SampleLevel& a_rLevel);
void FillValleys(World& a_rWorld, SampleLevel& a_rLevel);
void FillLeap(World& a_rWorld, SampleLevel& a_rLevel); // these after the valleys
void FillDash(World& a_rWorld, SampleLevel& a_rLevel);
void FillTug(World& a_rWorld, SampleLevel& a_rLevel);
void FillFrogs(World& a_rWorld, SampleLevel& a_rLevel);
void FillThreshing(World& a_rWorld, SampleLevel& a_rLevel);
void FillThrow(World& a_rWorld, SampleLevel& a_rLevel);
void FillBargePole(World& a_rWorld, SampleLevel& a_rLevel);
void FillRide(World& a_rWorld, SampleLevel& a_rLevel);
void FillProvingGrounds(World& a_rWorld, SampleLevel& a_rLevel);
void FillTune(World& a_rWorld, SampleLevel& a_rLevel);
void FillHill(World& a_rWorld, SampleLevel& a_rLevel);

class CKGameSpawnPoint;
class CKQ4GameModule;
CKGameSpawnPoint* GetEventPlace(World& a_rWorld, u32 a_ui32Event);
std::optional<u32> FindEventToWin(u32 a_ui32Entrant); // in a story, before he can be chosen in the menus
CKQ4GameModule& GetTask(const SampleLevel& a_rLevel, std::string_view a_sName); // that has been added
