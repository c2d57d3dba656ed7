#pragma once

// What a burst changes of an emitter, for as long as it lasts.

#include "core/CKMath.h"

class CParticlesNodeFx;

struct CKParticleSettings
{
    enum Group : u32 // bits of the mask: what the emitter takes over
    {
        k_PerEmission = 1 << 0,
        k_PerEmissionVariation = 1 << 1,
        k_Box = 1 << 2,
        k_Direction = 1 << 3,
        k_DirectionVariation = 1 << 4,
        k_Speed = 1 << 5,
        k_SpeedVariation = 1 << 6,
        k_Sizes = 1 << 7,
        k_Force = 1 << 8,
        k_All = (1 << 9) - 1,
    };

    // Only for a node that isn't empty.
    static CKParticleSettings Get(const CParticlesNodeFx& a_rNode);
    void ApplyTo(CParticlesNodeFx& a_rNode) const;

    i32 m_i32PerEmission = 5;
    i32 m_i32PerEmissionVariation = 2;
    CKVector3 m_vBox = {1.0f, 1.0f, 1.0f};
    CKVector3 m_vForce;
    CKVector3 m_vDirection;
    CKVector3 m_vDirectionVariation;
    f32 m_fSpeed = 5.0f;
    f32 m_fSpeedVariation = 1.0f;
    CKVector2 m_vStartSize = {1.0f, 1.0f};
    CKVector2 m_vStartSizeVariation;
    CKVector2 m_vEndSize = {1.0f, 1.0f};
    CKVector2 m_vEndSizeVariation;
    u32 m_ui32Mask = k_All;
};
