#pragma once

// The menu pages and displays of the sample world.

#include "authoring/Screens.h"

void AddScreensOfMenus(World& a_rWorld, SampleLevel& a_rLevel); // of the level where the program begins
void AddScreensOfPlay(World& a_rWorld, SampleLevel& a_rLevel);  // of every other one

ScreenLook MakeLook(World& a_rWorld, SampleLevel& a_rLevel); // linen paper on timber, and gold; sounds of wood

gfx::Emitter MakeBurst(const CKColourF& a_rColour, i32 a_i32Count); // sparks that fly apart and fall

inline const Words k_aBack = {u"Back", u"Retour"};

// By topic.
void AddFrontEnd(Screens& a_rScreens);
void AddProgressPages(Screens& a_rScreens); // save slots and statistics
void AddOptions(Screens& a_rScreens);       // wherever a page leads to them
void AddPauses(Screens& a_rScreens);
void AddEventMenus(Screens& a_rScreens); // from the heroes to the event
void AddEventPages(Screens& a_rScreens); // before, during and after an event
void AddFades(SampleLevel& a_rLevel);    // when play begins, and when a hero is down
void AddRecords(Screens& a_rScreens);    // of the sports events, and what is behind each
void AddSkills(Screens& a_rScreens);
void AddExtras(Screens& a_rScreens);    // chapters, and films for those who free birds
void AddNewRecord(Screens& a_rScreens); // in levels where one can be set
void AddAlbums(Screens& a_rScreens);    // post cards, and the films of places where one has been
void AddShop(Screens& a_rScreens);
void AddAdventureDisplays(Screens& a_rScreens);
void AddContestDisplays(Screens& a_rScreens); // all that a contest shows; its messages and its clock lead it on
void AddMusicDisplays(Screens& a_rScreens);   // melodies and dance
void AddCrowdDisplay(Screens& a_rScreens);
void AddGameTexts(World& a_rWorld, SampleLevel& a_rLevel);

const Words& GetEventName(u32 a_ui32Event);
void AddEventTexts(World& a_rWorld, SampleLevel& a_rLevel); // and goals and places: before the pages
