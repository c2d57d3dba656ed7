#include "input/CKInputCodes.h"

#include <algorithm>

void CKInputCodes::SetLevel(u32 a_ui32Code, u8 a_ui8Level)
{
    Code& rCode = m_aCodes[a_ui32Code];
    rCode.m_bNew = a_ui8Level != 0 && rCode.m_ui8Level == 0;
    rCode.m_ui8Level = a_ui8Level;
    if (a_ui8Level == 0)
        rCode.m_ui8IgnoredBy = 0;
}

u8 CKInputCodes::GetLevel(u32 a_ui32Code, CKControlGroup a_eGroup) const
{
    if (a_ui32Code >= GetCount() || m_aCodes[a_ui32Code].m_ui8IgnoredBy >> a_eGroup & 1)
        return 0;
    return m_aCodes[a_ui32Code].m_ui8Level;
}

bool CKInputCodes::IsAnyDown() const
{
    return std::ranges::any_of(m_aCodes, [](const Code& a_rCode) { return a_rCode.m_ui8Level != 0; });
}

bool CKInputCodes::IsAnyNew() const
{
    return std::ranges::any_of(m_aCodes, &Code::m_bNew);
}

void CKInputCodes::IgnoreUntilReleased(u32 a_ui32Code, u32 a_ui32GroupMask)
{
    if (a_ui32Code < GetCount() && m_aCodes[a_ui32Code].m_ui8Level != 0)
        m_aCodes[a_ui32Code].m_ui8IgnoredBy |= u8(a_ui32GroupMask);
}

void CKInputCodes::IgnoreAllUntilReleased(u32 a_ui32GroupMask)
{
    for (u32 i = 0; i < GetCount(); ++i)
        IgnoreUntilReleased(i, a_ui32GroupMask);
}
