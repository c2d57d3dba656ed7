#pragma once

// Two volumes that touch in this frame.

#include "core/CKMath.h"

#include <span>

class CKBoundingVolumeBase;

class CKContactAccessorBase
{
public:
    enum Type : u32
    {
        k_VolumePair,
        k_ProjectileHit, // volume A is the projectile's sphere, B a target
    };
    enum PairFlag : u32
    {
        k_Swept = 1 << 0, // they met on their way
        k_Overlap = 1 << 1,
        k_NormalValid = 1 << 2,
    };

    CKBoundingVolumeBase* GetVolumeA() const { return m_pVolumeA; }
    CKBoundingVolumeBase* GetVolumeB() const { return m_pVolumeB; }
    CKBoundingVolumeBase* GetOther(const CKBoundingVolumeBase* a_pVolume) const
    {
        return a_pVolume == m_pVolumeA ? m_pVolumeB : m_pVolumeA;
    }
    u32 GetType() const { return m_ui32Type; }
    u32 GetPairFlags() const { return m_ui32PairFlags; }
    // Of the overlap. When they met on their way: how much of it was free, 0 to 1.
    f32 GetDepth() const { return m_fDepth; }
    f32 GetSpeed() const { return m_ui32PairFlags & k_Overlap ? m_fDepth : 0.0f; } // to part in one frame
    const CKVector3& GetPoint() const { return m_vPoint; }

    // For one of the two, what separates it from the other.
    CKVector3 GetNormalFor(const CKBoundingVolumeBase* a_pVolume) const
    {
        return a_pVolume == m_pVolumeA ? m_vNormal : -m_vNormal;
    }
    CKVector3 GetPushFor(const CKBoundingVolumeBase* a_pVolume) const;

    // Volumes may be switched off after they were found to touch.
    bool IsActive() const;
    void Acknowledge() { m_bAcknowledged = true; }

    CKBoundingVolumeBase* m_pVolumeA = nullptr;
    CKBoundingVolumeBase* m_pVolumeB = nullptr;
    u32 m_ui32Type = k_VolumePair;
    u32 m_ui32PairFlags = 0;
    f32 m_fDepth = 0.0f;
    CKVector3 m_vPoint;
    CKVector3 m_vNormal; // leads A out of B
    CKVector3 m_vMotion; // of A, seen from B
    bool m_bAcknowledged = false;
};

// The payload of the service's messages, and the contacts of one volume.
using CKContactList = std::span<CKContactAccessorBase* const>;
