// Two in one picture: how far the eye steps back, rises and turns to see both.

#include "camera/CKCameraFollow.h"

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "render/CViewManager.h"

#include <algorithm>

namespace
{
constexpr f32 k_fPlayerRoom = 1.7f;    // around each of two: they are held back where the picture ends
constexpr f32 k_fFighterRoom = 2.7f;   // to either side, for whoever he fights with
constexpr f32 k_fRoomToRun = 0.8f;     // before the view has followed
constexpr f32 k_fBehindTwo = 1.2f;     // farther than behind one alone...
constexpr f32 k_fBehindParted = 0.13f; // ...and for each metre that the other one is ahead

constexpr f32 k_fPairPitch = 24.0f * k_fDegreesToRadians; // the highest for two players who are together...
constexpr f32 k_fPartedPitch = 46.0f * k_fDegreesToRadians;
constexpr f32 k_fFarApart = 9.0f;                        // ...and so far apart
constexpr f32 k_fOverBack = 12.0f * k_fDegreesToRadians; // more, where one runs behind the other's back
constexpr f32 k_fRiseStep = 6.0f * k_fDegreesToRadians;
constexpr f32 k_fPairAhead = 0.6f;                           // seconds
constexpr f32 k_fFarthestTurn = 45.0f * k_fDegreesToRadians; // to where both are seen
} // namespace

// From as near as both have room around them in the picture: past the nearer one, at the other.
CKCameraFollow::Framing CKCameraFollow::FrameTwo(const CKVector3& a_vApart) const
{
    struct Axis // of the picture
    {
        CKVector3 m_vWay;
        f32 m_fWindow;
        f32 m_fRoom;
    };
    const auto makeAxis = [](const CKVector3& a_vWay, f32 a_fWindow, f32 a_fRoom) {
        return Axis{a_vWay, a_fWindow, a_fRoom * std::hypot(1.0f, a_fWindow)};
    };
    const CKVector2& vWindow = Pages().m_pViewManager->GetViewWindow();
    const f32 pitch = GetPitch();
    const CKVector3 vAhead = GetHeadingVector(m_State.m_fHeading);
    const CKVector3 vAt = vAhead * std::cos(pitch) - k_vWorldUp * std::sin(pitch);
    const Axis aAxes[] = {
        makeAxis(CrossVector3(k_vWorldUp, vAhead), vWindow.x, IsSteady() ? k_fFighterRoom : k_fPlayerRoom),
        makeAxis(vAhead * std::sin(pitch) + k_vWorldUp * std::cos(pitch), vWindow.y, k_fPlayerRoom)};

    const CKVector3 vFirst = k_vWorldUp * (0.5f * k_fPlayerRoom - m_fLookHeight); // his waist, from what is looked at
    const f32 ahead = DotVector3(a_vApart, vAt);
    const f32 firstDepth = DotVector3(vFirst, vAt), secondDepth = firstDepth + ahead;
    const f32 own = std::hypot(m_fHeight - m_fLookHeight, m_fDistance);
    f32 distance = own + k_fBehindTwo + k_fBehindParted * std::abs(ahead) - std::min(ahead, 0.0f);
    for (const Axis& r : aAxes)
    {
        const f32 halfWay = 0.5f * std::abs(DotVector3(a_vApart, r.m_vWay));
        distance =
            std::max(distance, (halfWay + r.m_fRoom) / r.m_fWindow - 0.5f * (firstDepth + secondDepth) + k_fRoomToRun);
    }
    Framing framing = {{}, distance - own};
    for (const Axis& r : aAxes)
    {
        const f32 first = DotVector3(vFirst, r.m_vWay), apart = DotVector3(a_vApart, r.m_vWay);
        const f32 firstReach = r.m_fWindow * (distance + firstDepth) - r.m_fRoom;
        const f32 secondReach = r.m_fWindow * (distance + secondDepth) - r.m_fRoom;
        const f32 low = std::max(first - firstReach, first + apart - secondReach);
        const f32 high = std::min(first + firstReach, first + apart + secondReach);
        framing.m_vShift += r.m_vWay * std::clamp(0.5f * apart, low, std::max(low, high));
    }
    return framing;
}

// One of two players who steps behind a wall doesn't draw the eye close to him, and away from the other one.
void CKCameraFollow::ChooseWatched()
{
    constexpr f32 k_fNearlyOut = 0.8f; // else the eye would jump
    bool& rbSecond = m_State.m_bWatchesSecond;
    if (!m_State.m_Second || !m_State.m_Boom.IsOut(k_fNearlyOut))
        return;
    const bool bBefore = rbSecond;
    const auto getFree = [&](bool a_bSecond)
    {
        rbSecond = a_bSecond;
        return std::min(GetSightLine().FindFreeShare(CKCameraBoom::k_fClearance),
                        GetSightLine(k_fFeelerAhead).FindFreeShare(CKCameraBoom::k_fClearance));
    };
    const f32 first = getFree(false), second = getFree(true);
    // Drawn in to the one who is ahead, the eye would pass over the other one.
    constexpr f32 k_fAbreast = 1.0f, k_fMuch = 0.4f;
    const f32 ahead = DotVector3(m_State.m_vTarget - *m_State.m_Second, GetHeadingVector(m_State.m_fHeading));
    const bool bBack = std::abs(ahead) < k_fAbreast ? bBefore : ahead > 0.0f;
    const bool bOneIsFree = (first == 1.0f) != (second == 1.0f);
    rbSecond = bOneIsFree || std::abs(first - second) > k_fMuch ? second > first : bBack;
}

// How much of the farther one is seen past the nearer one, or over his head: 0 to 1.
static f32 FindOverlook(const CKVector3& a_vEye, const CKVector3& a_vFirst, const CKVector3& a_vSecond)
{
    constexpr f32 k_fWaist = 0.9f, k_fHat = 1.8f, k_fHalfWidth = 0.4f;
    const bool bFirstNearer = DistanceXZ(a_vEye, a_vFirst) < DistanceXZ(a_vEye, a_vSecond);
    const CKVector3 &vNear = bFirstNearer ? a_vFirst : a_vSecond, &vFar = bFirstNearer ? a_vSecond : a_vFirst;
    const CKVector3 vChest = vFar + k_vWorldUp * k_fWaist;
    CKVector3 vAhead = FlattenXZ(vFar - a_vEye);
    const f32 distance = NormalizeVector3(vAhead);
    const CKVector3 vWay = FlattenXZ(vNear - a_vEye);
    const f32 along = DotVector3(vWay, vAhead);
    const f32 aside = LengthVector3(vWay - vAhead * along) / k_fHalfWidth;
    const f32 height = std::lerp(a_vEye.y, vChest.y, along / std::max(distance, k_fHalfWidth)) - vNear.y;
    return std::clamp(std::max(aside, (height - k_fWaist) / (k_fHat - k_fWaist)), 0.0f, 1.0f);
}

// The farther two players are apart, the more; the eye of those who walk together stays below the trees' crowns.
f32 CKCameraFollow::FindMostRise() const
{
    const f32 parted = std::min(DistanceXZ(m_State.m_vTarget, *m_State.m_Second) / k_fFarApart, 1.0f);
    return std::lerp(k_fPairPitch, k_fPartedPitch, parted) - GetOwnPitch() - m_State.m_fPitch;
}

// Two players are looked down on, as far as it takes to see both: a view that swings around would turn their sticks.
f32 CKCameraFollow::FindRise() const
{
    if (!m_State.m_Second)
        return 0.0f;
    constexpr f32 k_fSeen = 2.0f, k_fOverlook = 0.6f;
    constexpr f32 k_fFree = 1.0f + k_fSeen + k_fOverlook; // both, and neither stands before the other
    const CKVector3& vOther = m_State.m_bWatchesSecond ? m_State.m_vTarget : *m_State.m_Second;
    const f32 most = FindMostRise();
    f32 best = 0.0f;
    f32 widest = 0.0f;
    bool bInLine = false; // nothing but the nearer one's back is in the way
    // Never quite level, or whoever goes behind would hide the other one.
    for (f32 rise = k_fRiseStep; rise <= most + (bInLine ? k_fOverBack : 0.0f) && widest < k_fFree; rise += k_fRiseStep)
    {
        f32 watched = 1.0f;
        f32 other = k_fSeen;
        const f32 further = rise - m_State.m_fRise;
        const CKSightLine aLines[] = {GetSightLine(0.0f, 0.0f, further), GetSightLine(k_fFeelerAhead, 0.0f, further)};
        for (const CKSightLine& rLine : aLines)
        {
            const f32 free = rLine.FindFreeShare(CKCameraBoom::k_fClearance);
            const CKVector3 vEye = MixVector3(rLine.m_vSubject, rLine.m_vEye, free); // where a wall leaves it
            const CKSightLine toOther = {GetSubjectAt(vOther), vEye};
            const bool bAhead = DotVector3(vOther - vEye, GetHeadingVector(m_State.m_fHeading)) > k_fLeastDistance;
            watched = std::min(watched, free);
            other = bAhead && toOther.IsFree() ? other : 0.0f;
        }
        bInLine = watched + other == 1.0f + k_fSeen;
        const f32 free =
            watched + other + k_fOverlook * FindOverlook(aLines[0].m_vEye, m_State.m_vTarget, *m_State.m_Second);
        if (free > widest)
        {
            best = rise;
            widest = free;
        }
    }
    return best;
}

CKCameraFollow::Pair CKCameraFollow::FindPair() const
{
    const auto getWay = [](const CKVector3& a_vPlace, const CKVector3& a_vVelocity)
    {
        const CKSightLine way = {a_vPlace, a_vPlace + a_vVelocity * k_fPairAhead};
        return a_vVelocity * (k_fPairAhead * way.FindFreeShare(CKCameraBoom::k_fClearance));
    };
    const CKVector3 vFirst = GetSubjectAt(m_State.m_vTarget), vSecond = GetSubjectAt(*m_State.m_Second);
    return {vFirst, vSecond, getWay(vFirst, m_State.m_vVelocity), getWay(vSecond, m_State.m_vSecondVelocity)};
}

bool CKCameraFollow::Pair::IsSeenFrom(const CKVector3& a_vEye) const
{
    const CKVector3 vSoon = a_vEye + (m_vFirstWay + m_vSecondWay) * 0.5f;
    return CKSightLine{m_vFirst, a_vEye}.IsFree() && CKSightLine{m_vSecond, a_vEye}.IsFree() &&
           CKSightLine{m_vFirst + m_vFirstWay, vSoon}.IsFree() && CKSightLine{m_vSecond + m_vSecondWay, vSoon}.IsFree();
}

// To where neither of two players is hidden, nor is about to be: on a bending road that is along the line between them.
// Where no side will do, one of those from above.
std::optional<f32> CKCameraFollow::FindTurnToBoth(f32& a_rfRise) const
{
    constexpr f32 k_fStep = 10.0f * k_fDegreesToRadians;
    if (!m_State.m_Second)
        return 0.0f;
    const Pair pair = FindPair();
    const auto seesBoth = [&](f32 a_fTurn, f32 a_fRise)
    { return pair.IsSeenFrom(GetSightLine(0.0f, a_fTurn, a_fRise).m_vEye); };
    const auto getSpeed = [](f32 a_fTurn) // to be there in time, unless that would carry off who holds his keys
    {
        const f32 speed = std::abs(a_fTurn) * k_fRadiansToDegrees / k_fPairAhead;
        return std::copysign(std::clamp(speed, k_fPairSpeed, k_fPairTurnSpeed), a_fTurn);
    };
    const CKVector3 vEye = DrawIn(GetSightLine()); // which may be near enough
    const CKVector3& vOther = m_State.m_bWatchesSecond ? pair.m_vFirst : pair.m_vSecond;
    const CKVector3 vAhead = GetHeadingVector(m_State.m_fHeading);
    const f32 depth = DotVector3(vOther - vEye, vAhead);
    const f32 aside = std::abs(DotVector3(vOther - vEye, CrossVector3(k_vWorldUp, vAhead)));
    const bool bInPicture = aside < depth * Pages().m_pViewManager->GetViewWindow().x;
    if (depth > k_fCloseDistance && bInPicture && pair.IsSeenFrom(vEye))
        return 0.0f;
    const f32 along =
        std::remainder(HeadingAngleFromZ(pair.m_vSecond - pair.m_vFirst) - m_State.m_fHeading, k_fTwoPi / 2.0f);
    const f32 most = FindMostRise() - m_State.m_fRise;
    for (const f32 rise : {0.0f, 0.5f * most, most})
    {
        if (rise > 0.0f)
            a_rfRise = std::max(a_rfRise, m_State.m_fRise + rise);
        if (seesBoth(0.0f, rise))
            return 0.0f;
        if (seesBoth(along, rise))
            return getSpeed(along);
        for (f32 angle = k_fStep; angle <= k_fFarthestTurn; angle += k_fStep)
            for (const f32 side : {1.0f, -1.0f})
                if (seesBoth(side * angle, rise))
                    return getSpeed(side * angle);
    }
    return std::nullopt;
}

// Who stands round a corner would stay hidden: then it looks from the other side, where a swing would lead through
// walls. False: there is none, or it isn't time yet.
bool CKCameraFollow::LookFromElsewhere(const CKSrvCamera& a_rService, bool a_bLost, f32 a_fSeconds)
{
    constexpr f32 k_fPatience = 1.5f, k_fStep = 15.0f * k_fDegreesToRadians;
    m_State.m_fLostTime = a_bLost ? m_State.m_fLostTime + a_fSeconds : 0.0f;
    const bool bHeld = a_rService.m_ui32Flags & (CKSrvCamera::k_HeroHangs | CKSrvCamera::k_LeaderHeld);
    if (m_State.m_fLostTime < k_fPatience || bHeld || a_rService.m_bYawTurned || IsSteady())
        return false;
    m_State.m_fLostTime = 0.0f;
    const Pair pair = FindPair();
    for (f32 angle = k_fFarthestTurn + k_fStep; angle <= 0.5f * k_fTwoPi; angle += k_fStep)
        for (const f32 turn : {angle, -angle})
            if (const CKSightLine line = GetSightLine(0.0f, turn);
                pair.IsSeenFrom(line.m_vEye) && line.IsFree(CKCameraBoom::k_fClearance))
            {
                m_State.m_fHeading = std::remainder(m_State.m_fHeading + turn, k_fTwoPi);
                m_State.m_fTurnSpeed = 0.0f;
                Settle(a_rService);
                return true;
            }
    return false;
}
