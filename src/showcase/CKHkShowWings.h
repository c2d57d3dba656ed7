#pragma once

// Leaves ribbons behind the wings of its node while the camera's target stands on a plate: new ones every interval,
// while the old ones fade.

#include "showcase/CKHkShowPlate.h"

class CKHedgeHopTrailFxData;
class CKHedgeHopTrailNodeFx;

class CKHkShowWings : public CKClass<CKHkShowWings, CKHkShowPlate, 2, 363>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;
    void OnLevelStop() override { OnLevelRestart(); }

    CKHedgeHopTrailFxData* m_pTrails = nullptr;
    f32 m_fSpan = 1.0f; // of the wings, along the node's x

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;

private:
    CKHedgeHopTrailNodeFx* m_pHeld = nullptr;
};
