#pragma once

// Where somebody's shadow lies. Whoever casts one has this record and keeps it up to date, or lets CKSrvShadow do it.

#include "core/CKMath.h"

struct CKShadowCasterInfo
{
    enum Flag : u8
    {
        k_FindGround = 1 << 0, // the service looks for the ground below the point and writes what it finds
        k_KeepNormal = 1 << 1, // but not the normal
        k_KeepHeight = 1 << 2, // nor the height
        k_BelowNode = 1 << 3,  // from the node's place instead of the point
        k_NoShadow = 1 << 4,   // for now
    };

    CKVector3 m_vPoint; // on the ground
    CKVector3 m_vNormal = k_vWorldUp;
    f32 m_fHeight = 0.0f; // above the ground
    u8 m_ui8Flags = 0;
    bool m_bRegistered = false; // kept by the service
};
