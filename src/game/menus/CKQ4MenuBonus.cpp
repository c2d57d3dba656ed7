#include "game/menus/CKQ4MenuBonus.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuBonus> s_Descriptor;

CKQ4MenuBonus::CKQ4MenuBonus() : CKClass({.m_ui8Screen = Screen::k_Bonus, .m_ui32BoundObjects = 4}) {}

void CKQ4MenuBonus::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_aui32Thresholds, m_Film.m_pWords);
}

void CKQ4MenuBonus::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update)
    {
        m_Film.Forget();
        if (a_ePhase == CKStatePhase::Enter)
            OfferFilms();
        return;
    }
    const bool bHidden = m_Film.IsShown();
    m_Film.Update();
    if (!bHidden || m_Film.IsShown())
        return;
    ActivateWidget(m_Focus.m_aui8Focus[0], CKInterfaceWidgetBase::k_Leave);
    m_Focus.m_aui8Focus[0] = k_Back;
    ActivateWidget(k_Back, CKInterfaceWidgetBase::k_Focus);
}

void CKQ4MenuBonus::OfferFilms() const
{
    const u32 ui32Freed = CKQ4GameManager::Get()->GetCurrentPlayer()->GetCageBirdCounts().m_ui32Freed;
    for (u8 film = 0; film < k_ui8FilmCount; ++film)
        if (CKInterfaceWidgetBase* pButton = GetWidget(k_FirstFilm + film))
            pButton->SetDisabled(ui32Freed < m_aui32Thresholds[film]);
}

void CKQ4MenuBonus::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    const auto* pButton = CastTo<CKInterfaceButton>(GetWidget(a_ui8Widget));
    if (pButton && a_ui8Widget >= k_FirstFilm && a_ui8Widget < k_Back && a_ui8State == CKInterfaceButton::k_Pressed &&
        a_ePhase == k_AfterRequest)
        m_Film.Follow(*pButton, a_ui8Widget - k_FirstFilm);
}
