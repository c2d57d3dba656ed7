#include "game/menus/options/CKQ4MenuOptionControlsOutGamePC.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuOptionControlsOutGamePC> s_Descriptor;

CKQ4MenuOptionControlsOutGamePC::CKQ4MenuOptionControlsOutGamePC()
    : CKClass({.m_ui8Screen = Screen::k_OptionControlsOutGamePC, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuOptionControlsOutGamePC::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pNoPadText);
}

std::u16string_view CKQ4MenuOptionControlsOutGamePC::GetNoDeviceText() const
{
    const CKLocText* pText = m_pNoPadText ? m_pNoPadText->GetText(0) : nullptr;
    return pText ? std::u16string_view(pText->m_sText) : std::u16string_view();
}

void CKQ4MenuOptionControlsOutGamePC::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (a_ui8Widget == k_Back)
        rGame.RequestScreen(Screen::k_OptionOutGamePC);
    else if (a_ui8Widget == k_FirstDefaultKeys || a_ui8Widget == k_SecondDefaultKeys)
    {
        Pages().m_pInput->RestoreDefaultKeys(a_ui8Widget == k_SecondDefaultKeys ? 1 : 0);
        rGame.m_SavedGames.RequestOptionSave(true);
    }
    else if (a_ui8Widget == k_TakePads)
        rGame.m_Options.Preview();
    if (CText2d* pHint = GetBoundObject<CText2d>(k_Hint))
        pHint->BuildLines();
}
