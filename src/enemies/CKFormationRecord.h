#pragma once

// Where a squad wants one of its members. The squad writes it in every frame, and the enemy goes there when he decides.

#include "core/CKBodyIo.h"

struct CKFormationRecord
{
    static constexpr i32 k_i32NoSlot = -1;
    static constexpr u32 k_ui32GaitBits = 3; // of the flags: CKMoveOrder::Gait

    void TransferBody(CKBodyIo& a_rIo)
    {
        a_rIo.Fields(m_vPosition, m_vDirection, m_vSpare, m_ui32Flags);
        if (a_rIo.IsReading())
            m_bTakesNoSlot = false;
    }

    CKVector3 m_vPosition;
    CKVector3 m_vDirection = {0.0f, 0.0f, 1.0f};
    CKVector3 m_vSpare; // only in files
    i32 m_i32Slot = k_i32NoSlot;
    u8 m_ui8Group = 0; // of slots: the member's spawn type
    bool m_bKeyElapsed = false;
    bool m_bTakesNoSlot = false;
    u32 m_ui32Flags = 0;
};
