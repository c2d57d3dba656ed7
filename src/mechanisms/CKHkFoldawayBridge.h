#pragma once

// A bridge with a plate on each segment, which springs up when it is out.

#include "mechanisms/CKHkBridgeBase.h"

class CKHkFoldawayBridge : public CKClass<CKHkFoldawayBridge, CKHkBridgeBase, 2, 257>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    f32 m_fFoldStiffness = 120.0f;
    f32 m_fFoldDamping = 12.0f;
    f32 m_fFoldEpsilon = 0.01f;
    f32 m_fFoldMaxOffset = 0.3f; // from where it goes
    f32 m_fFoldHeight = 0.3f;

protected:
    u32 GetPartsPerSegment() const override { return 1; }
    void PoseParts(u32 a_ui32Segment, bool a_bOpen) override;
    void BeginParts(bool a_bOpen) override;
    bool MoveParts(bool a_bOpen, f32 a_fTime) override;

private:
    void PlacePlate(u32 a_ui32Segment, f32 a_fHeight);

    f32 m_fFoldPos = 0.0f;
    f32 m_fFoldSpeed = 0.0f;
};
