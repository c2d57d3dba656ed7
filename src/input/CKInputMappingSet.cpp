#include "input/CKInputMappingSet.h"

u8 CKInputActionMap::GetActionState(u32 a_ui32Index) const
{
    const CKInputControl* pControl = GetActionControl(a_ui32Index);
    return pControl ? pControl->m_ui8State : 0;
}

f32 CKInputActionMap::GetActionHeldTime(u32 a_ui32Index) const
{
    const CKInputControl* pControl = GetActionControl(a_ui32Index);
    return pControl ? pControl->m_fHeldTime : 0.0f;
}

u8 CKInputActionMap::GetActionFilterLevel(u32 a_ui32Index) const
{
    const CKInputControl* pControl = GetActionControl(a_ui32Index);
    if (!pControl)
        return 0;
    // The mouse can move by less than a stick's filter lets through.
    const u8 level = pControl->GetActiveBinding().GetFilterLevel();
    return pControl->m_ui8State != 0 && pControl->m_ui8State < level ? 0 : level;
}

CKInputControl* CKInputActionMap::GetActionControl(u32 a_ui32Index)
{
    return a_ui32Index < m_aControls.size() ? &m_aControls[a_ui32Index] : nullptr;
}

const CKInputControl* CKInputActionMap::GetActionControl(u32 a_ui32Index) const
{
    return a_ui32Index < m_aControls.size() ? &m_aControls[a_ui32Index] : nullptr;
}

void CKInputActionMap::SetActionFlag(u32 a_ui32Index, u8 a_ui8Value)
{
    if (CKInputControl* pControl = GetActionControl(a_ui32Index))
        pControl->m_ui8UserFlag = a_ui8Value;
}
