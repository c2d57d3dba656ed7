#pragma once

// Base of mechanisms and many other things that heroes, balls and mechanisms deal with: while its sector is loaded, an
// object is found in the mechanism group's active list.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKFxBase;
class CKFxDataBase;
class CSGLeaf;

class CKHkMecaBase : public CKClass<CKHkMecaBase, CKHkBase, 2, 54>
{
public:
    void Unload() override { UnloadMecaData(); }
    i32 ApplyState(const CKStateRecord& a_rState) override; // kind 1 switches the mechanism on or off
    void Activate() override;
    void Deactivate() override;

    virtual void SetEnabled(bool a_bEnabled) {}
    virtual void UnloadMecaData() {} // releases what the mechanism has loaded
    // Paints the node and all that hangs from it: white for 0, otherwise red.
    virtual void HighlightNode(CSGLeaf* a_pNode, f32 a_fValue);

    virtual bool IsBusy() const { return false; }
    // How well the mechanism suits somebody at a position: higher is better, 0 not at all.
    virtual i32 TestPoint(const CKHkBase* a_pAsker, const CKVector3& a_vPosition) { return 0; }
    // Where to aim at the mechanism; false: nowhere.
    virtual bool GetAimPoint(CKMatrix& a_rMatrix) { return false; }

    // Keys are objects, mostly collision meshes: those that operate this mechanism, and the one that this mechanism is
    // for others.
    virtual u32 GetKeyCount() const { return 0; }
    virtual const CKBaseObject* GetKeyAt(u32 a_ui32Index) const { return nullptr; }
    virtual const CKBaseObject* GetKey() const { return nullptr; }

protected:
    void SetFlags(u32 a_ui32Flags, bool a_bOn)
    {
        m_ui32Flags = a_bOn ? m_ui32Flags | a_ui32Flags : m_ui32Flags & ~a_ui32Flags;
    }
    // An effect that begins at the node, or hangs from it if it is meant to. Whoever takes it releases it.
    CKFxBase* TakeEffectAt(CKFxDataBase* a_pFxData, CNode& a_rNode);
};
