#pragma once

// The engine's half of the game manager, whose class the game file names.

#include "core/CKBaseObject.h"

class CKGrpMecaBase;

class CKGameManagerBase : public CKClass<CKGameManagerBase, CKUpdatableBase, 12, 47>
{
public:
    virtual bool MayContinue() { return true; } // asked in every blocked frame
    virtual void OnFirstFrame() {}
    virtual void Shutdown() {}
    virtual bool PrepareQuit() { return true; } // true: the main loop may end
    virtual bool IsSaveAllowedNow() { return true; }

    CKGrpMecaBase* m_pMecaGroup = nullptr; // the level's mechanisms
};
