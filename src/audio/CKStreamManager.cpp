#include "audio/CKStreamManager.h"

#include <algorithm>

CKStreamGroup* CKStreamManager::FindGroup(std::string_view a_sName)
{
    const auto found = std::find_if(m_aGroups.begin(), m_aGroups.end(),
                                    [&](const CKStreamGroup& a_rGroup) { return a_rGroup.GetName() == a_sName; });
    return found == m_aGroups.end() ? nullptr : &*found;
}

void CKStreamManager::Update(f32 a_fSeconds)
{
    for (CKStreamGroup& group : m_aGroups)
        group.Update(a_fSeconds, m_bSuspended);
}

void CKStreamManager::Freeze()
{
    for (CKStreamGroup& group : m_aGroups)
        group.Freeze();
}

void CKStreamManager::Unfreeze()
{
    for (CKStreamGroup& group : m_aGroups)
        group.Unfreeze();
}

void CKStreamManager::StopAll()
{
    for (CKStreamGroup& group : m_aGroups)
        group.StopAll();
}
