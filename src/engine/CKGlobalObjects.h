#pragma once

// What exists whatever file is loaded: managers, services and what they know.

#include "core/CKBaseObject.h"

// Null when there is none.
CKRegisteredBase* FindGlobalObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index);
