#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKBurriedBonusCpnt> s_Descriptor;

void CKBurriedBonusCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_bBuried, m_fRevealChance, m_fShowTime, m_ui8MinBonus, m_ui8MaxBonus, m_i32BonusKind, m_fTrapChance,
                 m_fTrapSpeed, m_fTrapDecel);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fTrapSpin);
}
