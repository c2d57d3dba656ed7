#pragma once

// What every kind of enemy has: how it moves.

#include "core/CKCpntBase.h"
#include "enemies/CKHkMoveCpnt.h"

class CKEnemyCpnt : public CKClass<CKEnemyCpnt, CKCpntBase, 6, 6>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    u32 m_ui32Spare = 0; // only in files
    CKHkMoveCpnt m_Move;
};
