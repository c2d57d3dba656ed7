#pragma once

// Pennies that lead the eye, and reward who looks around.

#include "authoring/stage/Stage.h"

#include <span>

class CKSoundList;

// They float at these places, in the world. Saved games know by the name that all of them have been taken.
void AddPennies(World& a_rWorld, Stage& a_rStage, CKSoundList* a_pSounds, const char* a_szName,
                std::span<const CKVector3> a_avPlaces);
