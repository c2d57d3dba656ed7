#pragma once

// A box in the level that is seen through a camera of its own while the service's target is in it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CKCameraTrackBase;

class CKCameraSector : public CKClass<CKCameraSector, CKBaseObject, 12, 250>
{
public:
    enum Flag : u8
    {
        k_Active = 1 << 1,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void SetActive(bool a_bOn);
    // It is switched on, has a camera, and the point lies in it.
    bool Claims(const CKVector3& a_vPoint) const;

    u8 m_ui8Flags = k_Active;
    u8 m_ui8Priority = 0; // where boxes overlap, the highest counts
    u32 m_ui32Sector = 0; // of the level; it must be loaded
    CKBox m_Box;
    std::vector<CKCameraTrackBase*> m_apCameras; // the service takes the first
};
