#pragma once

// Clouds gather while the camera's target stands on a plate, and clear when he has left it.

#include "fx/nodes/CCloudsNodeFx.h"
#include "showcase/CKHkShowPlate.h"

class CKHkShowClouds : public CKClass<CKHkShowClouds, CKHkShowPlate, 2, 362>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;

    CCloudsNodeFx* m_pClouds = nullptr;
    CCloudSettings m_Gathered;
    f32 m_fSeconds = 5.0f;

protected:
    void Begin() override;
    void End() override;

private:
    bool m_bGathered = false;
};
