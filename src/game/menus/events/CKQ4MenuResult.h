#pragma once

// All that it shows and does is a matter of the level's data.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuResult : public CKClass<CKQ4MenuResult, CKMenuInterfaceBase, 12, 441>
{
public:
    CKQ4MenuResult();
};
