#pragma once

// What the .cpp of every registered class includes.

#include "core/CKBaseObject.h"
#include "core/CKBodyIo.h"
#include "core/CKClassRegistry.h"
#include "core/CKYellowPages.h"
