#pragma once

// What a buried spot holds. Many spots share a kind.

#include "core/CKCpntBase.h"

class CKBurriedBonusCpnt : public CKClass<CKBurriedBonusCpnt, CKCpntBase, 6, 21>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    bool m_bBuried = true; // or it lies there for all to see
    f32 m_fRevealChance = 1.0f;
    f32 m_fShowTime = 6.0f; // until it sinks again
    u8 m_ui8MinBonus = 3;
    u8 m_ui8MaxBonus = 6;   // never thrown, unless it is the minimum as well
    i32 m_i32BonusKind = 1; // below 0: none
    f32 m_fTrapChance = 0.0f;
    f32 m_fTrapSpeed = 9.0f; // upwards
    f32 m_fTrapDecel = 12.0f;
    f32 m_fTrapSpin = 360.0f; // degrees a second
};
