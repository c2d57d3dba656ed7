#pragma once

// A film played by the objects of the level.

#include "core/CKBaseObject.h"

class CKCinematicScene : public CKClass<CKCinematicScene, CKBaseObject, 12, 37>
{
public:
    void Start() {}
};
