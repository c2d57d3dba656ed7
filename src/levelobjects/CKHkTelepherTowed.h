#pragma once

// A cable car that another hero pulls by a rope.

#include "levelobjects/CKHkTelepher.h"

class CKHkTelepherTowed : public CKClass<CKHkTelepherTowed, CKHkTelepher, 2, 159>
{
};
