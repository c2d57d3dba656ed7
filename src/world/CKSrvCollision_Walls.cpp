#include "world/CKSrvCollision.h"

#include <algorithm>
#include <array>

namespace
{
constexpr f32 k_fGap = 0.001f;       // that a body keeps from walls
constexpr f32 k_fTouch = 0.01f;      // walls that reach this far into a body's height, or that it has passed this far
constexpr f32 k_fMostPushOut = 0.1f; // in one move
constexpr u32 k_ui32Rounds = 4;      // walls that a move can slide along
constexpr f32 k_fParallel = 1e-5f;   // of the move: what goes no faster towards a wall goes along it
constexpr f32 k_fSameWay = 0.999f;   // cosine between the normals of a wall and of its end where walls join
constexpr f32 k_fPost = 0.45f;       // walls as short as that are a post's: whoever runs into it goes round it
constexpr f32 k_fRoundPosts = 0.6f;  // and keeps so much of his move at least
constexpr f32 k_fHeadOn = 0.01f;     // cosine: then he takes the nearer way round
constexpr f32 k_fJoint = 0.0001f;    // faces reach this much further, so that nothing fits between two walls

CKVector2 Flat(const CKVector3& a_v)
{
    return {a_v.x, a_v.z};
}
CKVector3 Upright(const CKVector2& a_v, f32 a_fHeight = 0.0f)
{
    return {a_v.x, a_fHeight, a_v.y};
}

// What a moving circle touches, seen from above.
struct Segment
{
    Segment(const CKVector2& a_vStart, const CKVector2& a_vEnd) : m_vStart(a_vStart), m_vEnd(a_vEnd)
    {
        const CKVector2 way = a_vEnd - a_vStart;
        m_fLength = LengthVector2(way);
        m_vWay = {way.x / m_fLength, way.y / m_fLength};
        m_vNormal = {m_vWay.y, -m_vWay.x};
    }

    f32 GetSide(const CKVector2& a_vPoint) const { return DotVector2(a_vPoint - m_vStart, m_vNormal); }
    f32 GetPlace(const CKVector2& a_vPoint) const // along the segment, 0 to 1
    {
        return std::clamp(DotVector2(a_vPoint - m_vStart, m_vWay) / m_fLength, 0.0f, 1.0f);
    }
    CKVector2 GetPoint(f32 a_fPlace) const { return m_vStart + m_vWay * (a_fPlace * m_fLength); }

    CKVector2 m_vStart;
    CKVector2 m_vEnd;
    CKVector2 m_vWay; // unit, like the normal
    CKVector2 m_vNormal;
    f32 m_fLength = 0.0f;
};

struct Contact
{
    f32 m_fFraction = 2.0f; // of the move
    CKVector2 m_vNormal;    // towards the circle
    bool m_bEnd = false;    // an end of the segment was met, not its face
};

// Where a circle that comes from the side of the normal first touches the segment on its way.
bool FindContact(const Segment& a_rSegment, const CKVector2& a_vFrom, const CKVector2& a_vMove, f32 a_fRadius,
                 Contact& a_rContact)
{
    const f32 length = LengthVector2(a_vMove);
    const f32 approach = -DotVector2(a_vMove, a_rSegment.m_vNormal);
    if (approach > k_fParallel * length)
    {
        const f32 fraction = std::max(0.0f, (a_rSegment.GetSide(a_vFrom) - a_fRadius) / approach);
        const f32 place = DotVector2(a_vFrom + a_vMove * fraction - a_rSegment.m_vStart, a_rSegment.m_vWay);
        if (place >= -k_fJoint && place <= a_rSegment.m_fLength + k_fJoint)
        {
            a_rContact = {fraction, a_rSegment.m_vNormal, false};
            return fraction <= 1.0f;
        }
    }

    a_rContact = {};
    for (const CKVector2& vEnd : {a_rSegment.m_vStart, a_rSegment.m_vEnd})
    {
        const CKVector2 offset = a_vFrom - vEnd;
        const f32 towards = -DotVector2(offset, a_vMove);
        const f32 outside = DotVector2(offset, offset) - a_fRadius * a_fRadius;
        const f32 root = towards * towards - length * length * outside;
        if (towards <= k_fParallel * length * LengthVector2(offset) || root <= 0.0f)
            continue;
        const f32 fraction = std::max(0.0f, (towards - FastSqrt(root)) / (length * length));
        if (fraction > 1.0f || fraction >= a_rContact.m_fFraction)
            continue;
        CKVector2 normal = offset + a_vMove * fraction;
        const f32 distance = LengthVector2(normal);
        if (distance == 0.0f)
            continue;
        normal = {normal.x / distance, normal.y / distance};
        // Where straight walls join, the next one's end stands in front of nobody.
        const bool bFace = DotVector2(normal, a_rSegment.m_vNormal) > k_fSameWay;
        if (bFace && approach <= k_fParallel * length)
            continue;
        a_rContact = {fraction, bFace ? a_rSegment.m_vNormal : normal, !bFace};
    }
    return a_rContact.m_fFraction <= 1.0f;
}

// The part of an edge whose wall stands in a body's way.
struct Wall : Segment
{
    // Nobody is trapped behind a wall: who has passed it is free.
    bool IsInFront(const CKVector2& a_vPoint) const { return GetSide(a_vPoint) >= -k_fTouch; }
    f32 GetTop(f32 a_fPlace) const { return m_fStartTop + (m_fEndTop - m_fStartTop) * a_fPlace; }

    f32 m_fStartTop = 0.0f;
    f32 m_fEndTop = 0.0f;
    bool m_bHanging = false;
};

// Keeps the part of a range, from 0 to 1, where a value that goes evenly from the first to the second is above 0.
void ClipRange(f32 a_fFirst, f32 a_fSecond, f32& a_rfStart, f32& a_rfEnd)
{
    if (a_fFirst <= 0.0f && a_fSecond <= 0.0f)
        a_rfEnd = a_rfStart;
    else if (a_fFirst < 0.0f)
        a_rfStart = std::max(a_rfStart, a_fFirst / (a_fFirst - a_fSecond));
    else if (a_fSecond < 0.0f)
        a_rfEnd = std::min(a_rfEnd, a_fFirst / (a_fFirst - a_fSecond));
}

// Every edge whose box touches the region in x and z: the mesh, the edge's index and its ends in the world.
template <class Function>
void ForEdges(const CKSrvCollision& a_rService, const CKBox& a_rRegion, u32 a_ui32Include, u32 a_ui32Exclude,
              Function a_Function)
{
    const auto touches = [&](const CKBox& a_rBox)
    {
        return a_rBox.minimum.x <= a_rRegion.maximum.x && a_rBox.maximum.x >= a_rRegion.minimum.x &&
               a_rBox.minimum.z <= a_rRegion.maximum.z && a_rBox.maximum.z >= a_rRegion.minimum.z;
    };
    const auto offer = [&](CCollisionMeshBase& a_rMesh, u32 a_ui32Edge)
    {
        const CKVector3 vStart = a_rMesh.GetWorldVertex(a_rMesh.m_aEdges[a_ui32Edge].m_ui16A);
        const CKVector3 vEnd = a_rMesh.GetWorldVertex(a_rMesh.m_aEdges[a_ui32Edge].m_ui16B);
        if (DistanceXZ(vStart, vEnd) > 0.0f) // a node may have shrunk it, or stood it upright
            a_Function(a_rMesh, a_ui32Edge, vStart, vEnd);
    };
    a_rService.ForMeshes(a_ui32Include, a_ui32Exclude,
                         [&](CCollisionMeshBase& a_rMesh)
                         {
                             if (touches(a_rMesh.m_WorldBox))
                                 a_rMesh.VisitEdges(touches, [&](u32 a_ui32Edge) { offer(a_rMesh, a_ui32Edge); });
                         });
}

// An upright cylinder on its way among walls.
class WallMove
{
public:
    WallMove(f32 a_fRadius, f32 a_fHeight, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fStepLimit = 0.0f)
        : m_fRadius(a_fRadius)
        , m_fBottom(a_vFrom.y + std::max(k_fTouch, a_fStepLimit))
        , m_fTop(a_vFrom.y + a_fHeight + k_fTouch)
        , m_vFrom(a_vFrom)
        , m_vTo(a_vTo)
        , m_vPosition(Flat(a_vFrom))
        , m_vMove(Flat(a_vTo) - Flat(a_vFrom))
    {
        s_aWalls.clear();
    }

    // First; then one of the other two.
    void CollectWalls(const CKSrvCollision& a_rService, u32 a_ui32Include = CCollisionMeshBase::k_ui32StopsBodies);
    f32 FindFreeFraction() const;
    MoveStepResult::Code Move(MoveStepResult& a_rResult);

private:
    void AddWall(const CKVector3& a_vStart, const CKVector3& a_vEnd, f32 a_fStartExtent, f32 a_fEndExtent);
    void PushOut();
    bool Slide(); // false: the way is still blocked after the last round
    const Wall* FindFirstContact(const CKVector2& a_vFrom, const CKVector2& a_vMove, f32 a_fRadius,
                                 Contact& a_rContact) const;
    static bool IsPost(const Wall& a_rWall);
    void Touch(const Wall& a_rWall, const CKVector2& a_vNormal);

    const f32 m_fRadius;
    const f32 m_fBottom;
    const f32 m_fTop;
    const CKVector3 m_vFrom;
    const CKVector3 m_vTo;
    CKVector2 m_vPosition;
    const CKVector2 m_vMove;
    static inline std::vector<Wall> s_aWalls; // one move at a time; keeps its room for the next

    u32 m_ui32Touched = 0;
    CKVector2 m_vFirstNormal;
    f32 m_fHighestTop = 0.0f;
    bool m_bAllHanging = true;
    bool m_bCorner = false;
    bool m_bCornered = false;
};

void WallMove::CollectWalls(const CKSrvCollision& a_rService, u32 a_ui32Include)
{
    const f32 reach = LengthVector2(m_vMove) + m_fRadius + k_fGap + k_fMostPushOut;
    CKBox region;
    SetBoxFromCentre(region, m_vFrom, {reach, 0.0f, reach});
    ForEdges(
        a_rService, region, a_ui32Include, 0,
        [this](const CCollisionMeshBase& a_rMesh, u32 a_ui32Edge, const CKVector3& a_vStart, const CKVector3& a_vEnd) {
            AddWall(a_vStart, a_vEnd, a_rMesh.GetWallExtent(a_ui32Edge, 0.0f), a_rMesh.GetWallExtent(a_ui32Edge, 1.0f));
        });
}

void WallMove::AddWall(const CKVector3& a_vStart, const CKVector3& a_vEnd, f32 a_fStartExtent, f32 a_fEndExtent)
{
    if (a_fStartExtent == 0.0f && a_fEndExtent == 0.0f)
        return;
    const f32 startTop = a_vStart.y + std::max(a_fStartExtent, 0.0f);
    const f32 endTop = a_vEnd.y + std::max(a_fEndExtent, 0.0f);
    f32 start = 0.0f;
    f32 end = 1.0f;
    ClipRange(startTop - m_fBottom, endTop - m_fBottom, start, end);
    ClipRange(m_fTop - a_vStart.y - std::min(a_fStartExtent, 0.0f), m_fTop - a_vEnd.y - std::min(a_fEndExtent, 0.0f),
              start, end);
    const CKVector2 way = Flat(a_vEnd) - Flat(a_vStart);
    if (LengthVector2(way) * (end - start) <= k_fGap)
        return;
    Wall wall = {{Flat(a_vStart) + way * start, Flat(a_vStart) + way * end}};
    wall.m_fStartTop = startTop + (endTop - startTop) * start;
    wall.m_fEndTop = startTop + (endTop - startTop) * end;
    wall.m_bHanging = a_fStartExtent <= 0.0f && a_fEndExtent <= 0.0f;
    s_aWalls.push_back(wall);
}

const Wall* WallMove::FindFirstContact(const CKVector2& a_vFrom, const CKVector2& a_vMove, f32 a_fRadius,
                                       Contact& a_rContact) const
{
    const Wall* pFirst = nullptr;
    for (const Wall& wall : s_aWalls)
        if (Contact contact; wall.IsInFront(a_vFrom) && FindContact(wall, a_vFrom, a_vMove, a_fRadius, contact) &&
                             contact.m_fFraction < a_rContact.m_fFraction)
        {
            a_rContact = contact;
            pFirst = &wall;
        }
    return pFirst;
}

// A short wall that doesn't go on (almost) straight in the next one.
bool WallMove::IsPost(const Wall& a_rWall)
{
    constexpr f32 k_fStraightOn = 0.8f;
    const auto meet = [](const CKVector2& a_v1, const CKVector2& a_v2) { return LengthVector2(a_v1 - a_v2) < k_fGap; };
    return !a_rWall.m_bHanging && a_rWall.m_fLength < k_fPost &&
           std::ranges::none_of(s_aWalls,
                                [&](const Wall& a_rOther)
                                {
                                    return DotVector2(a_rOther.m_vNormal, a_rWall.m_vNormal) > k_fStraightOn &&
                                           (meet(a_rOther.m_vStart, a_rWall.m_vEnd) ||
                                            meet(a_rOther.m_vEnd, a_rWall.m_vStart));
                                });
}

void WallMove::Touch(const Wall& a_rWall, const CKVector2& a_vNormal)
{
    const f32 top = a_rWall.GetTop(a_rWall.GetPlace(m_vPosition));
    m_fHighestTop = m_ui32Touched == 0 ? top : std::max(m_fHighestTop, top);
    if (m_ui32Touched == 0)
        m_vFirstNormal = a_vNormal;
    m_bAllHanging = m_bAllHanging && a_rWall.m_bHanging;
    ++m_ui32Touched;
}

// A wall that has moved into the body, or a platform that has carried the body into a wall, moves it away.
void WallMove::PushOut()
{
    f32 left = k_fMostPushOut;
    for (u32 round = 0; round < k_ui32Rounds && left > 0.0f; ++round)
    {
        const Wall* pDeepest = nullptr;
        f32 nearest = m_fRadius;
        for (const Wall& wall : s_aWalls)
            if (const f32 distance = LengthVector2(m_vPosition - wall.GetPoint(wall.GetPlace(m_vPosition)));
                distance < nearest && wall.IsInFront(m_vPosition))
            {
                nearest = distance;
                pDeepest = &wall;
            }
        if (!pDeepest)
            return;
        // Away from the wall's nearest point; in front of it for an axis that has just got behind.
        CKVector2 normal = m_vPosition - pDeepest->GetPoint(pDeepest->GetPlace(m_vPosition));
        normal = {normal.x / nearest, normal.y / nearest};
        if (nearest <= k_fGap || DotVector2(normal, pDeepest->m_vNormal) < -k_fSameWay)
            normal = pDeepest->m_vNormal;
        const f32 distance = std::min(left, m_fRadius + k_fGap - nearest);
        const CKVector2 push = normal * distance;
        Touch(*pDeepest, normal);
        m_bCorner = true;
        // Other walls stop the axis: nobody is pushed through them.
        Contact contact;
        FindFirstContact(m_vPosition, push, k_fGap, contact);
        m_vPosition = m_vPosition + push * std::min(contact.m_fFraction, 1.0f);
        left -= distance;
    }
}

bool WallMove::Slide()
{
    std::array<CKVector2, k_ui32Rounds> normals;
    const f32 still = k_fParallel * LengthVector2(m_vMove);
    CKVector2 rest = m_vMove;
    for (u32 round = 0; round < k_ui32Rounds; ++round)
    {
        Contact contact;
        const Wall* pWall = FindFirstContact(m_vPosition, rest, m_fRadius + k_fGap, contact);
        if (!pWall)
        {
            m_vPosition = m_vPosition + rest;
            return true;
        }
        m_vPosition = m_vPosition + rest * contact.m_fFraction;
        // The next piece of a straight wall is the same wall, though rounding may have turned it a little.
        const bool bOtherWall = round != 0 && DotVector2(contact.m_vNormal, normals[0]) <= k_fSameWay;
        m_bCorner = m_bCorner || contact.m_bEnd || bOtherWall;
        Touch(*pWall, contact.m_vNormal);
        const CKVector2 alongWall = {-contact.m_vNormal.y, contact.m_vNormal.x};
        f32 way = DotVector2(rest, alongWall);
        if (IsPost(*pWall))
        {
            const f32 length = LengthVector2(rest);
            const bool bHeadOn = !contact.m_bEnd && std::abs(way) < k_fHeadOn * length;
            const f32 side = bHeadOn ? DotVector2(m_vPosition - pWall->GetPoint(0.5f), alongWall) : way;
            way = std::copysign(std::max(std::abs(way), k_fRoundPosts * length), side);
        }
        rest = alongWall * (way * (1.0f - contact.m_fFraction));
        const f32 length = LengthVector2(rest);
        const bool bStopped =
            length <= still ||
            DotVector2(rest, m_vMove) < -k_fHeadOn * length * LengthVector2(m_vMove) || // or he trembles
            std::any_of(normals.begin(), normals.begin() + round,
                        [&](const CKVector2& a_v) { return DotVector2(rest, a_v) < -still; });
        m_bCornered = bStopped && round != 0 && m_bCorner;
        if (bStopped)
            return true;
        normals[round] = contact.m_vNormal;
    }
    return false;
}

f32 WallMove::FindFreeFraction() const
{
    Contact contact;
    FindFirstContact(m_vPosition, m_vMove, m_fRadius + k_fGap, contact);
    return std::min(contact.m_fFraction, 1.0f);
}

MoveStepResult::Code WallMove::Move(MoveStepResult& a_rResult)
{
    PushOut();
    const bool bResolved = Slide();
    if (m_ui32Touched == 0)
    {
        a_rResult = MoveStepResult();
        a_rResult.m_vPosition = m_vTo;
        return MoveStepResult::k_Free;
    }
    a_rResult.m_vPosition = bResolved ? Upright(m_vPosition, m_vTo.y) : m_vFrom;
    a_rResult.m_vPush = a_rResult.m_vPosition - m_vTo;
    a_rResult.m_vNormal = Upright(m_vFirstNormal);
    a_rResult.m_ui32Flags =
        (m_bAllHanging ? MoveStepResult::k_Step : 0u) | (m_bCornered ? MoveStepResult::k_Cornered : 0u);
    a_rResult.m_fStepHeight = m_fHighestTop - m_vFrom.y;
    if (!bResolved)
        return MoveStepResult::k_Blocked;
    return m_bCorner ? MoveStepResult::k_Corner : MoveStepResult::k_OneWall;
}
} // namespace

MoveStepResult::Code CKSrvCollision::MoveCircleWithSlide(MoveStepResult& a_rResult, f32 a_fRadius, f32 a_fHeight,
                                                         const CKVector3& a_vFrom, const CKVector3& a_vTo,
                                                         u32 a_ui32Include) const
{
    WallMove move(a_fRadius, a_fHeight, a_vFrom, a_vTo);
    move.CollectWalls(*this, a_ui32Include);
    return move.Move(a_rResult);
}

MoveStepResult::Code CKSrvCollision::MoveSegmentWithSlide(MoveStepResult& a_rResult, f32 a_fRadius,
                                                          const CKVector3& a_vFrom, const CKVector3& a_vTo,
                                                          f32 a_fStepLimit) const
{
    WallMove move(a_fRadius, 0.0f, a_vFrom, a_vTo, a_fStepLimit);
    move.CollectWalls(*this);
    return move.Move(a_rResult);
}

f32 CKSrvCollision::SweepCircleAgainstEdges(f32 a_fRadius, f32 a_fHeight, const CKVector3& a_vFrom,
                                            const CKVector3& a_vTo) const
{
    WallMove move(a_fRadius, a_fHeight, a_vFrom, a_vTo);
    move.CollectWalls(*this);
    return move.FindFreeFraction();
}

bool CKSrvCollision::CastSegmentAgainstEdges(const CKVector3& a_vStart, const CKVector3& a_vMotion, f32 a_fRadius,
                                             f32 a_fHeightTolerance, CKEdgeHit& a_rHit, u32 a_ui32Include,
                                             u32 a_ui32Exclude) const
{
    a_rHit.Reset();
    const CKVector2 from = Flat(a_vStart);
    const CKVector2 move = Flat(a_vMotion);
    const CKVector3 ends[] = {a_vStart, a_vStart + a_vMotion};
    CKBox region;
    GrowBoxByPoints(region, ends, 2);
    region.minimum -= {a_fRadius, 0.0f, a_fRadius};
    region.maximum += {a_fRadius, 0.0f, a_fRadius};
    ForEdges(
        *this, region, a_ui32Include, a_ui32Exclude,
        [&](CCollisionMeshBase& a_rMesh, u32 a_ui32Edge, const CKVector3& a_vEnd1, const CKVector3& a_vEnd2)
        {
            const Segment edge(Flat(a_vEnd1), Flat(a_vEnd2));
            const f32 side = edge.GetSide(from);
            const bool bBehind = side < 0.0f || (side == 0.0f && DotVector2(move, edge.m_vNormal) > 0.0f);
            Contact contact;
            if (!FindContact(bBehind ? Segment(edge.m_vEnd, edge.m_vStart) : edge, from, move, a_fRadius, contact) ||
                contact.m_fFraction >= a_rHit.m_fFraction)
                return;

            const f32 place = edge.GetPlace(from + move * contact.m_fFraction);
            const f32 height = a_vStart.y + a_vMotion.y * contact.m_fFraction;
            const f32 ground = a_vEnd1.y + (a_vEnd2.y - a_vEnd1.y) * place;
            const f32 extent = a_rMesh.GetWallExtent(a_ui32Edge, place);
            if (height < ground + std::min(extent, 0.0f) - a_fHeightTolerance ||
                height > ground + std::max(extent, 0.0f) + a_fHeightTolerance)
                return;
            a_rHit = {contact.m_fFraction, Upright(edge.GetPoint(place), height), Upright(edge.m_vNormal), &a_rMesh,
                      i32(a_ui32Edge)};
        });
    return a_rHit.m_pMesh != nullptr;
}
