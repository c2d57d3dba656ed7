#include "camera/CKSrvCamera.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvCamera> s_Descriptor;

i32 CKSrvCamera::Init()
{
    Pages().SetSrvCamera(this);
    return 1;
}

void CKSrvCamera::Shutdown()
{
    Pages().SetSrvCamera(nullptr);
}
