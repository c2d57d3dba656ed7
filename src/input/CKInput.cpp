#include "input/CKInput.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKInput> s_Descriptor;
