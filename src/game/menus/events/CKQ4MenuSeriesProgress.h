#pragma once

// All that it shows and does is a matter of the level's data. No level has it yet.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuSeriesProgress : public CKClass<CKQ4MenuSeriesProgress, CKMenuInterfaceBase, 12, 443>
{
public:
    CKQ4MenuSeriesProgress();
};
