#include "game/hud/CKContestGauges.h"

#include "game/hud/HudParts.h"
#include "render/CNode.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <algorithm>

CKContestGauges::CKContestGauges(CKMenuInterfaceBase& a_rDisplay, const Parts& a_rParts)
    : m_Parts(a_rParts), m_rDisplay(a_rDisplay)
{
    for (CKBarGaugeSetting& rSetting : m_aSettings)
        rSetting.m_bFromRight = a_rParts.m_bFromRight;
}

void CKContestGauges::Reset()
{
    SetBoundScale(m_rDisplay, m_Parts.m_ui8Portrait, m_fPortraitScale);
}

void CKContestGauges::Show()
{
    m_rDisplay.Send(m_Parts.m_ui8Show);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Portrait))
        pAnim->StartWobble();
}

void CKContestGauges::Hide()
{
    m_rDisplay.Send(m_Parts.m_ui8Hide);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Portrait))
        pAnim->m_bWobbleOn = false;
}

void CKContestGauges::Set(f32 a_fFirst, f32 a_fSecond)
{
    CNode* pBars = m_rDisplay.GetBoundObject<CNode>(m_Parts.m_ui8Bars);
    m_aSettings[0].Fill(pBars, std::clamp(a_fFirst, 0.0f, 1.0f), false);
    m_aSettings[1].Fill(pBars, std::clamp(a_fSecond, 0.0f, 1.0f), true);
}
