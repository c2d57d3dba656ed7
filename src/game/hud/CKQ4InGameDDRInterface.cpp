#include "game/hud/CKQ4InGameDDRInterface.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/hud/HudParts.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4InGameDDRLeftInterface> s_Left;
static const CKClassDescriptor<CKQ4InGameDDRRightInterface> s_Right;

constexpr f32 k_fPatience = 1.5f; // seconds

CKQ4InGameDDRInterface::CKQ4InGameDDRInterface(u32 a_ui32InMessages)
    : CKMenuInterfaceBase({.m_ui32BoundObjects = k_BoundCount,
                           .m_ui32OutMessages = k_OutCount,
                           .m_ui32InMessages = a_ui32InMessages,
                           .m_aui32Markers = {4, 4}})
{
}

void CKQ4InGameDDRInterface::ResetLayout()
{
    CKMenuInterfaceBase::ResetLayout();
    m_ePhase = Phase::Idle;
    RemoveArrows();
    for (const u32 group : {k_RightStep, k_WrongStep})
        m_Animations.m_MarkerGroups[group].m_bClearAfterFrame = true;
}

bool CKQ4InGameDDRInterface::ResumeFlash(bool a_bResume)
{
    const bool bNews = CKMenuInterfaceBase::ResumeFlash(a_bResume);
    if (bNews)
        CoverArrows();
    return bNews;
}

void CKQ4InGameDDRInterface::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase != CKStatePhase::Update || m_ePhase == Phase::Idle)
        return;
    if (m_ePhase == Phase::Opening)
        UpdateOpening(GetFrameTime());
    else
        UpdateArrows(GetFrameTime());
    CFlashPlacement mark;
    const CKFlashObjectBase* pPlace = m_OutMessages[k_HitZonePlace];
    const bool bSeen = pPlace && pPlace->GetPlacement(mark);
    m_pDance->SetMarkerOffset(bSeen ? mark.m_vPosition : CKVector2{-1.0f, -1.0f});
}

// --- Opening and closing

void CKQ4InGameDDRInterface::Start(CKHkQ4DDR& a_rDance)
{
    if (m_ePhase != Phase::Idle)
        return;
    m_ePhase = Phase::Opening;
    m_pDance = &a_rDance;
    m_fPatience = k_fPatience;
    m_ui32Oldest = m_ui32ArrowCount = 0;
    m_bArrowsHidden = false;
    const CKMenuBoundObject& rHitZone = m_BoundObjects[k_HitZone];
    SetBoundOffset(rHitZone, {0.0f, GetBoundOffset(rHitZone).y});
    Send(k_OpenLane);
    Send(k_Open);
    WriteNumber(*this, k_ScoreText, 0);
}

// A movie that doesn't tell when it is open is believed as soon as the mark is seen.
void CKQ4InGameDDRInterface::UpdateOpening(f32 a_fSeconds)
{
    CFlashPlacement mark;
    const CKFlashObjectBase* pPlace = m_OutMessages[k_HitZonePlace];
    const bool bOver = m_fPatience < 0.0f;
    m_fPatience -= a_fSeconds;
    if (HasArrived(k_IsOpen) || (bOver && pPlace && pPlace->GetPlacement(mark)))
    {
        m_ePhase = Phase::Running;
        m_pDance->OnDanceStart();
    }
    else if (bOver)
    {
        Send(k_OpenLane);
        m_fPatience = k_fPatience;
    }
}

void CKQ4InGameDDRInterface::Stop()
{
    if (m_ePhase == Phase::Idle)
        return;
    m_ePhase = Phase::Idle;
    Send(k_OutClose);
    Send(k_HideLane);
    RemoveArrows();
}

// --- Arrows

void CKQ4InGameDDRInterface::SetTempo(f32 a_fSeconds)
{
    m_fTempo = a_fSeconds;
}

bool CKQ4InGameDDRInterface::SpawnArrow(u8 a_ui8Direction, f32 a_fAge)
{
    if (m_ePhase != Phase::Running || a_ui8Direction >= CKHkQ4DDR::k_DirectionCount)
        return false;
    if (m_ui32ArrowCount == k_ui32MostArrows)
        RemoveOldest();
    Arrow& rArrow = GetArrow(m_ui32ArrowCount++);
    rArrow = {.m_ui8Direction = a_ui8Direction, .m_fTime = a_fAge};
    if (CKInputIconFxData* pData = m_pDance->m_apArrows[a_ui8Direction])
    {
        pData->m_bOnScreen = true;
        pData->m_ui8FlatList = k_ui32ListsOverVideo + 1; // in front of the lane
        rArrow.m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(pData, this);
    }
    if (rArrow.m_pIcon)
        rArrow.m_pIcon->m_pInputBlock = m_pDance->m_apSteps[a_ui8Direction];
    PlaceArrow(rArrow);
    CoverArrows();
    return &rArrow == &m_aArrows.back();
}

void CKQ4InGameDDRInterface::ShiftArrows(f32 a_fSeconds)
{
    for (u32 i = 0; i < m_ui32ArrowCount; ++i)
        GetArrow(i).m_fTime += a_fSeconds;
}

CKVector2 CKQ4InGameDDRInterface::GetHitZone() const
{
    const auto* pMark = GetBoundObject<CWidget2dBase>(k_HitZone);
    return pMark ? pMark->m_vPosition : CKVector2();
}

void CKQ4InGameDDRInterface::PlaceArrow(const Arrow& a_rArrow) const
{
    if (!a_rArrow.m_pIcon)
        return;
    const CKVector2 vMark = GetHitZone();
    const f32 length = m_pDance->m_fLaneLength * CManager2d::k_fStageAspect / Pages().m_pManager2d->m_fAspect;
    const f32 way = m_fTempo > 0.0f ? 1.0f - a_rArrow.m_fTime / m_fTempo : 0.0f;
    a_rArrow.m_pIcon->SetPositionWithOffset({vMark.x + length * way, vMark.y, 0.0f});
}

void CKQ4InGameDDRInterface::UpdateArrows(f32 a_fSeconds)
{
    const f32 longest = (1.0f + m_pDance->m_afRatingLimits.back()) * m_fTempo;
    for (u32 i = 0; i < m_ui32ArrowCount; ++i)
    {
        GetArrow(i).m_fTime += a_fSeconds;
        PlaceArrow(GetArrow(i));
    }
    while (m_ui32ArrowCount > 0 && GetOldestArrowTime() > longest)
    {
        m_pDance->OnDanceEnd();
        RemoveOldest();
    }
}

void CKQ4InGameDDRInterface::RemoveOldest()
{
    if (m_ui32ArrowCount == 0)
        return;
    if (CKInputIconNodeFx* pIcon = std::exchange(GetArrow(0).m_pIcon, nullptr))
        pIcon->ReleaseAndStop(this);
    m_ui32Oldest = (m_ui32Oldest + 1) % k_ui32MostArrows;
    --m_ui32ArrowCount;
}

void CKQ4InGameDDRInterface::RemoveArrows()
{
    while (m_ui32ArrowCount > 0)
        RemoveOldest();
}

void CKQ4InGameDDRInterface::DropOldestArrow()
{
    if (m_ePhase != Phase::Running)
        return;
    AddMarker(*this, k_RightStep, k_HitZonePlace, {});
    RemoveOldest();
}

void CKQ4InGameDDRInterface::SetArrowsHidden(bool a_bHidden)
{
    if (m_ePhase != Phase::Running)
        return;
    m_bArrowsHidden = a_bHidden;
    CoverArrows();
}

void CKQ4InGameDDRInterface::CoverArrows()
{
    const bool bCovered = m_bArrowsHidden || m_pFlashUI->HasFlag(CKFlashUI::k_Paused);
    for (u32 i = 0; i < m_ui32ArrowCount; ++i)
        if (GetArrow(i).m_pIcon)
            GetArrow(i).m_pIcon->SetHidden(bCovered);
}

u8 CKQ4InGameDDRInterface::GetOldestArrowDirection() const
{
    return m_ui32ArrowCount > 0 ? m_aArrows[m_ui32Oldest].m_ui8Direction : 0;
}

f32 CKQ4InGameDDRInterface::GetOldestArrowTime() const
{
    return m_ui32ArrowCount > 0 ? m_aArrows[m_ui32Oldest].m_fTime : -1.0f;
}

// --- What the dancer reads

void CKQ4InGameDDRInterface::MarkMiss()
{
    if (m_ePhase == Phase::Running)
        AddMarker(*this, k_WrongStep, k_HitZonePlace, {});
}

void CKQ4InGameDDRInterface::ShowRating(const CKLocText* a_pText)
{
    if (m_ePhase != Phase::Running)
        return;
    if (CKFlashText* pText = GetText(k_RatingText))
        pText->SetLocText(a_pText);
    Send(k_ShowRating);
}

void CKQ4InGameDDRInterface::SetScore(u32 a_ui32Score)
{
    if (m_ePhase != Phase::Running)
        return;
    if (a_ui32Score != 0)
        Send(k_ScoreChanged);
    WriteNumber(*this, k_ScoreText, a_ui32Score);
}
