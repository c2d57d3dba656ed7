#pragma once

// What is thrown into the world as a reward.

#include "core/CKCpntBase.h"

class CKBonusData : public CKClass<CKBonusData, CKCpntBase, 6, 26>
{
};
