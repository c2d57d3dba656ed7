#pragma once

// Knows the zones in which a carried enemy isn't passed on to the partner.

#include "mechanisms/CKHkMecaBase.h"

class CKHkQ4PassManager : public CKClass<CKHkQ4PassManager, CKHkMecaBase, 2, 149>
{
public:
    virtual bool IsInZone(const CKHkBase* a_pObject) const { return false; }
};
