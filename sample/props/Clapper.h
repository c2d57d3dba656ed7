#pragma once

#include "platform/gfx/Mesh.h"

// A bell's: the middle of its ball is the origin, and the shaft points back along z, as long as
// CKHkVarnithGameHammer::k_fShaft.
gfx::Ref<gfx::Mesh> MakeClapper();
