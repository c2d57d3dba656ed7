#include "core/CKUniqueId.h"

#include "platform/TimeSource.h"

#include <algorithm>
#include <cstdio>

void CKUniqueId::MakeFromClock()
{
    const i64 i64Microseconds = std::max<i64>(platform::GetTimeSource().GetNanoseconds() / 1000, 1); // 0 is no id
    *this = CKUniqueId(static_cast<u32>(i64Microseconds), static_cast<u32>(i64Microseconds >> 32), 0, 0);
}

bool CKUniqueId::Parse(const char* a_szText)
{
    const bool bComplete =
        std::sscanf(a_szText, "0x%x, 0x%x, 0x%x, 0x%x", &m_aWords[0], &m_aWords[1], &m_aWords[2], &m_aWords[3]) == 4;
    if (!bComplete)
        Clear();
    return bComplete;
}
