#pragma once

// What people say in the valleys.

#include "sample/sound/People.h"

CKSekens* AddNews(Speech& a_rSpeech);   // of the crier
CKSekens* AddGossip(Speech& a_rSpeech); // of two villagers
