#pragma once

// How meshes lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Mesh.h"

// Null after reading a damaged one, which standard error names. Materials lie in the mesh, textures in dictionaries.
void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Mesh>& a_rpMesh);
