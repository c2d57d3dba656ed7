#include "core/CKSrvNetwork.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvNetwork> s_Descriptor;

CKSrvNetwork::CKSrvNetwork()
{
    m_ui32Priority = 50;
    Pages().SetSrvNetwork(this);
}

CKSrvNetwork::~CKSrvNetwork()
{
    Pages().SetSrvNetwork(nullptr);
}
