#pragma once

// Leads its owner to a destination. The owner moves itself, and tells in every frame where it has got to; the answer is
// the point to head for, and whether a transition is being crossed. Arriving is for the owner to notice.

#include "core/CKCpntBase.h"
#include "world/CKPFSearch.h"

class CKPathFindingCpnt : public CKClass<CKPathFindingCpnt, CKCpntBase, 6, 35>
{
public:
    enum Result : u32
    {
        k_NoRoute = 1 << 0,
        k_HasWaypoint = 1 << 1,
        k_PathLost = 1 << 3, // while crossing a transition; for one frame
        k_Crossing = 1 << 6,
        k_AtLastWaypoint = 1 << 7, // the waypoint is the destination
    };
    static constexpr i32 k_i32OutsideGraph = 9;

    void TransferBody(CKBodyIo& a_rIo) override;

    // Stops first. 0 when the point lies in the graph.
    i32 SetPosition(const CKVector3& a_vPoint);
    // Takes the nearest place where the agent can stand; false without one. Cheap enough for every frame.
    bool SetDestination(const CKVector3& a_vPoint, i32 = -1);
    u32 Update(const CKVector3& a_vPosition);
    // Forgets the path, and keeps the destination for the next update.
    void Stop();
    // Ways of a usual length then take no memory in play.
    void MakeRoom() { m_Path.reserve(64); }

    // On its way, and not yet heading straight for the destination.
    bool HoldsPath() const { return !m_Path.empty() && !(m_ui32Result & k_AtLastWaypoint); }
    // How the transition is crossed, as decided when the crossing began; a walk when there is none.
    u8 ClassifyNextMove() const { return m_ui8MoveKind; }

    f32 m_fReachSq = 0.01f; // a crossing begins this near to the last cell before it
    CKPFPassability m_Passability;

    CKPFPosition m_Position;
    CKPFPosition m_Destination;
    CKPFPosition m_Waypoint;
    u32 m_ui32Result = 0;
    CKPFPassability m_LinkPassability; // of the transition being crossed
    u8 m_ui8MoveKind = CKPFPassability::k_Walk;

private:
    enum class Crossing : u8
    {
        GoesOn,
        Over,
        Lost,
    };
    // What the last search was for.
    struct Request
    {
        bool operator==(const Request&) const = default;

        CKPFPlace m_From;
        CKPFPlace m_To;
        u32 m_ui32AgentFlags = 0;
    };

    Crossing FollowCrossing() const;
    u32 FollowPath();
    bool KeepPath(const CKPFPosition& a_rHere, const CKPFPosition& a_rEnd);
    bool ChooseStep(const CKPFPosition& a_rHere);
    bool IsOpenAhead() const;
    u32 HeadForStep(const CKPFPosition& a_rHere, const CKPFPosition& a_rEnd);
    bool BeginCrossing(const CKPFPosition& a_rHere);
    bool IsCrossingFree(const CKVector3& a_vFrom, std::size_t a_FarStep) const;

    CKPFPath m_Path;
    std::size_t m_Step = 0; // that the agent heads for
    Request m_Request;
    u32 m_ui32RetryFrames = 0; // until a search that failed is made again
};
