#pragma once

// Plays an effect for somebody, again and again: a level has a pool of them for each kind, and CKSrvFx lends them out.
//
// Whoever has taken one steers it and gives it back: Release lets it come to its natural end. Operations that take an
// owner do nothing for anybody else. Data may be shared: what they say of place and looks is read when a play begins,
// and belongs to it from there on. When the level restarts or stops, all of them are free again: their users forget
// them in those phases.

#include "core/CKBaseObject.h"

class CKFxDataBase;

class CKFxBase : public CKClass<CKFxBase, CKBaseObject, 12, 85>
{
public:
    enum FxFlag : u8
    {
        k_Idle = 1 << 0,     // nothing to see
        k_Reserved = 1 << 1, // somebody steers it
        k_Playing = 1 << 2,  // started after it was taken; not every class needs that
    };

    bool IsIdle() const { return m_ui8FxFlags & k_Idle; }
    bool IsFree() const { return (m_ui8FxFlags & (k_Idle | k_Reserved)) == k_Idle; }
    bool IsReservedBy(const CKBaseObject* a_pOwner) const
    {
        return (m_ui8FxFlags & k_Reserved) != 0 && m_pOwner == a_pOwner;
    }
    void Release(const CKBaseObject* a_pOwner);
    void ReleaseAndStop(const CKBaseObject* a_pOwner);

    // For the service and for the classes themselves.
    void Reserve(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner);
    void Reset(); // idle, and nobody's
    virtual void Show() {}
    virtual void Hide() {}
    virtual void Prepare() { SetFxFlags(k_Idle, false); } // to be started: everything as at the beginning
    virtual void Stop() { SetFxFlags(k_Idle, true); }
    virtual void OnReleased() {}                          // by who steered it: what has no end of its own ends now
    virtual void UpdateEffect(const CKTimer& a_rTimer) {} // while it isn't idle
    virtual void FreezeEffect() {}                        // the world stands still; only for those that aren't idle
    virtual void UnfreezeEffect() {}
    virtual void OnSectorUnload(u32 a_ui32Sector) {}
    virtual void AttachData(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner);

    CKBaseObject* m_pOwner = nullptr;
    CKFxDataBase* m_pFxData = nullptr; // of the class that names this one as its player
    u8 m_ui8FxFlags = k_Idle;

protected:
    void SetFxFlags(u8 a_ui8Flags, bool a_bOn)
    {
        m_ui8FxFlags = u8(a_bOn ? m_ui8FxFlags | a_ui8Flags : m_ui8FxFlags & ~a_ui8Flags);
    }
    // For one that waits for its start: given back before that, it would wait for ever.
    void StopIfReleased()
    {
        if (!(m_ui8FxFlags & k_Reserved))
            Stop();
    }
};
