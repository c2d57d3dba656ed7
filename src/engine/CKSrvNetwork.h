#pragma once

// Stands for the network in a game without one: level files may list it.

#include "core/CKBaseObject.h"

class CKSrvNetwork : public CKClass<CKSrvNetwork, CKSrvBase, 1, 24>
{
public:
    CKSrvNetwork();
    ~CKSrvNetwork() override;
};
