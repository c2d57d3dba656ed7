#include "render/CKDynBSphereProjectile.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKDynBSphereProjectile> s_Descriptor;
