#include "game/menus/events/CKQ4MenuVarnithMode.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

static const CKClassDescriptor<CKQ4MenuVarnithMode> s_Descriptor;

CKQ4MenuVarnithMode::CKQ4MenuVarnithMode() : CKClass({.m_ui8Screen = Screen::k_VarnithMode}) {}

void CKQ4MenuVarnithMode::Update(CKStatePhase a_ePhase, u8)
{
    constexpr u8 k_ui8Hardest = 2;
    const auto* pDifficulty = CastTo<CKInterfaceButtonDouble>(GetWidget(k_Difficulty));
    if (a_ePhase == CKStatePhase::Leave && pDifficulty)
        CKQ4GameManager::Get()->m_EventWay.SetDifficulty(std::min(pDifficulty->m_ui8CurrentValue, k_ui8Hardest));
}
