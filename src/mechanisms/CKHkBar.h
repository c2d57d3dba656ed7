#pragma once

// A bar on a rope: a hero hangs from it, swings, and pulls it down.

#include "mechanisms/CKHkMecaBase.h"

class CKHkBar : public CKClass<CKHkBar, CKHkMecaBase, 2, 29>
{
public:
    virtual bool AcceptsGrab() const { return true; } // by the hero who hangs on now
};
