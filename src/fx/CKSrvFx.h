#pragma once

// Hands out the effects that a level has.

#include "core/CKBaseObject.h"

class CKFxDataBase;

class CKSrvFx : public CKClass<CKSrvFx, CKSrvBase, 1, 14>
{
public:
    // Plays the effect from its beginning, if one of its kind is free.
    void AcquireEffect(CKFxDataBase* a_pFxData, const CKBaseObject* a_pOwner) {}
};
