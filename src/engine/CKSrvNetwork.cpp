#include "engine/CKSrvNetwork.h"

#include "core/CKClass.h"
#include "engine/CKUpdateOrder.h"

static const CKClassDescriptor<CKSrvNetwork> s_Descriptor;

CKSrvNetwork::CKSrvNetwork()
{
    m_ui32Priority = k_ServiceNetwork;
    Pages().m_pSrvNetwork = this;
}

CKSrvNetwork::~CKSrvNetwork()
{
    Pages().m_pSrvNetwork = nullptr;
}
