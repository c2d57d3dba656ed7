#pragma once

// How fonts lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Font.h"

#include <memory>

// A chunk: null when it is absent or damaged. Its textures lie in a dictionary.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Font>& a_rpFont);
