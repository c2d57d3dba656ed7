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
// Whoever begins there has done all that there is to do in the valleys, and these.
void GiveProgressOfValleys(World& a_rWorld, const CKGameSpawnPoint& a_rStart,
                           std::span<CKGameModule* const> a_apAlso = {});
std::vector<Chapter> GetChapters(World& a_rWorld); // when all levels are there; the proving grounds are the last one
