#include "render/CDistortionScreenFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "platform/gfx/Camera.h"
#include "render/CKPBuffer.h"
#include "render/COverlayStates.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CDistortionScreenFx> s_Descriptor;
static const CKClassDescriptor<CDistortionScreenData> s_DataDescriptor;

void CDistortionScreenData::Unload()
{
    m_aVertices.clear();
    m_aui16Indices.clear();
    m_Curve.m_aKeys.clear();
}

void CDistortionScreenData::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8GridSize, m_fDuration, m_fFalloff, m_fRadiusScale, m_Color);
    a_rIo.Counted<u32>(m_Curve.m_aKeys);
    a_rIo.Fields(m_vOffset);
}

bool CDistortionScreenData::Draw(f32 a_fTime, const CSGMovable* a_pTarget)
{
    if (!(a_fTime < m_fDuration))
        return false;
    gfx::Raster* pCopy = CKPBuffer::GetCopy(0);
    const gfx::Raster* pPicture = gfx::Camera::GetTarget();
    if (!pCopy || !pPicture || m_ui8GridSize < 2)
        return true;
    if (m_aVertices.size() != std::size_t(m_ui8GridSize) * m_ui8GridSize)
        BuildGrid();
    PullGrid(GetCentre(a_pTarget), GetStrength(a_fTime), *pPicture);
    COverlayStates states(GetBlendFactors(CDrawMode::Blended));
    gfx::DrawScreen(gfx::Primitive::Strip, m_aVertices, m_aui16Indices, pCopy);
    return true;
}

f32 CDistortionScreenData::GetStrength(f32 a_fTime) const
{
    const std::vector<CKKeyArray::Key>& raKeys = m_Curve.m_aKeys;
    const bool inside = !raKeys.empty() && raKeys.front().m_fTime < a_fTime && a_fTime <= raKeys.back().m_fTime;
    return inside ? m_Curve.Evaluate(a_fTime) : 0.0f;
}

// Triangles without an area lead from the end of a row to the start of the next.
void CDistortionScreenData::BuildGrid()
{
    const u32 size = m_ui8GridSize;
    m_aVertices.resize(size * size);
    m_aui16Indices.clear();
    const auto add = [this](auto... a_Indices) { (m_aui16Indices.push_back(u16(a_Indices)), ...); };
    add(0, size, 1, size + 1);
    for (u32 row = 0; row + 1 < size; ++row)
    {
        const u32 upper = row * size;
        const u32 lower = upper + size;
        for (u32 column = 1; column < size; ++column)
            add(upper + column, lower + column);
        if (row + 2 < size)
            add(lower + size - 1, lower, lower, lower + 1, lower + size);
    }
}

CKVector2 CDistortionScreenData::GetCentre(const CSGMovable* a_pTarget) const
{
    CKVector2 vCentre = {0.5f, 0.5f};
    if (a_pTarget)
        Pages().m_pViewManager->ProjectToScreen(a_pTarget->GetWorldPosition() + m_vOffset, vCentre, false);
    return vCentre;
}

void CDistortionScreenData::PullGrid(const CKVector2& a_vCentre, f32 a_fStrength, const gfx::Raster& a_rPicture)
{
    constexpr f32 k_fLeastUv = 0.00001f;
    const f32 step = 1.0f / f32(m_ui8GridSize - 1);
    for (std::size_t i = 0; i < m_aVertices.size(); ++i)
    {
        const CKVector2 vPlace = {f32(i % m_ui8GridSize) * step, f32(i / m_ui8GridSize) * step};
        const CKVector2 vToCentre = a_vCentre - vPlace;
        const f32 distance = std::hypot(vToCentre.x, vToCentre.y);
        const f32 pull = std::min(distance, std::exp(-distance * m_fFalloff) * a_fStrength);
        const f32 share = distance > 0.0f ? pull / distance : 0.0f;
        const f32 cover = pull == 0.0f ? 0.0f : std::min(1.0f, std::abs(pull / m_fRadiusScale));
        m_aVertices[i] = {.x = vPlace.x * f32(a_rPicture.m_i32Width),
                          .y = vPlace.y * f32(a_rPicture.m_i32Height),
                          .colour = {m_Color.r, m_Color.g, m_Color.b, u8(cover * 255.0f)},
                          .u = std::clamp(vPlace.x + vToCentre.x * share, k_fLeastUv, 1.0f),
                          .v = std::clamp(vPlace.y + vToCentre.y * share, k_fLeastUv, 1.0f)};
    }
}

void CDistortionScreenFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsReading() && a_rIo.IsIn(CKLoadContext::Level))
        Stop();
}

void CDistortionScreenFx::SetData(CDistortionScreenData* a_pData)
{
    m_fTime = 0.0f;
    SetFlags(k_ui32On, a_pData);
    if (a_pData)
        m_pData = a_pData;
}

void CDistortionScreenFx::Stop()
{
    SetData(nullptr);
    m_pData = nullptr;
    m_pTarget = nullptr;
}

void CDistortionScreenFx::Draw(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    m_fTime += a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
    if (m_pData && !m_pData->Draw(m_fTime, m_pTarget))
        Stop();
}
