#pragma once

// A shape that belongs to a game object and moves with its scene node. The collision service finds out which ones
// touch.

#include "render/CSGLeaf.h"

class CKBoundingVolumeBase : public CKClass<CKBoundingVolumeBase, CSGLeaf, 11, 13>
{
public:
    static constexpr u8 k_ui8FileOwned = 1;

    enum VolumeFlag : u8
    {
        k_Enabled = 1 << 0,
        k_InUse = 1 << 1,  // spheres of the projectile pool
        k_Target = 1 << 2, // for projectiles
        k_Pooled = 1 << 3,
        k_Moving = 1 << 4, // its motion is followed
        k_Swept = 1 << 5,  // collides along its motion
    };
    enum class Shape : u8
    {
        Sphere = 0,
        OrientedBox = 1,
        SweptSphere = 2,
        Box = 3,
        MovingBox = 4,
        Cylinder = 5,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    virtual Shape GetVolumeKind() const = 0;
    virtual bool IsPooledVolume() const { return false; }
    bool HasVolumeFlags(u8 a_ui8Flags) const { return (m_ui8VolumeFlags & a_ui8Flags) == a_ui8Flags; } // all of them

    u8 m_ui8VolumeFlags = 0;          // VolumeFlag
    u8 m_ui8VolumeKind = 0;           // what kind of thing it is, for whoever it touches
    u16 m_ui16VolumeMask = 0;         // what it does to others
    f32 m_fRadius = 0.0f;             // of the whole shape, around the node's position
    CKBaseObject* m_pOwner = nullptr; // hears of the contacts
    u32 m_ui32PairState = 0;          // the collision service's
    u32 m_ui32Runtime = 0;            // a value of the owner's, for whoever it touches
};
