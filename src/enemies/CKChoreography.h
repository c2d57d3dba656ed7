#pragma once

// Where the members of a squad stand: a cycle of formations, each for some time. Positions and directions count from
// the squad's frame.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

struct CKChoreoSlot
{
    static constexpr u8 k_ui8KeptOnly = 255; // a priority: nobody takes it, and who stands there may stay

    void TransferBody(CKBodyIo& a_rIo);

    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    u8 m_ui8Group = 0;    // for members of this spawn type
    u8 m_ui8Priority = 0; // the lowest is the best
    bool m_bTaken = false;
};

class CKChoreoKey : public CKClass<CKChoreoKey, CKBaseObject, 12, 15>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_aSlots.clear(); }

    void ClearTaken();
    i32 GetSlotCount(u32 a_ui32Group) const;

    std::vector<CKChoreoSlot> m_aSlots;
    f32 m_fDuration = 0.0f;
    u16 m_ui16Flags = 0; // how its members walk: CKFormationRecord::Gait
};

class CKChoreography : public CKClass<CKChoreography, CKBaseObject, 12, 27>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKChoreoKey* GetCurrentKey() const; // null without any
    void Reset();
    bool Step(const CKTimer& a_rTimer); // true: the current key's time has run out. The next one keeps who stands where

    f32 m_fElapsed = 0.0f;
    u8 m_ui8CurrentKey = 0;
    std::vector<CKChoreoKey*> m_apKeys;
};
