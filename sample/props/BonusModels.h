#pragma once

// What there is to pick up. All turn around their middle, about half a metre tall.

#include "authoring/stage/Model.h"

Model MakeBonus(u8 a_ui8Kind); // CKQ4GameManager::BonusKind
