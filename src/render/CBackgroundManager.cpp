#include "render/CBackgroundManager.h"

#include "core/CKClass.h"
#include "engine/CKLevel.h"
#include "engine/CKSavingManager.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Immediate.h"
#include "render/COverlayStates.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "render/CZoneNode.h"

#include <algorithm>
#include <array>
#include <cmath>

static const CKClassDescriptor<CBackgroundManager> s_Descriptor;

void CKBackgroundRecord::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode, m_ui32Mode, m_fBandFraction, m_fHorizonHeight, m_fFarDistance, m_ui32Flags);
}

void CKBackgroundRecord::SetVisible(bool a_bVisible)
{
    if (m_pNode)
        m_pNode->SetHidden(!a_bVisible);
}

void CBackgroundManager::Unload()
{
    Super::Unload();
    m_aRecords.clear();
}

void CBackgroundManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u8>(m_aRecords);
}

void CBackgroundManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

bool CBackgroundManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}

void CBackgroundManager::Update(const CKTimer&)
{
    for (u32 i = 0; i < m_aRecords.size(); ++i)
    {
        const CZoneNode* pZone = std::exchange(m_aRecords[i].m_pZone, nullptr);
        if (Pages().m_pLevel->IsSectorLoaded(static_cast<i32>(i)))
            m_aRecords[i].SetVisible(!pZone || pZone->HoldsCamera());
    }
}

void CBackgroundManager::HideAll()
{
    for (CKBackgroundRecord& rRecord : m_aRecords)
        rRecord.SetVisible(false);
}

// While sectors change, the later one's holds.
u32 CBackgroundManager::GetCurrentRecordIndex() const
{
    const CKLevel& rLevel = *Pages().m_pLevel;
    return static_cast<u32>(
        std::max<i32>({0, rLevel.m_i32CurrentSector, rLevel.m_i32LoadingSector, rLevel.m_i32UnloadingSector}));
}

CKBackgroundRecord* CBackgroundManager::GetRecord(u32 a_ui32Sector)
{
    return a_ui32Sector < m_aRecords.size() ? &m_aRecords[a_ui32Sector] : nullptr;
}

void CBackgroundManager::DrawHorizonBand(CKColour a_Color)
{
    constexpr f32 k_fFar = 10000.0f;
    constexpr f32 k_fHeightUnit = 100.0f;
    constexpr f32 k_fParallel = 1e-6f;
    const CKBackgroundRecord* pRecord = GetCurrentRecord();
    const gfx::Raster* pTarget = gfx::Camera::GetTarget();
    if (!pRecord || !pTarget)
        return;

    // Where the horizon straight ahead crosses the plane one unit before the camera, and how it runs from there.
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKMatrix& rCamera = rView.m_pCameraNode->GetWorldMatrix();
    CKVector3 vAhead = rCamera.at * k_fFar;
    vAhead.y = pRecord->m_fHorizonHeight * k_fHeightUnit - rCamera.position.y;
    const f32 fDepth = DotVector3(vAhead, rCamera.at);
    const CKVector3 vPoint = std::abs(fDepth) < k_fParallel ? CKVector3() : vAhead * (1.0f / fDepth);
    const CKVector3 vAlong = CrossVector3(vAhead, k_vWorldUp);
    const f32 fSideways = DotVector3(vAlong, rCamera.right);
    const f32 fSlope = std::abs(fSideways) < k_fParallel ? 0.0f : DotVector3(vAlong, rCamera.up) / fSideways;

    const f32 fWidth = static_cast<f32>(pTarget->m_i32Width);
    const f32 fHeight = static_cast<f32>(pTarget->m_i32Height);
    const f32 fBand = pRecord->m_fBandFraction * fHeight;
    const CKVector2& vWindow = rView.GetViewWindow();
    std::array<gfx::ScreenVertex, 6> aStrip; // three rows from the horizon downwards
    for (u32 i = 0; i < 2; ++i)
    {
        const f32 fSide = i == 0 ? vWindow.x : -vWindow.x; // the camera's right is the picture's left
        const f32 fUp = DotVector3(vPoint, rCamera.up) + (fSide - DotVector3(vPoint, rCamera.right)) * fSlope;
        const f32 fHorizon = (0.5f - 0.5f * fUp / vWindow.y) * fHeight;
        const f32 afRows[] = {fHorizon, fHorizon + fBand, std::max(fHeight, fHorizon + 2.0f * fBand)};
        for (u32 j = 0; j < std::size(afRows); ++j)
        {
            gfx::ScreenVertex& rVertex = aStrip[2 * j + i];
            rVertex.x = i == 0 ? gfx::k_fScreenEdge : fWidth;
            rVertex.y = afRows[j];
            rVertex.colour = a_Color;
        }
        aStrip[i].colour.a = 0;
    }

    COverlayStates states(GetBlendFactors(CDrawMode::Blended));
    gfx::DrawScreen(gfx::Primitive::Strip, aStrip);
}
