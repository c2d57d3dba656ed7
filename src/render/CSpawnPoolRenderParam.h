#pragma once

// How far the copies of a spawn pool's variant are seen.

#include "core/CKBaseObject.h"

class CSpawnPoolRenderParam : public CKClass<CSpawnPoolRenderParam, CKBaseObject, 13, 57>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    u8 GetAlpha(f32 a_fDistanceSq) const;

    f32 m_fFadeDistanceSq = 0.0f; // from the camera, squared: where they begin to fade
    f32 m_fMaxDistanceSq = 0.0f;  // and where they are gone
};
