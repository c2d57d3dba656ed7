#pragma once

// How skeletons lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/Hierarchy.h"

#include <memory>

// A chunk: the root frame of a skeleton, which owns the hierarchy. Its nodes start at the identity. Null when absent.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Frame>& a_rpSkeleton);
