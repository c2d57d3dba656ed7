#pragma once

// Watches a rigid body, and lets particles fly where it rubs: at its joints, and along the ground.

#include "mechanisms/CKHkMecaBase.h"

class CKPxBody;
class CParticlesNodeFx;

class CKHkPxObject : public CKClass<CKHkPxObject, CKHkMecaBase, 2, 107>
{
public:
    enum Mode : u8
    {
        k_AtLinks = 1 << 0,
        k_AtGround = 1 << 1,
    };
    struct Rubbing
    {
        CParticlesNodeFx* m_pParticles = nullptr;
        f32 m_fLeastSpeed = 1.0f;
        f32 m_fFactor = 1.0f; // from the speed to that of the particles
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    u8 m_ui8Modes = k_AtLinks | k_AtGround;
    CKPxBody* m_pBody = nullptr;
    Rubbing m_Links;
    Rubbing m_Ground;

private:
    void RubAtLinks() const;
    void RubAtGround() const;
};
