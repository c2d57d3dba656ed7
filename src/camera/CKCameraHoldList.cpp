#include "camera/CKCameraHoldList.h"

#include <algorithm>

void CKCameraHoldList::AddUnique(CKBaseObject* a_pObject)
{
    if (a_pObject && m_ui32Count < m_apObjects.size() && !Contains(a_pObject))
        m_apObjects[m_ui32Count++] = a_pObject;
}

bool CKCameraHoldList::Remove(const CKBaseObject* a_pObject)
{
    for (u32 i = 0; i < m_ui32Count; ++i)
        if (m_apObjects[i] == a_pObject)
        {
            m_apObjects[i] = m_apObjects[--m_ui32Count];
            return true;
        }
    return false;
}

bool CKCameraHoldList::Contains(const CKBaseObject* a_pObject) const
{
    return std::find(begin(), end(), a_pObject) != end();
}
