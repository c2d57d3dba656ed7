#pragma once

// What is said around the organ by the lake.

#include "sample/sound/People.h"

constexpr Person k_Marl = {"Marl", Say<140>}; // grinds the organ
constexpr Person k_Odo = {"Odo", Say<118>};   // keeps the trials' book

CKSekens* AddGrindersWish(Speech& a_rSpeech);
CKSekens* AddGrindersRule(Speech& a_rSpeech); // when somebody begins
CKSekens* AddGrindersPraise(Speech& a_rSpeech);
CKSekens* AddShowsEnd(Speech& a_rSpeech); // in the scene
CKSekens* AddGrindersThanks(Speech& a_rSpeech);
CKSekens* AddTrialsRule(Speech& a_rSpeech); // until the bell has rung
CKSekens* AddTrialsOffer(Speech& a_rSpeech);
CKSekens* AddTrialsOutlook(Speech& a_rSpeech, i32 a_i32Won); // at the lake, after so many
CKSekens* AddHillNews(Speech& a_rSpeech);                    // once enough trials are won
