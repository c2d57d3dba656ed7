#pragma once

// Six numbers and a switch, kept as their file has them for objects that read them.

#include "core/CKCpntBase.h"
#include "core/CKTypes.h"

#include <array>

class CKImpulsionCpnt : public CKClass<CKImpulsionCpnt, CKCpntBase, 6, 32>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    std::array<u32, 6> m_aui32Values = {};
    u8 m_ui8Switch = 0;
};
