#include "render/CSGRootNode.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CSGRootNode> s_Descriptor;
