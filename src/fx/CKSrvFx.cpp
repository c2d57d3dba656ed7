#include "fx/CKSrvFx.h"

#include "core/CKClass.h"
#include "fx/CKFxDataBase.h"

static const CKClassDescriptor<CKSrvFx> s_Descriptor;

CKSrvFx::CKSrvFx()
{
    m_ui32Priority = 100;
    Pages().m_pSrvFx = this;
}

CKSrvFx::~CKSrvFx()
{
    Pages().m_pSrvFx = nullptr;
}

CKFxBase* CKSrvFx::AcquireEffect(CKFxDataBase*, CKBaseObject*)
{
    return nullptr;
}

CKFxBase* CKSrvFx::TakeInstance(CKFxDataBase*, CKBaseObject*, CKFullClassId)
{
    return nullptr;
}
