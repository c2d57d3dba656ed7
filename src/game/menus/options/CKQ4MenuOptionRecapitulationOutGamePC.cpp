#include "game/menus/options/CKQ4MenuOptionRecapitulationOutGamePC.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuOptionRecapitulationOutGamePC> s_Descriptor;

CKQ4MenuOptionRecapitulationOutGamePC::CKQ4MenuOptionRecapitulationOutGamePC()
    : CKClass({.m_ui8Screen = Screen::k_OptionRecapitulationOutGamePC, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuOptionRecapitulationOutGamePC::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pActionNames);
}

void CKQ4MenuOptionRecapitulationOutGamePC::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        ShowPage(0);
}

void CKQ4MenuOptionRecapitulationOutGamePC::ShowPage(u8 a_ui8Page) const
{
    for (u8 row = 0; row < CKKeyTable::k_ui8Rows; ++row)
    {
        for (const auto& [eFirst, ui32Player] : {std::pair{k_FirstPlayer, 0u}, std::pair{k_SecondPlayer, 1u}})
            if (CText2d* pKey = GetBoundObject<CText2d>(eFirst + row))
                pKey->SetString(CKKeyTable::GetKey(a_ui8Page, row, ui32Player, 0));
        if (CText2d* pName = GetBoundObject<CText2d>(k_Names + row); pName && m_pActionNames)
            pName->SetLocText(m_pActionNames->GetText(CKKeyTable::GetName(a_ui8Page, row)));
    }
    for (const auto& [eButton, bShown] : {std::pair{k_FirstPage, a_ui8Page == 0}, {k_SecondPage, a_ui8Page == 1}})
        if (CKInterfaceWidgetBase* pButton = GetWidget(eButton))
            pButton->SetDisabled(bShown);
}

void CKQ4MenuOptionRecapitulationOutGamePC::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    if (a_ui8Widget == k_Back)
        CKQ4GameManager::Get()->RequestScreen(Screen::k_OptionControlsOutGamePC);
    else
        ShowPage(a_ui8Widget == k_SecondPage ? 1 : 0);
}
