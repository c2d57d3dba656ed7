#include "core/CKUniqueId.h"

#include <cstdio>

bool CKUniqueId::Parse(const char* a_szText)
{
    const bool bComplete = std::sscanf(a_szText, "0x%x, 0x%x, 0x%x, 0x%x", &m_aWords[0], &m_aWords[1], &m_aWords[2],
                                       &m_aWords[3]) == 4;
    if (!bComplete)
        Clear();
    return bComplete;
}
