#pragma once

// How movies lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Movie.h"

#include <memory>

// A chunk: absent for null. A damaged movie reads as null, and standard error tells.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Movie>& a_rpMovie);
