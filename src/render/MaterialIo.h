#pragma once

// How the platform's materials lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Material.h"

// Never null after reading. Texture transforms belong to whoever moves them, so they aren't stored.
void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Material>& a_rpMaterial);
