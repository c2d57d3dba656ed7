#include "render/CKDisplayBox.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKDisplayBox> s_Descriptor;
