#pragma once

// Something worth seeing: the following camera takes it into the picture while the target is near. Its owners move
// its node.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKCameraBeacon : public CKClass<CKCameraBeacon, CKHkDefaultBase, 2, 26>
{
public:
    enum BeaconFlag : u8
    {
        k_Active = 1 << 0,
        k_TargetInside = 1 << 1,
        k_FocusInside = 1 << 2, // the second player
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void SetActive(bool a_bOn);
    // Notes who is inside. Either may be null.
    void Watch(const CNode* a_pTarget, const CNode* a_pFocus);
    f32 GetDistance(const CNode& a_rNode) const;

    u8 m_ui8BeaconFlags = 0;
    f32 m_fRadius = 0.0f;
};
