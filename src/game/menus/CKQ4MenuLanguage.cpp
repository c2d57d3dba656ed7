#include "game/menus/CKQ4MenuLanguage.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuLanguage> s_Descriptor;

CKQ4MenuLanguage::CKQ4MenuLanguage() : CKClass({.m_ui8Screen = Screen::k_Language}) {}

void CKQ4MenuLanguage::Update(CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fLongestIdleTime = 30.0f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_fIdleTime = 0.0f;
        rGame.m_Options.BeginEditing();
    }
    else if (a_ePhase == CKStatePhase::Leave)
        rGame.m_Options.Commit();
    else
    {
        m_fIdleTime += GetFrameTime();
        if (m_fIdleTime > k_fLongestIdleTime)
            rGame.SetFlag(CKQ4GameManager::k_MenuDone, true);
        if (Pages().m_pInput->m_Devices.m_ui8Activity != 0)
            m_fIdleTime = 0.0f;
    }
}

void CKQ4MenuLanguage::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_Done && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        CKQ4GameManager::Get()->SetFlag(CKQ4GameManager::k_MenuDone, true);
}
