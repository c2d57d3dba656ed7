#pragma once

// How animation clips lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Clip.h"

#include <memory>

// A chunk, then the sphere around the moving model. Null after reading when the chunk is absent or damaged.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Clip>& a_rpClip);
