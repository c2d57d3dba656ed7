#pragma once

// A wooden duck that glides to and fro, and tips over when something hits it.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKHkShowDuck : public CKClass<CKHkShowDuck, CKHkBase, 2, 464>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Update(const CKTimer& a_rTimer) override;

    CKVector3 m_vFrom;
    CKVector3 m_vTo;
    f32 m_fSeconds = 5.0f; // there and back

private:
    f32 m_fTime = 0.0f;
    f32 m_fTipped = 0.0f; // for so many more seconds
};
