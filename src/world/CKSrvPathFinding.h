#pragma once

// Knows where agents can walk: a graph of nodes, each with a grid of cells, and transitions between them.
//
// Whoever walks a path keeps a CKPathFindingCpnt; searches with a slot serve those who only want its points.

#include "world/CKPFGraphNode.h"
#include "world/CKPFGraphTransition.h"
#include "world/CKPFSearch.h"

class CKSrvPathFinding : public CKClass<CKSrvPathFinding, CKSrvBase, 1, 6>
{
public:
    enum WaypointCode : i32
    {
        k_Waypoint,
        k_LastWaypoint,
        k_End, // or there is no path; the slot is free again
    };
    static constexpr u8 k_ui8SlotCount = 64;
    static constexpr u8 k_ui8NoSlot = 255;

    CKSrvPathFinding();
    ~CKSrvPathFinding() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    void Update(const CKTimer& a_rTimer) override;

    u16 GetNodeCount() const;
    // Null for a node that doesn't exist, or whose sector is away.
    CKPFGraphNode* GetNode(u16 a_ui16Node) const;
    const CKPFGraphNode* GetPassableNode(u16 a_ui16Node) const;
    CKPFGraphTransition* FindTransition(u16 a_ui16From, u16 a_ui16To) const;

    // Keeps the position's node if it still fits; of several others it takes the highest.
    bool LocateNode(CKPFPosition& a_rPosition) const;
    bool IsInCachedNode(const CKPFPosition& a_rPosition) const;
    // Without any node: the point itself, not located.
    void NearestPointInGraph(CKPFPosition& a_rNearest, const CKVector3& a_vPoint) const;
    // Onto the highest ground in its node. False when there is none; it may then have gone to ground farther down.
    bool SnapToGround(CKPFPosition& a_rPosition) const;
    CKPFPosition PutOnGround(const CKPFPosition& a_rPosition) const; // as it is where its node has none

    // These take the position's node as it is.
    CKPFPlace GetPlace(const CKPFPosition& a_rPosition) const;
    CKPFPosition GetCentre(const CKPFPlace& a_rPlace) const;
    // The offset is x and z from the cell's corner.
    bool GetCellOffset(const CKPFPosition& a_rPosition, CKPFCell& a_rCell, CKVector2& a_rvOffset) const;
    // Also sets up the node's grid to tell its costs for the agent.
    bool IsWalkable(const CKPFPosition& a_rPosition, const CKPFPassability& a_rAgent) const;

    void BlockCellAt(CKPFPosition& a_rPosition, bool a_bOn);
    // A square around the point, in the node that it lies in.
    void BlockPathAreaAt(const CKVector3& a_vPoint, f32 a_fHalfSize, bool a_bOn);
    // In this node and in those that contain a corner.
    void MarkCellsInRectangle(u16 a_ui16Node, const CKVector3& a_vA, const CKVector3& a_vB, bool a_bOn);

    // Between located positions.
    bool FindPath(const CKPFPosition& a_rFrom, const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent,
                  CKPFPath& a_rPath);
    // Where the agent's way to a located position ends: there, or on the nearest open cell. Not located without one.
    CKPFPosition GetPathEnd(const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent) const;
    bool CanReach(CKPFPosition& a_rFrom, CKPFPosition& a_rTo, const CKPFPassability& a_rAgent);

    // A slot needn't be given back: it is free again when nobody has asked for a while.
    u8 StartSearch(CKPFPosition a_From, CKPFPosition a_To, const CKPFPassability& a_rAgent);
    // The answer stays the same until the position has come within half a cell of it.
    WaypointCode NextWaypoint(u8 a_ui8Slot, CKVector3& a_rvWaypoint, const CKVector3& a_vPosition);

    std::vector<CKPFGraphNode*> m_apNodes;
    std::vector<CKPFGraphTransition*> m_apTransitions;
    f32 m_fCellSize = 1.0f; // of all grids, once the level has been read

private:
    struct Slot
    {
        std::vector<CKPFPosition> m_aWaypoints; // the next one last
        u32 m_ui32FramesLeft = 0;               // 0: free
    };

    CKPFSearch m_Search{*this};
    CKPFPath m_Path; // of the last search that nobody keeps
    std::array<Slot, k_ui8SlotCount> m_aSlots;
};
