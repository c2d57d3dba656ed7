#pragma once

// How particle emitters lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Emitter.h"

#include <memory>

// Null when it can't exist. The particles that are alive aren't stored.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Emitter>& a_rpEmitter);
