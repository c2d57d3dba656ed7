#pragma once

// A dummy for heroes to practise on, with the volumes that he is struck at and strikes with.

#include "authoring/CKLevelDraft.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "showcase/CKHkShowDummy.h"

// The figure hangs from the level's scene root, stands on the ground, and is as tall as a man.
void SetUpPracticeDummy(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies, CNode& a_rFigure, CKHkShowDummy& a_rDummy);

template <class Dummy = CKHkShowDummy>
Dummy& AddPracticeDummy(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies, CNode& a_rFigure)
{
    Dummy& rDummy = *a_rLevel.New<Dummy>();
    SetUpPracticeDummy(a_rLevel, a_rEnemies, a_rFigure, rDummy);
    return rDummy;
}
