#pragma once

// Moves its node between two places when a script switches it: a plate that sinks, a leaf of a gate, a curtain.

#include "mechanisms/CKHkMecaBase.h"

class CCollisionMeshBase;
class CKTimeCounter;

class CKHkShowMover : public CKClass<CKHkShowMover, CKHkMecaBase, 2, 381>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void SetEnabled(bool a_bEnabled) override;                                         // at once
    void Activate() override;
    void Update(const CKTimer& a_rTimer) override;

    // Where it is when switched on, seen from where it stands.
    CKVector3 m_vWay;
    f32 m_fTurn = 0.0f;   // degrees, about its upright axis
    f32 m_fHeight = 1.0f; // of its own height, which is left then
    f32 m_fSeconds = 0.5f;
    CCollisionMeshBase* m_pBarrier = nullptr; // stops everybody until it is switched on
    CKTimeCounter* m_pClock = nullptr;        // while it runs, the way back begins already

private:
    void Switch(bool a_bOn);
    f32 GetGoal() const;
    void Pose();

    bool m_bOn = false;
    f32 m_fShare = 0.0f; // of the way
    CKMatrix m_Rest;
};
