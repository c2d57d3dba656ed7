#pragma once

// This game's manager: the game file asks for it by class id.

#include "game/CKCommonGameManager.h"

class CKQ4GameManager : public CKClass<CKQ4GameManager, CKCommonGameManager, 12, 335>
{
protected:
    CKFullClassId GetPlayerClassId() const override;
    CKFullClassId GetGameStructureClassId() const override;
};
