#pragma once

// A bridge with two wings on each segment, which come down when it is out.

#include "mechanisms/CKHkBridgeBase.h"

class CKHkButterflyBridge : public CKClass<CKHkButterflyBridge, CKHkBridgeBase, 2, 45>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    f32 m_fWingSpeed = 180.0f; // degrees per second

protected:
    u32 GetPartsPerSegment() const override { return 2; }
    void PoseParts(u32 a_ui32Segment, bool a_bOpen) override;
    void BeginParts(bool a_bOpen) override;
    bool MoveParts(bool a_bOpen, f32 a_fTime) override;

private:
    void TurnWings(u32 a_ui32Segment, f32 a_fAngle);

    f32 m_fWingAngle = 0.0f; // 90: upright
};
