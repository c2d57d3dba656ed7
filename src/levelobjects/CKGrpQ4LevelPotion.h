#pragma once

// The potion of a level: how long it works, and all that is seen of it.

#include "engine/CKGrpBase.h"

class CKGrpQ4LevelPotion : public CKClass<CKGrpQ4LevelPotion, CKGrpTreeBase, 4, 35>
{
public:
    void StartEffect();
    bool IsActive() const { return m_bActive; }
    f32 GetRatio() const; // of its time that is over: 0 to 1

    bool m_bActive = false;
    bool m_bGrantsTwister = false; // as long as it works, also to who hasn't learned it
};
