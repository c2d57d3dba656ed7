#pragma once

// Runs the menus.

#include "core/CKBaseObject.h"

class CMenuManager : public CKClass<CMenuManager, CKBaseObject, 13, 17>
{
};
