#pragma once

// Who drives the menus, and where the pointers stand.

#include "core/CKMath.h"
#include "input/CKInputActions.h"

#include <array>

class CKBodyIo;
class CWidget2dBase;

class CKMenuPointers
{
public:
    void TransferBody(CKBodyIo& a_rIo);

    void Reset(); // the first player drives the menus
    void Hide();
    void Place(u32 a_ui32Player, const CKVector2& a_vPlace); // and shows it

    bool IsActive(u32 a_ui32Player) const { return a_ui32Player < k_ui32InputPlayerCount && m_abActive[a_ui32Player]; }
    void SetActive(u32 a_ui32Player, bool a_bActive);

    std::array<CKVector2, k_ui32InputPlayerCount> m_avPointers = {}; // places in the picture
    std::array<CWidget2dBase*, k_ui32InputPlayerCount> m_apPointers = {};
    std::array<CWidget2dBase*, k_ui32InputPlayerCount> m_apChoiceCursors = {}; // of pages that two players use at once

private:
    std::array<bool, k_ui32InputPlayerCount> m_abActive = {true, false};
};
