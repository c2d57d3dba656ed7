#pragma once

// Runs the cinematic scenes of a level.

#include "core/CKBaseObject.h"

class CKCinematicScene;

class CKSrvCinematic : public CKClass<CKSrvCinematic, CKSrvBase, 1, 4>
{
public:
    void StartScene(CKCinematicScene* a_pScene) {}
};
