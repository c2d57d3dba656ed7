#pragma once

// How the drawable part of geometries lies in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Atomic.h"

#include <memory>

// A chunk with a mesh, a tank, or an emitter and its tank. Null when it is absent or damaged, and then absent.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Atomic>& a_rpAtomic);
