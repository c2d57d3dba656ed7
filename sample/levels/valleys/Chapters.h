#pragma once

// Places in the middle of the story, with what has been done by then.

#include "authoring/World.h"

class Workshop;

struct Chapter
{
    Words m_aTitle;
    CKGameSpawnPoint* m_pPlace;
};

void AddChapters(World& a_rWorld, Workshop& a_rShop); // once the heroes are there
void GiveProgressOfValleys(World& a_rWorld);          // all of it, for the start that has been added last
std::vector<Chapter> GetChapters(World& a_rWorld);    // when all levels are there; the proving grounds are the last one
