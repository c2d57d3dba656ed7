#include "fx/effects/CKHedgeHopTrailFx.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"

#include <algorithm>

static const CKClassDescriptor<CKHedgeHopTrailFxData> s_DataDescriptor;
static const CKClassDescriptor<CKHedgeHopTrailNodeFx> s_NodeDescriptor;

void CKHedgeHopTrailFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_afReserved[0], m_fSpreadSpeed, m_fLength, m_fLeastSeparation, m_fLargestWidth, m_fWidthTaper,
                     m_fFadeSpeed, m_fSeparationLimit, m_fSeparationSpeed, m_afReserved[1], m_afReserved[2],
                     m_fSeparationGrowth, m_fSmallestWidth);
}

CKFullClassId CKHedgeHopTrailFxData::GetNodeFxClassId() const
{
    return CKHedgeHopTrailNodeFx::k_FullClassId;
}

void CKHedgeHopTrailNodeFx::Unload()
{
    Super::Unload();
    m_aRibbons = {};
    m_avEdge.clear();
}

void CKHedgeHopTrailNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    constexpr u32 k_ui32LongestHistory = 64; // a ribbon costs its square
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32VertexCount, m_ui32HistoryLength);
    if (m_ui32HistoryLength >= 2 && m_ui32HistoryLength <= k_ui32LongestHistory)
        return;
    a_rIo.MarkDamaged("has a trail of a length that there can't be");
    m_ui32HistoryLength = 2;
}

void CKHedgeHopTrailNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    for (Ribbon& rRibbon : m_aRibbons)
        rRibbon.m_aHistory.assign(m_ui32HistoryLength, {});
    m_avEdge.assign(m_ui32HistoryLength, {});
    if (m_pNode)
        m_pNode->SetAlwaysDrawn(true);
    Hide();
}

void CKHedgeHopTrailNodeFx::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_Reserved, true); // nothing to see without somebody who flies
    m_bRecording = true;
    for (Ribbon& rRibbon : m_aRibbons)
        rRibbon.m_ui32Count = 0;
    m_fAlpha = 255.0f;
    SetChildrenAlpha(m_pNode, 255);
}

void CKHedgeHopTrailNodeFx::Stop()
{
    SetFxFlags(k_Reserved, false);
    Super::Stop();
    Hide();
}

void CKHedgeHopTrailNodeFx::SetPoints(u32 a_ui32Ribbon, const CKVector3& a_vA, const CKVector3& a_vB,
                                      const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner) && a_ui32Ribbon < m_aRibbons.size())
        m_aRibbons[a_ui32Ribbon].m_Source = {a_vA, a_vB};
}

void CKHedgeHopTrailNodeFx::FadeOut(const CKBaseObject* a_pOwner)
{
    if (IsReservedBy(a_pOwner))
        m_bRecording = false;
}

void CKHedgeHopTrailNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    const f32 seconds = a_rTimer.FrameTime();
    if (m_avEdge.empty()) // it hasn't come with the level
        return Stop();
    if (m_bRecording && m_ui8FxFlags & k_Reserved)
        for (Ribbon& rRibbon : m_aRibbons)
            Record(rRibbon);
    else
    {
        m_bRecording = false;
        const f32 speed = GetData().m_fFadeSpeed;
        m_fAlpha = speed > 0.0f ? MoveTowards(m_fAlpha, 0.0f, speed * seconds) : 0.0f;
        if (m_fAlpha <= 0.0f || m_aRibbons[0].m_ui32Count == 0)
            return Stop();
        SetChildrenAlpha(m_pNode, u8(m_fAlpha));
    }
    for (Ribbon& rRibbon : m_aRibbons)
        Widen(rRibbon, seconds);
    Separate(seconds);
    WriteStrip();
    Show();
}

// It begins with the head and one point that stays where it is. Another one joins them whenever the head has gone a
// step away; when there is room for no more, all are pulled along.
void CKHedgeHopTrailNodeFx::Record(Ribbon& a_rRibbon) const
{
    std::vector<Point>& raHistory = a_rRibbon.m_aHistory;
    u32& rui32Count = a_rRibbon.m_ui32Count;
    if (rui32Count == 0)
    {
        std::ranges::fill(raHistory, a_rRibbon.m_Source);
        rui32Count = 2;
        return;
    }
    const f32 step = GetData().m_fLength / f32(raHistory.size() - 1);
    f32 way = DistanceVector3(raHistory[0].m_vA, a_rRibbon.m_Source.m_vA);
    raHistory[0] = a_rRibbon.m_Source;
    while (rui32Count <= raHistory.size())
    {
        const f32 gap = DistanceVector3(raHistory[0].m_vA, raHistory[1].m_vA);
        if (gap < step)
            return;
        way = gap - step;
        if (++rui32Count > raHistory.size())
            break;
        const Point before = raHistory[1];
        const f32 share = gap > 0.0f ? step / gap : 0.0f;
        std::shift_right(raHistory.begin() + 1, raHistory.end(), 1);
        raHistory[1] = {MixVector3(before.m_vA, raHistory[0].m_vA, share),
                        MixVector3(before.m_vB, raHistory[0].m_vB, share)};
    }
    Pull(raHistory, way);
}

// Each point goes as far as the head has gone, towards the point before it.
void CKHedgeHopTrailNodeFx::Pull(std::vector<Point>& a_raHistory, f32 a_fWay)
{
    for (std::size_t i = 1; i < a_raHistory.size(); ++i)
    {
        const CKVector3 vMove = MoveTowards(a_raHistory[i].m_vA, a_raHistory[i - 1].m_vA, a_fWay) - a_raHistory[i].m_vA;
        a_raHistory[i].m_vA += vMove;
        a_raHistory[i].m_vB += vMove;
    }
}

void CKHedgeHopTrailNodeFx::Widen(Ribbon& a_rRibbon, f32 a_fSeconds) const
{
    const CKHedgeHopTrailFxData& rData = GetData();
    std::vector<Point>& raHistory = a_rRibbon.m_aHistory;
    const std::size_t count = std::min<std::size_t>(a_rRibbon.m_ui32Count, raHistory.size());
    f32 limit = rData.m_fLargestWidth;
    for (std::size_t i = count; i-- > 0;)
    {
        Point& rPoint = raHistory[i];
        CKVector3 vAcross = rPoint.m_vB - rPoint.m_vA;
        const f32 width = NormalizeVector3(vAcross);
        rPoint.m_vB = rPoint.m_vA + vAcross * std::min(width + rData.m_fSpreadSpeed * a_fSeconds, limit);
        limit = std::max(limit * (1.0f - rData.m_fWidthTaper / 100.0f), rData.m_fSmallestWidth);
    }
    std::fill(raHistory.begin() + std::ptrdiff_t(count), raHistory.end(), raHistory[count - 1]);
}

void CKHedgeHopTrailNodeFx::Separate(f32 a_fSeconds)
{
    const CKHedgeHopTrailFxData& rData = GetData();
    f32 least = rData.m_fLeastSeparation;
    for (std::size_t i = 0; i < m_ui32HistoryLength; ++i)
    {
        Point& rFirst = m_aRibbons[0].m_aHistory[i];
        Point& rSecond = m_aRibbons[1].m_aHistory[i];
        CKVector3 vApart = rSecond.m_vA - rFirst.m_vA;
        if (NormalizeVector3(vApart) < least)
        {
            const CKVector3 vPush = vApart * (0.5f * rData.m_fSeparationSpeed * a_fSeconds);
            rFirst = {rFirst.m_vA - vPush, rFirst.m_vB - vPush};
            rSecond = {rSecond.m_vA + vPush, rSecond.m_vB + vPush};
        }
        least = std::min(least * (1.0f + rData.m_fSeparationGrowth / 100.0f), rData.m_fSeparationLimit);
    }
}

// The vertices of one ribbon's first edge, of its second edge, then those of the other ribbon.
void CKHedgeHopTrailNodeFx::WriteStrip()
{
    constexpr f32 k_fAnywhere = 300000.0f;
    CGeometry* pGeometry = m_pNode ? m_pNode->m_pFirstGeometry : nullptr;
    gfx::Mesh* pMesh = pGeometry ? pGeometry->GetRenderGeometry() : nullptr;
    const std::size_t half = m_ui32VertexCount / 2;
    if (!pMesh || pMesh->m_aPositions.size() < 4 * half)
        return;
    std::span<CKVector3> avVertices = pMesh->m_aPositions;
    for (const Ribbon& rRibbon : m_aRibbons)
        for (CKVector3 Point::*pEdge : {&Point::m_vA, &Point::m_vB})
        {
            std::ranges::transform(rRibbon.m_aHistory, m_avEdge.begin(), pEdge);
            EvalBezierCurve(m_avEdge, avVertices.first(half));
            avVertices = avVertices.subspan(half);
        }
    pMesh->MarkChanged(gfx::Mesh::k_Positions);
    // They are places of the world, and sorted by the head's.
    const CKVector3 vHead = m_aRibbons[0].m_aHistory[0].m_vA;
    pGeometry->m_pAtomic->m_Sphere = pGeometry->m_pAtomic->m_WorldSphere = {vHead, k_fAnywhere};
}
