#include "game/hud/CKQ4InGameInterfaceCenter.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/HudParts.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKQ4InGameInterfaceCenter> s_Descriptor;

CKQ4InGameInterfaceCenter::CKQ4InGameInterfaceCenter()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = 8})
{
}

void CKQ4InGameInterfaceCenter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fEdgeRatio, m_fFadeRatio, m_fPortraitInset, m_fArrowOffset, m_ui8MarkerAlpha, m_fMarkerDelay,
                 m_fHeadOffset, m_fNoticeTime);
    for (std::size_t i = k_HeroCount; i-- > 0;)
        a_rIo.Fields(m_apHeroMarkers[i], m_apHeroArrows[i]);
    a_rIo.Reversed(m_apPortraits);
}

void CKQ4InGameInterfaceCenter::ResetLayout()
{
    Super::ResetLayout();
    m_abPrompts = {};
    m_bNoticeShown = false;
    m_abMarkerShown = {};
    m_afMarkerTimers.fill(m_fMarkerDelay);
}

bool CKQ4InGameInterfaceCenter::ResumeFlash(bool a_bResume)
{
    if (!a_bResume)
        HideMarkers();
    return Super::ResumeFlash(a_bResume);
}

void CKQ4InGameInterfaceCenter::Update(CKStatePhase a_ePhase, u8)
{
    HideMarkers();
    if (a_ePhase == CKStatePhase::Enter)
        m_bEnemyCountShown = false;
    if (a_ePhase != CKStatePhase::Update)
        return;
    const f32 seconds = Pages().m_pClock->GetTimer().m_afFrameTime[CKTimer::k_UnscaledTime];
    if (!m_pFlashUI->HasFlag(CKFlashUI::k_Paused))
        UpdateMarkers(seconds);
    UpdateEnemyCount();
    UpdateNotice(seconds);
}

// --- Enemies and notices

void CKQ4InGameInterfaceCenter::ShowEnemyCount()
{
    Send(std::exchange(m_bEnemyCountShown, true) ? k_EnemyCountChanged : k_ShowEnemyCount);
    WriteNumber(*this, k_EnemyCountText, CKQ4GameManager::Get()->m_ui32EnemyCount);
}

void CKQ4InGameInterfaceCenter::UpdateEnemyCount()
{
    if (!m_bEnemyCountShown)
        return;
    if (const u32 ui32Count = CKQ4GameManager::Get()->m_ui32EnemyCount; ui32Count > 0) // its text may come after it
        return WriteNumber(*this, k_EnemyCountText, ui32Count);
    m_bEnemyCountShown = false;
    Send(k_HideEnemyCount);
}

void CKQ4InGameInterfaceCenter::ShowNotice(const CKLocText* a_pTitle, std::u16string_view a_sDetail)
{
    if (!a_pTitle)
        return;
    if (CKFlashText* pTitle = GetText(k_NoticeTitle))
        pTitle->SetText(a_pTitle->GetText());
    if (CKFlashText* pDetail = GetText(k_NoticeDetail))
        pDetail->SetText(a_sDetail);
    Send(k_ShowNotice);
    m_bNoticeShown = true;
    m_fNoticeLeft = m_fNoticeTime;
}

void CKQ4InGameInterfaceCenter::UpdateNotice(f32 a_fSeconds)
{
    if (!m_bNoticeShown)
        return;
    m_fNoticeLeft -= a_fSeconds;
    m_bNoticeShown = m_fNoticeLeft > 0.0f;
    if (!m_bNoticeShown)
        Send(k_HideNotice);
}

// --- Prompts. They come and go together; each player reads his own.

void CKQ4InGameInterfaceCenter::ShowPrompt(u32 a_ui32Player, const CKLocText& a_rPrompt)
{
    if (a_ui32Player >= k_BoundCount)
        return;
    if (m_abPrompts == std::array<bool, k_BoundCount>{})
    {
        Send(k_ShowPrompt);
        ShowBound(*this, k_FirstPrompt + k_SecondPrompt - a_ui32Player, false); // the last one has faded out with it
    }
    m_abPrompts[a_ui32Player] = true;
    ShowBound(*this, a_ui32Player, true);
    if (auto* pText = GetBoundObject<CText2d>(a_ui32Player))
    {
        pText->m_ui32Reader = a_ui32Player;
        pText->SetLocText(&a_rPrompt);
    }
}

void CKQ4InGameInterfaceCenter::HidePrompt(u32 a_ui32Player)
{
    if (a_ui32Player >= k_BoundCount || !std::exchange(m_abPrompts[a_ui32Player], false))
        return;
    if (m_abPrompts == std::array<bool, k_BoundCount>{})
        Send(k_HidePrompt);
    else
        ShowBound(*this, a_ui32Player, false);
}

// --- Markers of driven heroes who aren't seen

void CKQ4InGameInterfaceCenter::HideMarkers()
{
    for (const auto& rapWidgets : {m_apHeroMarkers, m_apHeroArrows})
        for (CWidget2dBase* pWidget : rapWidgets)
            if (pWidget)
                pWidget->Hide();
}

void CKQ4InGameInterfaceCenter::UpdateMarkers(f32 a_fSeconds)
{
    const CKGrpQ4Hero* pHeroes = CKQ4GameManager::Get()->GetHeroGroup();
    if (!pHeroes || pHeroes->IsEventMode())
        return;
    const std::span<CKHeroAccess* const> apHeroes = pHeroes->GetControlledHeroes();
    if (apHeroes.size() < k_HeroCount)
        m_abMarkerShown.back() = false; // the second player has left
    for (const CKHeroAccess* pHero : apHeroes)
    {
        const CNode* pNode = pHeroes->GetHeroNode(pHero->GetHeroIndex());
        const u32 ui32Player = pHero->GetControllingPlayer();
        if (ui32Player >= k_HeroCount || (pNode && pNode->IsHidden()))
            continue;
        if (!PointOutwards(*pHero, ui32Player))
            MarkHidden(*pHero, ui32Player, a_fSeconds);
    }
}

bool CKQ4InGameInterfaceCenter::PointOutwards(const CKHeroAccess& a_rHero, u32 a_ui32Player)
{
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector2 vMiddle = rView.GetPictureSize() * 0.5f;
    const CKVector3 vHero = a_rHero.GetPosition() + k_vWorldUp * (a_rHero.GetHeight() * 0.5f);
    CKVector2 vWay;
    if (!rView.m_pCameraNode || !rView.ProjectToScreen(vHero, vWay, true))
        return false;
    vWay = vWay - vMiddle;
    const f32 corner = std::hypot(vMiddle.x, vMiddle.y);
    const f32 distance = std::hypot(vWay.x, vWay.y);
    f32 beyond = distance - corner;
    if (distance > 0.0f)
        vWay = vWay * (1.0f / distance);
    const CKMatrix& rCamera = rView.m_pCameraNode->GetWorldMatrix();
    if (DotVector3(vHero - rCamera.position, rCamera.at) < 0.0f)
    {
        vWay = vWay * -1.0f;
        beyond = corner;
    }
    const f32 edge = vMiddle.y * m_fEdgeRatio;
    if (beyond <= edge)
        return false;

    const f32 fade = vMiddle.y * m_fFadeRatio;
    const u8 ui8Alpha = beyond - edge < fade ? u8((beyond - edge) / fade * 255.0f) : u8(255);
    const f32 reach = vMiddle.x - vMiddle.y * m_fPortraitInset;
    const CKVector2 vPortrait =
        vMiddle + CKVector2{reach * vWay.x, (vMiddle.y - vMiddle.y * m_fPortraitInset) * vWay.y};
    ShowPortrait(a_rHero, a_ui32Player, vPortrait, ui8Alpha);
    if (CWidget2dBase* pArrow = m_apHeroArrows[a_ui32Player])
    {
        pArrow->SetPixelPosition(vPortrait + vWay * (vMiddle.y * m_fArrowOffset));
        pArrow->m_fAngle = std::atan2(-vWay.y, vWay.x) * k_fRadiansToDegrees; // pixels count downwards
        pArrow->SetAlpha(ui8Alpha);
        pArrow->Show();
    }
    return true;
}

// Behind scenery, once he has been there for a moment.
void CKQ4InGameInterfaceCenter::MarkHidden(const CKHeroAccess& a_rHero, u32 a_ui32Player, f32 a_fSeconds)
{
    const CKVector3 vHead = a_rHero.GetPosition() + k_vWorldUp * (a_rHero.GetHeight() + m_fHeadOffset);
    m_abMarkerShown[a_ui32Player] = Pages().m_pSrvCamera->IsPointOccluded(vHead) && !a_rHero.GetHangingObject();
    if (!m_abMarkerShown[a_ui32Player])
    {
        m_afMarkerTimers[a_ui32Player] = m_fMarkerDelay;
        return;
    }
    CKVector2 vPixels;
    if (m_afMarkerTimers[a_ui32Player] >= 0.0f)
        m_afMarkerTimers[a_ui32Player] -= a_fSeconds;
    else if (Pages().m_pViewManager->ProjectToScreen(vHead, vPixels, true))
        ShowPortrait(a_rHero, a_ui32Player, vPixels, m_ui8MarkerAlpha);
}

void CKQ4InGameInterfaceCenter::ShowPortrait(const CKHeroAccess& a_rHero, u32 a_ui32Player, CKVector2 a_vPixels,
                                             u8 a_ui8Alpha)
{
    CWidget2dBase* pMarker = m_apHeroMarkers[a_ui32Player];
    const u8 ui8Hero = a_rHero.GetHeroIndex();
    if (!pMarker || ui8Hero >= m_apPortraits.size())
        return;
    pMarker->SetPixelPosition(a_vPixels);
    pMarker->SetAlpha(a_ui8Alpha);
    if (CBillboardPart2d* pPicture = pMarker->GetPicture())
        pPicture->SetTexture(m_apPortraits[ui8Hero]);
    pMarker->Show();
}
