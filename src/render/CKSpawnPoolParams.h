#pragma once

// How the copies of a spawn pool's variant sway: they share a few slots, each of which plays a shake.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CKQuakeCpntUpdater;

class CKSpawnPoolParams : public CKClass<CKSpawnPoolParams, CKBaseObject, 13, 24>
{
public:
    enum Flag : u32
    {
        k_Reacts = 1 << 0,     // to touchers, unless the next one is set; without it nothing moves
        k_Continuous = 1 << 1, // all the time, by itself
        k_OneSlot = 1 << 2,
    };
    struct Slot
    {
        CKQuakeCpntUpdater* m_pUpdater = nullptr;
        CKMatrix m_Matrix = {};
        u16 m_ui16FrameStamp = 0; // of the picture that the matrix is for
    };
    static constexpr i32 k_i32AllSlots = -1;

    void Unload() override { m_aSlots.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // A slot that doesn't exist never runs.
    u32 AllocSlot(); // in turn
    void StartReaction(i32 a_i32Slot);
    bool IsRunning(u32 a_ui32Slot) const;
    // Of a running slot; it moves on once in a picture. The shake is turned towards the push, if there is one.
    const CKMatrix& GetReactionMatrix(u32 a_ui32Slot, const CKVector3& a_vPush, const CKTimer& a_rTimer);
    void StopReactions();

    bool Has(Flag a_eFlag) const { return m_ui32Flags & a_eFlag; }

    u32 m_ui32Flags = 0;                     // Flag
    CKBaseObject* m_pLinkedObject = nullptr; // only stored
    std::vector<Slot> m_aSlots;

private:
    void StartSlot(u32 a_ui32Slot);

    u32 m_ui32SlotsInUse = 0;
    u32 m_ui32NextSlot = 0;
};
