#pragma once

// How far the keys, buttons or half axes of one device are pressed in this frame, from 0 to 255. A control group can be
// made deaf to a press until it ends.

#include "input/CKInputActions.h"

#include <vector>

class CKInputCodes
{
public:
    static constexpr u8 k_ui8Full = 255;
    static constexpr u32 k_ui32AllGroups = (1 << k_ControlGroupCount) - 1;

    explicit CKInputCodes(u32 a_ui32Count) : m_aCodes(a_ui32Count) {}

    u32 GetCount() const { return u32(m_aCodes.size()); }
    void SetLevel(u32 a_ui32Code, u8 a_ui8Level); // once a frame
    void SetDown(u32 a_ui32Code, bool a_bDown) { SetLevel(a_ui32Code, a_bDown ? k_ui8Full : 0); }

    u8 GetLevel(u32 a_ui32Code, CKControlGroup a_eGroup) const;
    bool IsNew(u32 a_ui32Code) const { return m_aCodes[a_ui32Code].m_bNew; } // went down in this frame
    bool IsAnyDown() const;
    bool IsAnyNew() const;

    // Nothing happens to a code that is up. Bit n of the mask: group n.
    void IgnoreUntilReleased(u32 a_ui32Code, u32 a_ui32GroupMask);
    void IgnoreAllUntilReleased(u32 a_ui32GroupMask);

private:
    struct Code
    {
        u8 m_ui8Level = 0;
        u8 m_ui8IgnoredBy = 0;
        bool m_bNew = false;
    };

    std::vector<Code> m_aCodes;
};
