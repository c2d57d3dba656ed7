#pragma once

// Turns the game file, level files and sector files into objects, and back into nothing.

#include "core/CKBaseObject.h"

class CKLoadingManager : public CKClass<CKLoadingManager, CKRegisteredBase, 12, 7>
{
public:
};
