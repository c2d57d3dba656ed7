#pragma once

// A block that opens by itself after a while, and hits whoever holds it then.

#include "mechanisms/push/CKHkPushStack.h"

class CKHkPushStackType2 : public CKClass<CKHkPushStackType2, CKHkPushStack, 2, 36>
{
};
