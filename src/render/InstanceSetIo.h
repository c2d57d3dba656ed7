#pragma once

// How the instances of clones lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/InstanceSet.h"

#include <memory>

// Two chunks: the elements, then the instances. Null when one is absent, and then both are.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::InstanceSet>& a_rpSet);
