#include "core/CKErrorTable.h"

#include "core/CKClass.h"

i32 CKErrorTable::CreateAll()
{
    constexpr u32 k_ui32ErrorCategory = 14;
    m_aErrors.assign(Pages().m_pClassRegistry->GetLastClassId(k_ui32ErrorCategory) + 1, nullptr);
    for (u32 i = 1; i < m_aErrors.size(); ++i)
        m_aErrors[i] = CastTo<CKErrorBase>(CreateObject(k_ui32ErrorCategory, i));
    return 1;
}

void CKErrorTable::DestroyAll()
{
    for (CKErrorBase* pError : m_aErrors)
        DestroyObject(pError);
    m_aErrors.clear();
}
