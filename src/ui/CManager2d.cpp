#include "ui/CManager2d.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CManager2d> s_Descriptor;
