#pragma once

// Keeps walkers out of its node's way.

#include "engine/CKHkBase.h"
#include "world/CKSrvAvoidance.h"

class CKHkShowAvoided : public CKClass<CKHkShowAvoided, CKHkBase, 2, 302>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Deactivate() override;

    CKAvoider m_Avoider = {.m_fRadius = 0.6f, .m_fWeight = 4.0f};
};
