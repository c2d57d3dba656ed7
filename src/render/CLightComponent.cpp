#include "render/CLightComponent.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CLightComponent> s_Descriptor;
