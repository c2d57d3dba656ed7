#pragma once

// A place that scripts ask about: does the picture show it? Words that point at something wait for that.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKSight : public CKClass<CKSight, CKBaseObject, 12, 607>
{
public:
    static constexpr u32 k_ui32IsSeen = 1; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    bool IsSeen() const { return Shows(m_vPlace, m_fFarthest); }
    static bool Shows(const CKVector3& a_vPlace, f32 a_fFarthest); // does the picture?

    CKVector3 m_vPlace;
    f32 m_fFarthest = 15.0f; // from the eye
};
