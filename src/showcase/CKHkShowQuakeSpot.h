#pragma once

// Shakes the view whenever somebody arrives at a place.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKQuakeCameraLauncher;

class CKHkShowQuakeSpot : public CKClass<CKHkShowQuakeSpot, CKHkBase, 2, 321>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    CKSphere m_Place;
    CKQuakeCameraLauncher* m_pLauncher = nullptr;

private:
    bool m_bVisited = false;
};
