#include "game/hud/CKHudGauge.h"

#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/HudParts.h"
#include "render/CNode.h"
#include "ui/CManager2d.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/widgets/CWidget2dBase.h"

// Bars are made for a 4:3 picture, whose width they count in.
static f32 GetWidthInHeights(f32 a_fWidth)
{
    return a_fWidth * CManager2d::k_fStageAspect;
}

CKHudGauge::CKHudGauge(CKMenuInterfaceBase& a_rDisplay, const Parts& a_rParts)
    : m_rDisplay(a_rDisplay), m_Parts(a_rParts)
{
    for (CKBarGaugeSetting& rSetting : m_aSettings)
        rSetting.m_bFromRight = a_rParts.m_bFromRight;
}

void CKHudGauge::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_aSettings, m_fWidth, m_fIconScale);
}

void CKHudGauge::Reset()
{
    m_bShown = m_bWarns = m_bArrived = false;
    m_Way = {};
    SetBoundScale(m_rDisplay, m_Parts.m_ui8Icon, m_fIconScale);
}

void CKHudGauge::Show()
{
    if (std::exchange(m_bShown, true))
        return;
    m_rDisplay.Send(m_Parts.m_ui8Show);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Icon))
        pAnim->StartWobble();
}

void CKHudGauge::Hide()
{
    if (!std::exchange(m_bShown, false))
        return;
    m_rDisplay.Send(m_Parts.m_ui8Hide);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Icon))
        pAnim->m_bWobbleOn = pAnim->m_bRateOn = false;
}

void CKHudGauge::SetFill(f32 a_fFill, bool a_bLow)
{
    m_aSettings[0].Fill(m_rDisplay.GetBoundObject<CNode>(m_Parts.m_ui8Bar), a_fFill, false);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Icon))
        pAnim->m_bRateOn = a_bLow;
}

void CKHudGauge::SetRoom(f32 a_fRoom)
{
    m_fRoom = a_fRoom;
    m_aSettings[1].Fill(m_rDisplay.GetBoundObject<CNode>(m_Parts.m_ui8Bar), a_fRoom, true);
}

void CKHudGauge::Sparkle(f32 a_fMiddle)
{
    const CKBarGaugeSetting& rBar = m_aSettings[0];
    const f32 along = (a_fMiddle * rBar.m_fWidth + rBar.m_fOffset * 0.5f) * (m_Parts.m_bFromRight ? -1.0f : 1.0f);
    AddMarker(m_rDisplay, m_Parts.m_ui8Raised, m_Parts.m_ui8Place,
              {GetWidthInHeights(along * m_fWidth), rBar.m_fHeight * m_fWidth * 0.5f});
}

// Over the icon.
void CKHudGauge::Warn(bool a_bOn)
{
    if (std::exchange(m_bWarns, a_bOn) == a_bOn)
        return;
    m_rDisplay.m_Animations.m_MarkerGroups[m_Parts.m_ui8Warning].Clear();
    const CKFlashObjectBase* pPlace = m_rDisplay.m_OutMessages[m_Parts.m_ui8Place];
    const auto* pIcon = m_rDisplay.GetBoundObject<CWidget2dBase>(m_Parts.m_ui8Icon);
    CFlashPlacement place;
    if (!a_bOn || !pIcon || !pPlace || !pPlace->GetPlacement(place))
        return;
    const CKVector2 vWay = pIcon->m_vPosition - place.m_vPosition;
    AddMarker(m_rDisplay, m_Parts.m_ui8Warning, m_Parts.m_ui8Place, {vWay.x * Pages().m_pManager2d->m_fAspect, vWay.y});
}

// The middle of what may be filled comes over him.
CKVector3 CKHudGauge::GetWayTo(const CKHeroAccess& a_rHero) const
{
    const CFlashHotSpot* pHome = m_rDisplay.m_BoundObjects[m_Parts.m_ui8Bar].m_pHotSpot;
    if (!pHome)
        return {};
    const f32 height = CKQ4GameManager::Get()->m_HudRules.m_fPanelHeightOffset;
    const CKVector2 vWay = GetScreenPointAbove(a_rHero, height) - pHome->m_Placement.m_vPosition;
    const f32 half =
        0.5f * GetWidthInHeights(m_fWidth * m_aSettings[0].m_fWidth * m_fRoom) / Pages().m_pManager2d->m_fAspect;
    return {vWay.x + (m_Parts.m_bFromRight ? half : -half), vWay.y, 0.0f};
}

void CKHudGauge::Update(f32 a_fSeconds, const CKHeroAccess* a_pHero, bool a_bInUse)
{
    const CKMenuBoundObject& rBar = m_rDisplay.m_BoundObjects[m_Parts.m_ui8Bar];
    const bool bSeen = rBar.m_pHotSpot && !rBar.m_pHotSpot->IsOff();
    const bool bFloats = bSeen && a_bInUse && a_pHero;
    m_Way.target = bFloats ? GetWayTo(*a_pHero) : CKVector3();
    m_Way.speed = CKQ4GameManager::Get()->m_HudRules.m_fPanelWidgetSpeed;
    if (!bSeen || (bFloats && m_bArrived))
        m_Way.current = m_Way.target;
    m_Way.Advance(a_fSeconds);
    m_bArrived = bFloats && m_Parts.m_bSticks && m_Way.current == m_Way.target;
    SetBoundOffset(rBar, {m_Way.current.x, m_Way.current.y});

    ShowBound(m_rDisplay, m_Parts.m_ui8Icon, bSeen && !bFloats);
    const CKMenuWidgetAnim* pAnim = FindBoundAnim(m_rDisplay, m_Parts.m_ui8Icon);
    Warn(m_bShown && !bFloats && pAnim && pAnim->m_bRateOn);
}
