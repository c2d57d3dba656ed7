#pragma once

// A thing that wants to hear its melody back.

#include "mechanisms/CKHkMecaBase.h"

class CKHkQ4SoundActivator : public CKClass<CKHkQ4SoundActivator, CKHkMecaBase, 2, 124>
{
};
