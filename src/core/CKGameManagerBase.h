#pragma once

// The engine's half of the game manager, whose class the game file names.

#include "core/CKBaseObject.h"

class CKGrpMecaBase;

class CKGameManagerBase : public CKClass<CKGameManagerBase, CKUpdatableBase, 12, 47>
{
public:
    enum RequestFlag : u32
    {
        k_CheckingSaveDevice = 1 << 0, // no message box may show meanwhile
    };

    virtual void Init() {} // before the objects of the game file are read
    virtual bool MayContinue() { return true; } // asked in every blocked frame
    virtual void OnFirstFrame() {}
    virtual void Shutdown() {}
    virtual bool PrepareQuit() { return true; } // true: the main loop may end
    virtual bool IsSaveAllowedNow() { return true; }

    u32 m_ui32RequestFlags = 0;
    i32 m_i32NumCurrentLevel = -1;         // -1: none is loaded
    CKGrpMecaBase* m_pMecaGroup = nullptr; // the level's mechanisms
};
