#pragma once

// A block that runs away from heroes until it is cornered.

#include "mechanisms/push/CKHkPushStack.h"

class CKHkPushStackType1 : public CKClass<CKHkPushStackType1, CKHkPushStack, 2, 35>
{
};
