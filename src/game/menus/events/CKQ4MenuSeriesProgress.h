#pragma once

// All that it shows and does is a matter of the level's data, or of a class that is made of it.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuSeriesProgress : public CKClass<CKQ4MenuSeriesProgress, CKMenuInterfaceBase, 12, 443>
{
public:
    explicit CKQ4MenuSeriesProgress(CKMenuCounts a_Counts = {}); // the page's number is known
};
