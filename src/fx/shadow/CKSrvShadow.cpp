#include "fx/shadow/CKSrvShadow.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvShadow> s_Descriptor;

i32 CKSrvShadow::Init()
{
    Pages().m_pSrvShadow = this;
    return 1;
}

void CKSrvShadow::Shutdown()
{
    Pages().m_pSrvShadow = nullptr;
}

void CKSrvShadow::AddCaster(CKShadowCpnt*, CNode*, CKShadowCasterInfo&) {}
void CKSrvShadow::RemoveCaster(CKShadowCasterInfo&) {}
