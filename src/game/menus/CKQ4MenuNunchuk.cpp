#include "game/menus/CKQ4MenuNunchuk.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"

static const CKClassDescriptor<CKQ4MenuNunchuk> s_Descriptor;

CKQ4MenuNunchuk::CKQ4MenuNunchuk() : CKClass({.m_ui8Screen = Screen::k_Nunchuk}) {}

void CKQ4MenuNunchuk::Update(CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fShortest = 1.0f;
    constexpr f32 k_fLongest = 5.0f;
    CKQ4GameManager::Get()->m_Pointers.Hide();
    if (a_ePhase == CKStatePhase::Enter)
        m_fShowTime = 0.0f;
    if (a_ePhase != CKStatePhase::Update)
        return;
    const bool bRead =
        m_fShowTime >= k_fLongest || HasArrived(k_InClosed) || CKMenuFocus::IsActionDown(0, MenuAction::k_Validate);
    if (m_fShowTime >= k_fShortest && bRead && !IsClosing())
        CloseAndGoTo(Screen::k_Main_PC);
    m_fShowTime += GetFrameTime();
}
