#pragma once

// Ground to stand on, and the walls at its border. A mesh may follow a scene node.

#include "core/CKBaseObject.h"
#include "core/CKShapes.h"
#include "world/CKBoxTree.h"

#include <array>
#include <string>

class CSGMovable;

class CCollisionMeshBase : public CKClass<CCollisionMeshBase, CKBaseObject, 12, 14>
{
public:
    enum Flag : u16
    {
        k_Enabled = 1 << 0,
        k_Water = 1 << 1, // the mesh is the bed
        k_Ceiling = 1 << 3,
        k_Refreshed = 1 << 5, // its mover has placed it in this frame
        k_NoShadow = 1 << 6,  // and no drops
        k_CarriesNothing = 1 << 8,
        k_Fence = 1 << 9,     // without k_Enabled: its walls stop bodies, and nobody's view
        k_Slender = 1 << 10,  // nobody's view is stopped: posts and trunks
        k_GivesWay = 1 << 11, // the same: what stands there isn't drawn before a player's hero
    };
    enum StateFlag : u16
    {
        k_Bouncing = 1 << 0,
        k_Steep = 1 << 1, // or slippery
        k_Deadly = 1 << 2,
        k_Damaging = 1 << 3,
        k_Bottomless = 1 << 4,
        k_MarkedLedge = 1 << 5,
        k_EdgeStop = 1 << 7,
    };
    static constexpr u32 k_ui32StopsBodies = k_Enabled | k_Fence;
    using Triangle = std::array<u16, 3>;
    // A border of the ground, with a wall that rises from it or hangs down. The wall faces to the left of the way from
    // a to b, seen from above: away from the ground when it hangs, back over the ground when it rises.
    struct Edge
    {
        u16 m_ui16A = 0;
        u16 m_ui16B = 0;
        f32 m_fExtentA = 0.0f; // the wall's height at this end; below 0 it hangs. Both 0: no wall
        f32 m_fExtentB = 0.0f;
    };

    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void SetEnabled(bool a_bOn);
    u32 GetSectorNumber() const { return m_ui8Sector; }

    // Once a frame from the mesh's kluster, whose parity changes with every frame.
    virtual void Refresh(u8 a_ui8Parity);
    // Goes where the reference node is now.
    void UpdateFromNode();
    void Follow(CSGMovable* a_pNode); // null: the vertices count as points of the world
    void SetWallExtents(f32 a_fExtent);

    // After changing vertices, triangles or edges.
    void BuildIndex();

    CKVector3 GetWorldVertex(u16 a_ui16Vertex) const
    {
        const CKVector3& v = m_aVertices[a_ui16Vertex];
        return m_CurrentMatrix.flags & CKMatrix::k_ui32Identity ? v : TransformPoint(m_CurrentMatrix, v);
    }
    // From the ground to the wall's other end, at a place between a (0) and b (1).
    f32 GetWallExtent(u32 a_ui32Edge, f32 a_fPlace) const
    {
        const Edge& edge = m_aEdges[a_ui32Edge];
        return (edge.m_fExtentA + (edge.m_fExtentB - edge.m_fExtentA) * a_fPlace) * m_CurrentMatrix.up.y;
    }
    // Triangles (edges) near those boxes of the world that the function says are touched; see CKBoxTree::Visit.
    template <class Touches, class Found>
    void VisitTriangles(Touches a_Touches, Found a_Found) const
    {
        Visit(m_TriangleTree, a_Touches, a_Found);
    }
    template <class Touches, class Found>
    void VisitEdges(Touches a_Touches, Found a_Found) const
    {
        Visit(m_EdgeTree, a_Touches, a_Found);
    }

    u16 m_ui16Flags = k_Enabled;
    u16 m_ui16StateFlags = 0;
    u8 m_ui8Sector = 0;
    CKBox m_WorldBox;
    CKMatrix m_CurrentMatrix;    // to the world
    CKMatrix m_ReferenceMatrix;  // from the world
    f32 m_fSurfaceHeight = 0.0f; // of water; the speed of what bounces; damage
    f32 m_fSortKey = 0.0f;
    f32 m_fLowestExtent = 0.0f; // how far walls hang below the ground
    CSGMovable* m_pOwnerNode = nullptr;
    CSGMovable* m_pReferenceNode = nullptr;

    std::vector<CKVector3> m_aVertices; // in the reference node's frame
    std::vector<Triangle> m_aTriangles; // in the order of the index, like the edges
    std::vector<Edge> m_aEdges;
    CKBox m_LocalBox;

private:
    static constexpr u8 k_ui8NeverRefreshed = 255;

    template <class Touches, class Found>
    void Visit(const CKBoxTree& a_rTree, Touches a_Touches, Found a_Found) const;
    std::string FindFault() const;
    void Place(const CKMatrix& a_rMatrix);

    CKBoxTree m_TriangleTree;
    CKBoxTree m_EdgeTree;
    u8 m_ui8Parity = k_ui8NeverRefreshed; // of the last refresh
};

template <class Touches, class Found>
void CCollisionMeshBase::Visit(const CKBoxTree& a_rTree, Touches a_Touches, Found a_Found) const
{
    if (m_CurrentMatrix.flags & CKMatrix::k_ui32Identity)
        a_rTree.Visit(a_Touches, a_Found);
    else
        a_rTree.Visit(
            [&](const CKBox& a_rBox)
            {
                CKBox moved;
                TransformBox(moved, a_rBox, m_CurrentMatrix);
                return a_Touches(moved);
            },
            a_Found);
}
