#include "engine/CKSrvNetwork.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvNetwork> s_Descriptor;

CKSrvNetwork::CKSrvNetwork()
{
    m_ui32Priority = 50;
    Pages().m_pSrvNetwork = this;
}

CKSrvNetwork::~CKSrvNetwork()
{
    Pages().m_pSrvNetwork = nullptr;
}
