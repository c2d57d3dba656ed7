#pragma once

// Enemies who wait in a place: the fight is on while the leading hero is there. He learns all moves there.

#include "enemies/CKGrpQ4Enemy.h"

class CKGrpShowRing : public CKClass<CKGrpShowRing, CKGrpQ4Enemy, 4, 300>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;
    bool IsZoneAlert() const override;

    CKSphere m_Place;
};
