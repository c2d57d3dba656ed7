#pragma once

// Settings of something that spits out bonuses. Levels may hold them; nothing asks for them.

#include "core/CKCpntBase.h"

#include <array>
#include <vector>

class CKBonusSpitterCpnt : public CKClass<CKBonusSpitterCpnt, CKCpntBase, 6, 45>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    std::array<u32, 6> m_aui32Settings = {};
    std::array<u32, 2> m_aui32MoreSettings = {};
    u8 m_ui8Setting = 0;
    std::vector<std::array<u16, 2>> m_aPairs;
};
