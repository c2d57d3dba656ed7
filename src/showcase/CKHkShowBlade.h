#pragma once

// Whirls its node about the node's `at`, with a ribbon behind it, while the camera's target stands on a plate.

#include "showcase/CKHkShowPlate.h"

class CTrailNodeFx;

class CKHkShowBlade : public CKClass<CKHkShowBlade, CKHkShowPlate, 2, 361>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CTrailNodeFx* m_pTrail = nullptr;
    f32 m_fDegreesPerSecond = 480.0f;

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;
};
