#pragma once

// A named set of actions, with a control for each.

#include "input/CKInputControl.h"

#include <vector>

// Both players' rows. An index out of range reads as released.
class CKInputActionMap
{
public:
    u8 GetActionState(u32 a_ui32Index) const; // 255: fully pressed
    f32 GetActionHeldTime(u32 a_ui32Index) const;
    u8 GetActionFilterLevel(u32 a_ui32Index) const; // states start here: they aren't rescaled
    CKInputControl* GetActionControl(u32 a_ui32Index);
    const CKInputControl* GetActionControl(u32 a_ui32Index) const;
    void SetActionFlag(u32 a_ui32Index, u8 a_ui8Value);

    std::vector<CKInputControl> m_aControls;
};

struct CKInputMappingSet
{
    // With their default bindings.
    static CKInputMappingSet MakeGameSet();
    static CKInputMappingSet MakeMenuSet();

    u32 m_ui32NameHash = 0;
    u32 m_ui32RowSize = 0;
    CKInputActionMap m_Actions;
};
