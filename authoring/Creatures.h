#pragma once

// Lets nodes live on their own, a function for each kind of life. Where the node stands now, it begins:
//
//     auto& rSheep = *rLevel.AddActor<CKHkMovableCharacter>();
//     rSheep.m_pNode = pFigure;
//     LetGraze(rSheep, pasture);
//     rSheep.m_aRepellers = {pJoss, pOrla};
//
// Clips, sounds and shadow are for others to add.

#include "authoring/CKLevelDraft.h"
#include "enemies/CKHkMovableCharacter.h"

#include <span>

class CKSplineBase;

// Stands there and turns to the nearest player's hero.
void LetWatch(CKHkMovableCharacter& a_rCreature);
// The same, and walks up to him.
void LetWelcome(CKHkMovableCharacter& a_rCreature);

// Walks round a closed way, again and again. At each station, so far along it, he waits for k_MsgGoOn.
void LetPatrol(CKLevelDraft& a_rLevel, CKHkMovableCharacter& a_rCreature, CKSplineBase& a_rWay,
               std::span<const f32> a_afStations);

// Wanders about, and runs from those who scare it. The pasture is at least 4 m wide.
void LetGraze(CKHkMovableCharacter& a_rCreature, const CKBox& a_rPasture);

// Flies about. Narrower than 19 m, its sky makes it circle.
void LetFly(CKHkMovableCharacter& a_rCreature, const CKBox& a_rSky);

// Bursts when it is struck, or when somebody lands on it.
void LetBurst(CKLevelDraft& a_rLevel, CKHkMovableCharacter& a_rCreature, f32 a_fRadius);

// The clips are made for these speeds, in metres a second.
void FitGaits(CKHkMovableCharacter& a_rCreature, f32 a_fWalk, f32 a_fRun);
