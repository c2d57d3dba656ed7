#pragma once

// The game's texts in the player's language.

#include "core/CKBaseObject.h"

class CLocManager : public CKClass<CLocManager, CKBaseObject, 12, 59>
{
public:
    u8 IsFileOwned() const override { return 0; }
    void Unload() override {} // the texts, not the objects that hold them

    u16 m_ui16Language = 0;
};
