#pragma once

// Offers to create a saved game when somebody plays for the first time, as soon as he has seen the world.

#include "engine/CKHkBase.h"

class CKHkShowFirstSave : public CKClass<CKHkShowFirstSave, CKHkBase, 2, 331>
{
public:
    void Update(const CKTimer& a_rTimer) override;
};
