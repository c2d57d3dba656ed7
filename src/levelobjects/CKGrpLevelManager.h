#pragma once

// What a level has only one of.

#include "engine/CKGrpBase.h"

class CKHkWeatherCenter;

class CKGrpLevelManager : public CKClass<CKGrpLevelManager, CKGrpTreeBase, 4, 89>
{
public:
    static CKHkWeatherCenter* FindWeatherCenter(); // null in a level without weather

    bool IsTopGroup() const override { return true; }
};
