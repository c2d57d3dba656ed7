#include "fx/nodes/CTrailNodeFx.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "render/CAnimatedNode.h"
#include "render/CGeometry.h"
#include "render/CRenderList.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <numeric>

static const CKClassDescriptor<CTrailNodeFx> s_Descriptor;

constexpr u32 k_ui32LongestHistory = 64; // a ribbon costs its square
constexpr f32 k_fAnywhere = 300000.0f;

void CTrailNodeFx::Unload()
{
    Super::Unload();
    m_aTrails.clear();
}

void CTrailNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.CountedRecords<u32>(m_aTrails,
                              [](CKBodyIo& a_rIo, Trail& a_rTrail)
                              {
                                  a_rIo.Fields(a_rTrail.m_aui8Bones, a_rTrail.m_Colour, a_rTrail.m_apHotSpots,
                                               a_rTrail.m_ui32HistoryLength, a_rTrail.m_ui32VertexCount);
                                  if (a_rTrail.m_ui32HistoryLength <= k_ui32LongestHistory)
                                      return;
                                  a_rIo.MarkDamaged("has a trail that is too long");
                                  a_rTrail.m_ui32HistoryLength = 0;
                              });
}

void CTrailNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    SetAlwaysDrawn(true);
    for (Trail& rTrail : m_aTrails)
        rTrail.m_avHistory.assign(std::size_t(2) * rTrail.m_ui32HistoryLength, {});
}

CTrailNodeFx::Trail* CTrailNodeFx::GetTrail(u32 a_ui32Trail)
{
    return a_ui32Trail < m_aTrails.size() ? &m_aTrails[a_ui32Trail] : nullptr;
}

u8 CTrailNodeFx::FindIdleTrail() const
{
    const auto idle = std::ranges::find(m_aTrails, false, &Trail::m_bRecording);
    return idle == m_aTrails.end() ? k_ui8None : u8(std::min<std::ptrdiff_t>(idle - m_aTrails.begin(), k_ui8None));
}

bool CTrailNodeFx::IsRecording(u32 a_ui32Trail) const
{
    return a_ui32Trail < m_aTrails.size() && m_aTrails[a_ui32Trail].m_bRecording;
}

void CTrailNodeFx::SetRecording(u32 a_ui32Trail, bool a_bOn, bool a_bRestart)
{
    Trail* pTrail = GetTrail(a_ui32Trail);
    if (!pTrail || pTrail->m_bRecording == a_bOn)
        return;
    pTrail->m_bRecording = a_bOn;
    pTrail->m_ui8Closing = u8(pTrail->m_ui32HistoryLength);
    if (a_bOn || a_bRestart)
        ResetHistory(a_ui32Trail);
}

void CTrailNodeFx::SetPoints(u32 a_ui32Trail, const CKVector3& a_vA, const CKVector3& a_vB)
{
    if (Trail* pTrail = GetTrail(a_ui32Trail))
        pTrail->m_avPoints = {a_vA, a_vB};
}

void CTrailNodeFx::SetColour(u32 a_ui32Trail, CKColour a_Colour)
{
    Trail* pTrail = GetTrail(a_ui32Trail);
    if (!pTrail)
        return;
    pTrail->m_Colour = a_Colour;
    pTrail->m_bColourChanged = true;
}

// With the next picture: only then everybody is in his place.
void CTrailNodeFx::ResetHistory(u32 a_ui32Trail)
{
    if (Trail* pTrail = GetTrail(a_ui32Trail))
        pTrail->m_bBeginsAnew = true;
}

void CTrailNodeFx::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden() || !a_rView.m_rTimer.IsRunning())
        return;
    bool changed = false;
    for (Trail& rTrail : m_aTrails)
        changed = Advance(rTrail) || changed;
    if (!changed || !m_pFirstGeometry)
        return;
    WriteStrip();
    StandInWorld();
    if (DrawGeometries(a_rView))
        Stamp();
}

// False: nothing to draw.
bool CTrailNodeFx::Advance(Trail& a_rTrail)
{
    const bool closing = !a_rTrail.m_bRecording && a_rTrail.m_ui8Closing > 0;
    if (a_rTrail.m_ui32HistoryLength < 2 || !(a_rTrail.m_bRecording || closing))
        return false;
    std::array<CKVector3, 2> avPoints;
    if (!FindPoints(a_rTrail, avPoints))
    {
        // Whoever comes back into the picture has a new ribbon; one that was ending has ended.
        a_rTrail.m_bBeginsAnew = true;
        a_rTrail.m_ui8Closing = a_rTrail.m_bRecording ? a_rTrail.m_ui8Closing : 0;
        return false;
    }
    const bool anew = std::exchange(a_rTrail.m_bBeginsAnew, false);
    a_rTrail.m_ui8Closing -= closing;
    for (u32 edge = 0; edge < 2; ++edge)
    {
        const auto avEdge = a_rTrail.GetEdge(edge);
        std::shift_right(avEdge.begin(), avEdge.end(), 1);
        avEdge[0] = avPoints[edge];
        if (anew)
            std::ranges::fill(avEdge, avPoints[edge]);
        else if (closing) // the tail draws in towards the head
            std::fill(avEdge.begin() + a_rTrail.m_ui8Closing, avEdge.end(), avEdge[a_rTrail.m_ui8Closing]);
    }
    return true;
}

// False: they stand nowhere, because their figure isn't in the picture.
bool CTrailNodeFx::FindPoints(const Trail& a_rTrail, std::array<CKVector3, 2>& a_ravPoints) const
{
    const auto isPosed = [](const CSGBranch* a_pOwner)
    {
        const auto* pFigure = CastTo<CAnimatedNode>(a_pOwner);
        return a_pOwner && (!pFigure || pFigure->HasPose());
    };
    switch (m_ui32Flags & k_PointSource)
    {
    case k_FixedPoints:
        a_ravPoints = a_rTrail.m_avPoints;
        return true;
    case k_HotSpots:
        return std::ranges::all_of(a_rTrail.m_apHotSpots,
                                   [&](const CSGHotSpot* a_pSpot) { return a_pSpot && isPosed(a_pSpot->m_pOwner); }) &&
               a_rTrail.m_apHotSpots[0]->GetWorldPosition(a_ravPoints[0]) &&
               a_rTrail.m_apHotSpots[1]->GetWorldPosition(a_ravPoints[1]);
    default:
        if (!isPosed(m_pParent))
            return false;
        for (u32 i = 0; i < 2; ++i)
            a_ravPoints[i] = m_pParent->GetBoneWorldMatrix(a_rTrail.m_aui8Bones[i]).position;
        return true;
    }
}

// Each trail has a range of its own: the vertices of one edge, then those of the other.
void CTrailNodeFx::WriteStrip()
{
    gfx::Mesh* pMesh = m_pFirstGeometry->GetRenderGeometry();
    if (!pMesh)
        return;
    u8 changed = gfx::Mesh::k_Positions;
    std::size_t first = 0;
    for (Trail& rTrail : m_aTrails)
    {
        const std::size_t half = rTrail.m_ui32VertexCount / 2;
        if (2 * half > pMesh->m_aPositions.size() - first)
            break;
        const std::span avVertices(pMesh->m_aPositions.data() + first, 2 * half);
        if (!rTrail.m_bBeginsAnew && (rTrail.m_bRecording || rTrail.m_ui8Closing > 0))
            for (u32 edge = 0; edge < 2; ++edge)
                EvalBezierCurve(rTrail.GetEdge(edge), avVertices.subspan(edge * half, half));
        else
            std::ranges::fill(avVertices, CKVector3());
        if (rTrail.m_bColourChanged && pMesh->m_aColours.size() == pMesh->m_aPositions.size())
        {
            std::fill_n(pMesh->m_aColours.begin() + std::ptrdiff_t(first), 2 * half, rTrail.m_Colour);
            rTrail.m_bColourChanged = false;
            changed |= gfx::Mesh::k_Colours;
        }
        first += 2 * half;
    }
    pMesh->MarkChanged(changed);
}

// The strip's vertices are places of the world, whatever the node hangs from. It is sorted as if it stood there.
void CTrailNodeFx::StandInWorld()
{
    m_Frame.m_World = CKMatrix();
    if (gfx::Atomic* pAtomic = m_pFirstGeometry->m_pAtomic.get())
        pAtomic->m_Sphere =
            pAtomic->m_WorldSphere = {m_pParent ? m_pParent->GetWorldPosition() : CKVector3(), k_fAnywhere};
}
