#include "game/menus/CKQ4MenuStatistic.h"

#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/CKProfileSummary.h"
#include "hero/CKGrpQ4Hero.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuStatistic> s_Descriptor;

CKQ4MenuStatistic::CKQ4MenuStatistic()
    : CKClass({.m_ui8Screen = Screen::k_Statistic, .m_ui32BoundObjects = CKProfileSummary::k_LineCount})
{
}

void CKQ4MenuStatistic::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Enter)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKGameStructureBase& rStructure = *rGame.m_pGameStructure;
    const CKProfileSummary summary(*this);
    summary.Write(*rGame.GetCurrentPlayer());
    summary.WriteCompletion(rStructure.CountActiveTargets(), rStructure.CountResidentWithTarget());
    if (CText2d* pPlace = GetBoundObject<CText2d>(CKProfileSummary::k_Place))
        pPlace->SetString({});
}

void CKQ4MenuStatistic::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget != k_Back || a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKGrpQ4Hero* pHeroes = rGame.GetHeroGroup();
    if (rGame.GetPhase() == CKQ4GameManager::k_FrontEnd)
        CloseAndGoTo(Screen::k_Story);
    else
        CloseAndGoTo(pHeroes && pHeroes->IsEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory);
}
