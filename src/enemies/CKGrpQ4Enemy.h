#pragma once

// The enemy group of this game: it keeps the rules of the fight that is on.

#include "enemies/CKGrpEnemyBase.h"

class CKGrpQ4Enemy : public CKClass<CKGrpQ4Enemy, CKGrpEnemyBase, 4, 94>
{
public:
    virtual bool IsFightAlert() const { return IsZoneAlert(); }
    virtual void AddZoneHits(u32 a_ui32Amount) {} // somebody else has struck so many
};
