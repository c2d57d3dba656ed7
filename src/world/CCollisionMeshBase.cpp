#include "world/CCollisionMeshBase.h"

#include "core/CKClass.h"
#include "engine/CKLevel.h"
#include "render/CSGMovable.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

static const CKClassDescriptor<CCollisionMeshBase> s_Descriptor;

void CCollisionMeshBase::Unload()
{
    m_aVertices.clear();
    m_aTriangles.clear();
    m_aEdges.clear();
    m_pOwnerNode = nullptr;
    m_pReferenceNode = nullptr;
    BuildIndex();
}

void CCollisionMeshBase::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    const u32 start = a_rIo.Tell();
    a_rIo.Fields(m_ui16Flags, m_ui16StateFlags, m_fSurfaceHeight, m_pOwnerNode, m_pReferenceNode);
    a_rIo.Counted<u32>(m_aVertices);
    a_rIo.Counted<u32>(m_aTriangles);
    a_rIo.CountedRecords<u32>(
        m_aEdges, [](CKBodyIo& a_rIo, Edge& a_rEdge)
        { a_rIo.Fields(a_rEdge.m_ui16A, a_rEdge.m_ui16B, a_rEdge.m_fExtentA, a_rEdge.m_fExtentB); });
    if (!a_rIo.IsReading())
        return;
    if (const CKLevel* pLevel = Pages().m_pLevel)
        m_ui8Sector = static_cast<u8>(std::max(pLevel->m_i32LoadingSector.load(), 0));
    if (const std::string fault = FindFault(); !fault.empty())
    {
        std::fprintf(stderr, "collision mesh at byte %u of sector %u is left out: %s\n", start, m_ui8Sector,
                     fault.c_str());
        m_aVertices.clear();
        m_aTriangles.clear();
        m_aEdges.clear();
    }
}

void CCollisionMeshBase::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        BuildIndex();
}

// What makes the mesh useless; empty when it is sound.
std::string CCollisionMeshBase::FindFault() const
{
    const auto say = [](const char* a_szWhat, std::size_t a_Index, const char* a_szFault)
    { return std::string(a_szWhat) + ' ' + std::to_string(a_Index) + ' ' + a_szFault; };

    if (!std::isfinite(m_fSurfaceHeight))
        return "its value is not a number";
    for (std::size_t i = 0; i < m_aVertices.size(); ++i)
        if (!std::isfinite(LengthSquaredVector3(m_aVertices[i])))
            return say("vertex", i, "is not a number");
    for (std::size_t i = 0; i < m_aTriangles.size(); ++i)
    {
        const auto [a, b, c] = m_aTriangles[i];
        if (std::max({a, b, c}) >= m_aVertices.size())
            return say("triangle", i, "has a corner that doesn't exist");
        const CKVector3 ab = m_aVertices[b] - m_aVertices[a];
        const CKVector3 ac = m_aVertices[c] - m_aVertices[a];
        constexpr f32 k_fThinnest = 1e-6f; // height to length
        const f32 longest = std::max({LengthSquaredVector3(ab), LengthSquaredVector3(ac),
                                      LengthSquaredVector3(m_aVertices[c] - m_aVertices[b])});
        if (!(LengthVector3(CrossVector3(ab, ac)) > k_fThinnest * longest))
            return say("triangle", i, "has no area");
    }
    for (std::size_t i = 0; i < m_aEdges.size(); ++i)
    {
        const Edge& edge = m_aEdges[i];
        if (std::max(edge.m_ui16A, edge.m_ui16B) >= m_aVertices.size())
            return say("edge", i, "has an end that doesn't exist");
        const CKVector3 way = m_aVertices[edge.m_ui16B] - m_aVertices[edge.m_ui16A];
        if (way.x == 0.0f && way.z == 0.0f)
            return say("edge", i, "has no length");
        if (!std::isfinite(edge.m_fExtentA) || !std::isfinite(edge.m_fExtentB))
            return say("edge", i, "has a wall whose height is not a number");
    }
    return {};
}

// Builds the tree over the items' boxes and puts the items into its order.
template <class Item>
static void Index(CKBoxTree& a_rTree, std::vector<Item>& a_raItems, std::span<const CKBox> a_aBoxes)
{
    std::vector<u32> order;
    a_rTree.Build(a_aBoxes, order);
    std::vector<Item> sorted;
    sorted.reserve(a_raItems.size());
    for (u32 index : order)
        sorted.push_back(a_raItems[index]);
    a_raItems = std::move(sorted);
}

void CCollisionMeshBase::BuildIndex()
{
    const auto boxAround = [this](auto... a_Corners)
    {
        CKBox box;
        (GrowBoxByPoints(box, &m_aVertices[a_Corners], 1), ...);
        return box;
    };
    std::vector<CKBox> boxes;
    for (const auto [a, b, c] : m_aTriangles)
        boxes.push_back(boxAround(a, b, c));
    Index(m_TriangleTree, m_aTriangles, boxes);

    boxes.clear();
    m_fLowestExtent = 0.0f;
    for (const Edge& edge : m_aEdges)
    {
        boxes.push_back(boxAround(edge.m_ui16A, edge.m_ui16B));
        m_fLowestExtent = std::min({m_fLowestExtent, edge.m_fExtentA, edge.m_fExtentB});
    }
    Index(m_EdgeTree, m_aEdges, boxes);

    m_LocalBox = CKBox();
    GrowBoxByPoints(m_LocalBox, m_aVertices.data(), u32(m_aVertices.size()));
    // A node's place is known when its scene is attached; the kluster refreshes the mesh then.
    m_ui8Parity = k_ui8NeverRefreshed;
    Place(CKMatrix());
}

void CCollisionMeshBase::SetEnabled(bool a_bOn)
{
    if (((m_ui16Flags & k_Enabled) != 0) == a_bOn)
        return; // or all klusters would make their lists anew
    m_ui16Flags ^= k_Enabled;
    if (CKLevel* pLevel = Pages().m_pLevel)
        pLevel->m_ui8SceneFlags |= CKLevel::k_ui8SceneChanged;
}

void CCollisionMeshBase::Refresh(u8 a_ui8Parity)
{
    if (m_ui8Parity == a_ui8Parity)
        return;
    m_ui8Parity = a_ui8Parity;
    UpdateFromNode();
    m_ui16Flags &= static_cast<u16>(~k_Refreshed);
}

void CCollisionMeshBase::UpdateFromNode()
{
    if (m_pReferenceNode)
    {
        m_pReferenceNode->UpdateWorldMatrix();
        Place(m_pReferenceNode->GetWorldMatrix());
    }
    else if (!(m_CurrentMatrix.flags & CKMatrix::k_ui32Identity)) // most meshes never move
        Place(CKMatrix());
}

void CCollisionMeshBase::Follow(CSGMovable* a_pNode)
{
    m_pReferenceNode = a_pNode;
    UpdateFromNode();
}

void CCollisionMeshBase::SetWallExtents(f32 a_fExtent)
{
    for (Edge& rEdge : m_aEdges)
        rEdge.m_fExtentA = rEdge.m_fExtentB = a_fExtent;
    m_fLowestExtent = std::min(a_fExtent, 0.0f);
}

void CCollisionMeshBase::Place(const CKMatrix& a_rMatrix)
{
    m_CurrentMatrix = a_rMatrix;
    InvertMatrix(m_ReferenceMatrix, m_CurrentMatrix);
    m_WorldBox = m_LocalBox;
    if (!m_aVertices.empty())
    {
        m_WorldBox.minimum.y += m_fLowestExtent;
        TransformBox(m_WorldBox, m_WorldBox, m_CurrentMatrix);
    }
    m_fSortKey = m_WorldBox.maximum.y;
}
