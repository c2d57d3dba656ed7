#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "render/CGeometry.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CRenderList.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "render/curves/CKQuakeCpntUpdater.h"

#include <algorithm>

// A film plays on the floor, flat behind the arrows; it jumps with each right step, and with misses. One that has
// nothing but misses just plays.

static constexpr u32 k_ui32Misses = 2; // stretches of it

void CKHkQ4DDR::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level || !m_pFloor)
        return;
    m_pFloor->SetHidden(true);
    for (CGeometry* pGeometry = m_pFloor->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        pGeometry->SetPass(CGeometry::Pass::Flat);
        pGeometry->SetFixedList(k_ui32ListsOverVideo + 2); // in front of the lane, and light can shine there
    }
    if (Pages().m_pPersistentSceneRoot)
        Pages().m_pPersistentSceneRoot->AddChild(*m_pFloor);
}

void CKHkQ4DDR::Freeze()
{
    ShowFloor(false);
}

void CKHkQ4DDR::ShowFloor(bool a_bShown)
{
    if (m_pFloor)
        m_pFloor->SetHidden(!a_bShown);
}

void CKHkQ4DDR::PlaceFloor()
{
    constexpr f32 k_fBehindArrows = 0.01f;
    const CKVector3& vMarker = m_avMarkers[m_bLeft ? 0 : 1];
    m_FloorPlace = {};
    ScaleMatrixAxesXYZ(m_FloorPlace, m_vScale.x * Pages().m_pViewManager->m_fAspect, m_vScale.y, -m_vScale.z);
    SetMatrixPosition(m_FloorPlace, vMarker + CKVector3{m_vMarkerOffset.x, m_vMarkerOffset.y, k_fBehindArrows});
    if (m_pFloor)
        m_pFloor->SetModellingMatrix(m_FloorPlace);
}

void CKHkQ4DDR::SetMarkerOffset(const CKVector2& a_vPlace)
{
    m_vMarkerOffset = a_vPlace;
    PlaceFloor();
}

CKQuakeCpntUpdater* CKHkQ4DDR::GetQuake() const
{
    return m_i32Chart >= 0 ? m_aCharts[static_cast<std::size_t>(m_i32Chart)].m_pQuake : nullptr;
}

void CKHkQ4DDR::ResetQuake()
{
    if (CKQuakeCpntUpdater* pQuake = GetQuake())
        pQuake->Start();
}

void CKHkQ4DDR::UpdateFloor(f32 a_fSeconds)
{
    if (CKQuakeCpntUpdater* pQuake = m_pFloor ? GetQuake() : nullptr)
    {
        CKQuakeChannels afChannels = {};
        CKMatrix place = m_FloorPlace;
        pQuake->Evaluate(afChannels, a_fSeconds, 1.0f);
        CKQuakeCpntUpdater::ApplyToMatrix(afChannels, place, nullptr);
        m_pFloor->SetModellingMatrix(place);
    }
    m_fHitVideoTimer += a_fSeconds;
    m_fMissVideoTimer += a_fSeconds;
    if (m_pVideo && m_pVideo->GetCurrentFrame() >= (m_ui32Segment + 1) * k_ui32FramesInSegment)
    {
        ShowSegment(ChooseSegment());
        m_fHitVideoTimer = 0.0f;
    }
}

// --- The film

void CKHkQ4DDR::StartVideo()
{
    if (!m_pVideo)
        return;
    if (!m_pVideo->IsPlaying())
        m_pVideo->StartAt(1);
    const u32 frames = m_pVideo->GetFrameCount();
    m_ui8SegmentCount = frames == ~0u ? 0 : static_cast<u8>(std::min(frames / k_ui32FramesInSegment, 255u));
    if (CGeometry* pPicture = m_pFloor ? m_pFloor->m_pFirstGeometry : nullptr; pPicture && pPicture->m_pMaterial)
        pPicture->m_pMaterial->SetTexture(m_pVideo->m_pTargetTexture);
    ShowSegment(ChooseSegment());
}

void CKHkQ4DDR::StopVideo()
{
    ShowFloor(false);
    if (m_pVideo && !m_bArmed)
        m_pVideo->Stop();
}

u32 CKHkQ4DDR::ChooseSegment() const
{
    return m_ui8SegmentCount > k_ui32Misses
               ? k_ui32Misses + (static_cast<u32>(RandInt()) * (m_ui8SegmentCount - k_ui32Misses) >> 15)
               : 0;
}

void CKHkQ4DDR::ShowSegment(u32 a_ui32Segment)
{
    m_ui32Segment = a_ui32Segment;
    if (m_pVideo && m_ui8SegmentCount <= k_ui32Misses)
        m_ui32Segment = m_pVideo->GetCurrentFrame() / k_ui32FramesInSegment;
    else if (m_pVideo && a_ui32Segment < m_ui8SegmentCount)
        m_pVideo->RequestGotoFrame(a_ui32Segment * k_ui32FramesInSegment + 1);
    if (m_aColours.empty())
        return;
    const std::size_t drawn = static_cast<std::size_t>(RandInt()) * m_aColours.size() >> 15;
    m_Colour = drawn != m_Colour ? drawn : (drawn + 1) % m_aColours.size();
    if (m_pFloor && m_pFloor->m_pFirstGeometry)
        m_pFloor->m_pFirstGeometry->SetColor(m_aColours[m_Colour]);
}

void CKHkQ4DDR::ShowStep(bool a_bRight)
{
    if (a_bRight && m_ui32Segment > 1 && m_fHitVideoTimer >= m_fHitVideoDelay)
    {
        m_fHitVideoTimer = 0.0f;
        ShowSegment(ChooseSegment());
    }
    else if (!a_bRight && m_fMissVideoTimer >= m_fMissVideoDelay)
    {
        m_fMissVideoTimer = 0.0f;
        ShowSegment(m_bLeft ? 0 : 1);
    }
}
