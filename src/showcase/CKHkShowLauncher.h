#pragma once

// Throws things of one kind while somebody stands on its plate.

#include "showcase/CKHkShowPlate.h"

class CKProjectileTypeBase;

class CKHkShowLauncher : public CKClass<CKHkShowLauncher, CKHkShowPlate, 2, 463>
{
public:
    enum class Way : u32
    {
        Ahead, // or after the target
        OnPoint,
        ToScreen,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // who is hit asks how hard

    CKProjectileTypeBase* m_pType = nullptr;
    Way m_eWay = Way::Ahead;
    u32 m_ui32Count = 1;
    CKVector3 m_vFrom;
    CKVector3 m_vTo; // a direction, a point, or one of the picture
    CKVector3 m_vSpread;
    f32 m_fSpeed = 8.0f;
    CKBaseObject* m_pTarget = nullptr;

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
};
