#pragma once

// What people say in the valleys.

#include "sample/sound/People.h"

CKSekens* AddNews(Speech& a_rSpeech);      // of the crier
CKSekens* AddGossip(Speech& a_rSpeech);    // of two villagers
CKSekens* AddSalesTalk(Speech& a_rSpeech); // at the stall where moves are sold

// At the gate that opens when all plates of the lane are pressed.
CKSekens* AddKeepersWords(Speech& a_rSpeech);
CKSekens* AddGatePraise(Speech& a_rSpeech); // of Joss
CKSekens* AddGateHint(Speech& a_rSpeech);   // of Joss: too late
