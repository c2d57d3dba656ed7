#pragma once

// What groups and game objects share: a place in an update bundle and in a group, and the sector that they live in.

#include "core/CKBaseObject.h"

class CKSectorObjectBase : public CKClass<CKSectorObjectBase, CKUpdatableBase, k_ui32AbstractCategory, 11>
{
public:
    // The other bits belong to the classes.
    enum Flag : u32
    {
        k_Dead = 1 << 0,    // switched off through the life service
        k_Held = 1 << 1,    // stands still for a while, in a cinematic for example
        k_Dormant = 1 << 2, // its sector isn't loaded
        k_Asleep = k_Dead | k_Held | k_Dormant,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override; // dormant until the sector announces itself
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    // Switched on or off while the level runs; a level start gives birth to all that are switched on.
    virtual void OnBirth() {}
    virtual void OnDeath() {}
    // The object's own sector has been loaded, or is about to go.
    virtual void Activate() {}
    virtual void Deactivate() {}
    virtual void OnHold() {}
    virtual void OnRelease() {}

    bool IsDead() const { return m_ui32Flags & k_Dead; }
    bool IsHeld() const { return m_ui32Flags & k_Held; }
    bool IsDormant() const { return m_ui32Flags & k_Dormant; }
    bool IsAwake() const { return (m_ui32Flags & k_Asleep) == 0; } // only these are updated

    u32 m_ui32Flags = 0;
    u32 m_ui32Sector = 0;
    CKSectorObjectBase* m_pNextSibling = nullptr; // in the list of the group that it belongs to
};
