#pragma once

// The game manager that the game file names.

#include "game/CKCommonGameManager.h"

class CKQ4GameManager : public CKClass<CKQ4GameManager, CKCommonGameManager, 12, 335>
{
protected:
    CKFullClassId GetPlayerClassId() const override;
    CKFullClassId GetGameStructureClassId() const override;
};
