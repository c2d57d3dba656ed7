#pragma once

// All that it shows and does is a matter of the level's data, or of a class that is made of it.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuResult : public CKClass<CKQ4MenuResult, CKMenuInterfaceBase, 12, 441>
{
public:
    explicit CKQ4MenuResult(CKMenuCounts a_Counts = {}); // the page's number is known
};
