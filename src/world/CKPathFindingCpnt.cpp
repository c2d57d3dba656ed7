#include "world/CKPathFindingCpnt.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

static const CKClassDescriptor<CKPathFindingCpnt> s_Descriptor;

constexpr f32 k_fThere = 0.1f;       // this near counts as being at a point
constexpr u32 k_ui32RetryDelay = 16; // a search that fails visits every cell

static CKSrvPathFinding& Graph()
{
    return *Pages().m_pSrvPathFinding;
}

// The position itself, or the nearest one that lies in the graph.
static CKPFPosition MoveIntoGraph(CKPFPosition a_Position)
{
    if (!Graph().LocateNode(a_Position))
        Graph().NearestPointInGraph(a_Position, a_Position.m_vPoint);
    return a_Position;
}

void CKPathFindingCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fReachSq, m_Passability);
    a_rIo.Unused<u32>();
    if (!a_rIo.IsReading())
        return;
    Stop();
    m_Position = m_Destination = m_Waypoint = {};
}

i32 CKPathFindingCpnt::SetPosition(const CKVector3& a_vPoint)
{
    Stop();
    m_Position = {a_vPoint};
    return Graph().LocateNode(m_Position) ? 0 : k_i32OutsideGraph;
}

bool CKPathFindingCpnt::SetDestination(const CKVector3& a_vPoint, i32)
{
    m_Destination = Graph().GetPathEnd(MoveIntoGraph({a_vPoint}), m_Passability);
    if (!(m_ui32Result & k_Crossing) && Graph().GetPlace(m_Destination) != m_Request.m_To)
        Stop();
    return m_Destination.IsLocated();
}

void CKPathFindingCpnt::Stop()
{
    m_Path.clear();
    m_Request = {};
    m_ui32RetryFrames = 0;
    m_ui32Result = 0;
    m_ui8MoveKind = CKPFPassability::k_Walk;
}

u32 CKPathFindingCpnt::Update(const CKVector3& a_vPosition)
{
    m_Position.m_vPoint = a_vPosition;
    u32 lost = 0;
    if (m_ui32Result & k_Crossing)
    {
        // The node that he leaves may reach over the one where he lands.
        if (CKPFPosition located = {m_Position.m_vPoint}; Graph().LocateNode(located))
            m_Position = located;
        const Crossing eCrossing = FollowCrossing();
        if (eCrossing == Crossing::GoesOn)
            return m_ui32Result &= ~k_PathLost;
        if (eCrossing == Crossing::Lost)
        {
            lost = k_PathLost;
            Stop();
        }
        else if (m_Position.m_ui16Node != m_Path[m_Step].m_ui16Node)
            --m_Step;
        m_ui8MoveKind = CKPFPassability::k_Walk;
    }
    return m_ui32Result = FollowPath() | lost;
}

CKPathFindingCpnt::Crossing CKPathFindingCpnt::FollowCrossing() const
{
    const u16 nearNode = m_Path[m_Step - 1].m_ui16Node;
    const u16 farNode = m_Path[m_Step].m_ui16Node;
    const u16 node = m_Position.m_ui16Node;
    if (node == farNode && Graph().IsInCachedNode(m_Position) &&
        m_Position.m_vPoint.y >= m_Waypoint.m_vPoint.y - k_fThere)
        return Crossing::Over;
    if (!m_Path[m_Step].m_pTransition->IsOpen() || !Graph().GetNode(nearNode) || !Graph().GetPassableNode(farNode) ||
        (node != nearNode && node != farNode))
        return Crossing::Lost;
    if (CKPFPassability::IsPlain(m_ui8MoveKind) && !IsCrossingFree(m_Position.m_vPoint, m_Step))
        return Crossing::Over;
    return Crossing::GoesOn;
}

u32 CKPathFindingCpnt::FollowPath()
{
    const CKPFPosition here = MoveIntoGraph(m_Position);
    m_Position.m_ui16Node = here.m_ui16Node;
    if (!IsWithinDistance(here.m_vPoint, m_Position.m_vPoint, CKPFCellGrid::GetHalfCellSize()) && here.IsLocated())
    {
        m_Waypoint = Graph().PutOnGround(here);
        return k_HasWaypoint;
    }
    // The destination's cell may have closed since it was set.
    const CKPFPosition end = Graph().GetPathEnd(m_Destination, m_Passability);
    return KeepPath(here, end) ? HeadForStep(here, end) : k_NoRoute;
}

// Sees to it that there is a path and a step on it to head for, searching only when it must.
bool CKPathFindingCpnt::KeepPath(const CKPFPosition& a_rHere, const CKPFPosition& a_rEnd)
{
    const Request request = {Graph().GetPlace(a_rHere), Graph().GetPlace(a_rEnd), m_Passability.m_ui32Flags};
    if (m_Path.empty())
    {
        if (request == m_Request && m_ui32RetryFrames != 0 && --m_ui32RetryFrames != 0)
            return false;
    }
    else if (request.m_To == m_Request.m_To && request.m_ui32AgentFlags == m_Request.m_ui32AgentFlags)
    {
        // In the midst of closed cells no step is in sight, and the first one is the way out.
        const bool bGuided = ChooseStep(a_rHere) || (m_Step == 0 && request.m_From == m_Request.m_From);
        if (bGuided && IsOpenAhead())
            return true;
    }

    m_Request = request;
    m_ui32RetryFrames = k_ui32RetryDelay;
    m_Step = 0;
    if (!Graph().FindPath(a_rHere, a_rEnd, m_Passability, m_Path))
        return false;
    ChooseStep(a_rHere);
    return true;
}

// The last step in this node that a straight walk reaches.
bool CKPathFindingCpnt::ChooseStep(const CKPFPosition& a_rHere)
{
    const CKPFGraphNode* pNode = Graph().GetNode(a_rHere.m_ui16Node);
    if (!pNode || m_Path[m_Step].m_ui16Node != a_rHere.m_ui16Node)
        return false;
    std::size_t step = m_Step;
    while (step + 1 < m_Path.size() && !m_Path[step + 1].m_pTransition)
        ++step;
    // A long frame takes him nearer to a corner than he would go. He keeps to his step while the middle of the way is
    // free.
    CKPFPassability narrow = m_Passability;
    narrow.m_fWidth = 0.0f;
    const auto isReached = [&](std::size_t a_Step)
    {
        return pNode->m_Area.IsWalkFree(a_rHere.m_vPoint, pNode->GetCellCentre(m_Path[a_Step].m_Cell),
                                        a_Step == m_Step ? narrow : m_Passability);
    };
    for (; !isReached(step); --step)
        if (step == 0 || m_Path[step].m_pTransition)
            return false;
    m_Step = step;
    return true;
}

bool CKPathFindingCpnt::IsOpenAhead() const
{
    for (std::size_t i = m_Step; i < m_Path.size(); ++i)
    {
        const CKPFStep& step = m_Path[i];
        const CKPFGraphNode* pNode = Graph().GetPassableNode(step.m_ui16Node);
        const CKPFCell from = i == m_Step || step.m_pTransition ? step.m_Cell : m_Path[i - 1].m_Cell;
        if (!pNode || !pNode->m_Area.m_Grid.CanStep(from, step.m_Cell, m_Passability))
            return false;
        if (i != m_Step && step.m_pTransition && !step.m_pTransition->IsOpen())
            return false;
    }
    return true;
}

u32 CKPathFindingCpnt::HeadForStep(const CKPFPosition& a_rHere, const CKPFPosition& a_rEnd)
{
    u32 result = k_HasWaypoint;
    if (m_Step + 1 == m_Path.size())
    {
        const CKPFArea& area = Graph().GetNode(a_rHere.m_ui16Node)->m_Area;
        if (Graph().GetPlace(a_rHere) == m_Path.back() ||
            area.IsWalkFree(a_rHere.m_vPoint, a_rEnd.m_vPoint, m_Passability))
            result |= k_AtLastWaypoint;
    }
    else if (m_Path[m_Step + 1].m_pTransition && BeginCrossing(a_rHere))
        result |= k_Crossing;
    m_Waypoint = Graph().PutOnGround(result & k_AtLastWaypoint ? a_rEnd : Graph().GetCentre(m_Path[m_Step]));
    return result;
}

bool CKPathFindingCpnt::BeginCrossing(const CKPFPosition& a_rHere)
{
    const CKPFGraphTransition& transition = *m_Path[m_Step + 1].m_pTransition;
    const u8 move = transition.GetMove(m_Passability);
    const bool bPlain = CKPFPassability::IsPlain(move);
    const f32 distance = DistanceXZ(a_rHere.m_vPoint, Graph().GetCentre(m_Path[m_Step]).m_vPoint);
    if (distance > k_fThere &&
        (distance * distance >= m_fReachSq || (bPlain && !IsCrossingFree(a_rHere.m_vPoint, m_Step + 1))))
        return false;

    ++m_Step;
    m_ui8MoveKind = move;
    m_LinkPassability = transition.m_Passability;
    m_LinkPassability.m_ui32Flags &= ~CKPFPassability::k_PlainMove;
    if (bPlain)
        m_LinkPassability.m_ui32Flags |= CKPFPassability::k_PlainMove;
    return true;
}

// The near node is asked as far as its last cell. If the other one stands in it, as doorways and bridges do, its cells
// are closed from there on.
bool CKPathFindingCpnt::IsCrossingFree(const CKVector3& a_vFrom, std::size_t a_FarStep) const
{
    const CKPFStep& rNear = m_Path[a_FarStep - 1];
    const CKPFStep& rFar = m_Path[a_FarStep];
    const CKVector3 vWay = FlattenXZ(Graph().GetCentre(rFar).m_vPoint - a_vFrom);
    const f32 toNear = DotVector3(Graph().GetCentre(rNear).m_vPoint - a_vFrom, vWay);
    const f32 part = toNear > 0.0f ? std::min(toNear / LengthSquaredVector3(vWay), 1.0f) : 0.0f;
    const auto isFreeIn = [&](const CKPFStep& a_rStep, const CKVector3& a_vWay)
    { return Graph().GetNode(a_rStep.m_ui16Node)->m_Area.IsWalkFree(a_vFrom, a_vFrom + a_vWay, m_Passability); };
    return isFreeIn(rNear, vWay * part) && isFreeIn(rFar, vWay);
}
