#pragma once

// What is said around the organ by the lake.

#include "sample/sound/People.h"

constexpr Person k_Marl = {"Marl", Say<140>}; // grinds the organ

CKSekens* AddGrindersWish(Speech& a_rSpeech);
CKSekens* AddGrindersCall(Speech& a_rSpeech); // it is the heroes' turn
CKSekens* AddOrganJokes(Speech& a_rSpeech);   // a note was wrong
CKSekens* AddGrindersPraise(Speech& a_rSpeech);
CKSekens* AddShowsEnd(Speech& a_rSpeech); // in the scene
CKSekens* AddGrindersThanks(Speech& a_rSpeech);
