#pragma once

// Keeps a lens flare where the sun stands, wherever the camera goes, unless solid ground is in the way.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CLensFlareData;
class CLensFlareFx;

class CKHkShowSun : public CKClass<CKHkShowSun, CKHkBase, 2, 341>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    CKVector3 m_vToSun = {0.0f, 1.0f, 0.0f}; // of length 1
    CLensFlareFx* m_pLensFlare = nullptr;
    CLensFlareData* m_pFlare = nullptr;
};
