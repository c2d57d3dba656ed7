#pragma once

// A crumbling zone that moves by itself as long as it is whole.

#include "mechanisms/CKHkCrumblyZone.h"

class CKHkCrumblyZoneAnimated : public CKClass<CKHkCrumblyZoneAnimated, CKHkCrumblyZone, 2, 230>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Update(const CKTimer& a_rTimer) override;

    CAnimationDictionary* m_pAnimClips = nullptr; // the first one plays, over and over
    f32 m_fAnimSpeed = 1.0f;
};
