#include "contests/CKBallOpponent.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "fx/Chance.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>
#include <utility>

static constexpr f32 k_fRetargetPause = 0.5f;

void CKBallOpponent::Begin(CKHeroAccess& a_rHero, const Field& a_rField, std::span<CKHkHeroBall* const> a_apBalls,
                           const Tuning& a_rTuning, const Row& a_rRow)
{
    *this = {};
    m_pHero = &a_rHero;
    m_Field = a_rField;
    m_apBalls = a_apBalls;
    m_pTuning = &a_rTuning;
    m_pRow = &a_rRow;
    if (!a_apBalls.empty())
        FindRanges(*a_apBalls.front());
    Stand(a_rHero.GetDirection());
}

// Where the ball is above the net on its way up, and still is on its way down.
void CKBallOpponent::FindRanges(const CKHkHeroBall& a_rBall)
{
    constexpr f32 k_fOver = 0.2f, k_fSafety = 1.0f;
    const f32 radius = a_rBall.m_fLiveRadius;
    const f32 height = radius + m_pTuning->m_fNetHeight + k_fOver;
    const std::pair<f32, f32> aThrows[] = {{a_rBall.m_fKickAngleMin, a_rBall.m_fKickSpeedMin},
                                           {a_rBall.m_fKickAngleMax, a_rBall.m_fKickSpeedMax}};
    for (u32 i = 0; i < m_aRanges.size(); ++i)
    {
        const f32 angle = aThrows[i].first * k_fDegreesToRadians;
        const f32 ahead = aThrows[i].second * std::cos(angle), up = aThrows[i].second * std::sin(angle);
        const f32 rest = up * up - 2.0f * a_rBall.m_fGravity * height;
        if (rest >= 0.0f && a_rBall.m_fGravity > 0.0f)
            m_aRanges[i] = {ahead * (up - std::sqrt(rest)) / a_rBall.m_fGravity + radius,
                            ahead * (up + std::sqrt(rest)) / a_rBall.m_fGravity};
    }
    m_aRanges[1].m_fTo -= k_fSafety;
}

// --- Balls and places

bool CKBallOpponent::IsFree(const CKHkHeroBall& a_rBall) const
{
    return a_rBall.IsInPlay() && !a_rBall.IsFlying() && m_Field.m_pPool->Contains(a_rBall.GetPosition());
}

CKHkHeroBall* CKBallOpponent::FindCarried() const
{
    const auto ball = std::ranges::find(m_apBalls, m_pHero, &CKHkHeroBall::GetController);
    return ball != m_apBalls.end() ? *ball : nullptr;
}

CKHkHeroBall* CKBallOpponent::FindNearest() const
{
    CKHkHeroBall* pNearest = nullptr;
    f32 nearest = std::numeric_limits<f32>::max();
    for (CKHkHeroBall* pBall : m_apBalls)
    {
        const f32 distance = DistanceVector3(pBall->GetPosition(), m_pHero->GetPosition());
        if (distance >= nearest || !IsFree(*pBall) || pBall->GetPosition().y >= m_pTuning->m_fPickHeight)
            continue;
        nearest = distance;
        pNearest = pBall;
    }
    return pNearest;
}

// The nearest one, or by mistake any other.
CKHkHeroBall* CKBallOpponent::FindNext()
{
    CKHkHeroBall* pNearest = FindNearest();
    const auto isNear = [&](const CKHkHeroBall* a_pBall)
    {
        return IsFree(*a_pBall) &&
               DistanceVector3(a_pBall->GetPosition(), m_pHero->GetPosition()) <= m_pTuning->m_fPickRange;
    };
    if (!pNearest || !isNear(pNearest))
        return nullptr;
    const auto others = std::ranges::count_if(m_apBalls, isNear) - 1;
    if (others < 1 || !RandChance(m_pRow->m_fRandomChance))
        return pNearest;
    auto left = static_cast<std::ptrdiff_t>(RandInt()) * others / (k_i32RandMax + 1);
    for (CKHkHeroBall* pBall : m_apBalls)
        if (pBall != pNearest && isNear(pBall) && left-- == 0)
            return pBall;
    return pNearest;
}

// One of sixteen, with many balls around it and not too far away.
CKVector3 CKBallOpponent::FindWaitingPlace() const
{
    constexpr std::array<f32, 4> k_afPlaces = {-0.75f, -0.25f, 0.25f, 0.75f};
    constexpr u32 k_ui32Across = k_afPlaces.size();
    std::array<CKVector3, k_ui32Across * k_ui32Across> avPlaces;
    std::array<u32, avPlaces.size()> aui32Balls = {};
    for (u32 i = 0; i < avPlaces.size(); ++i)
        avPlaces[i] = {m_Field.m_pPool->m_vMiddle.x + k_afPlaces[i % k_ui32Across] * m_Field.m_pPool->m_vHalf.x, 0.0f,
                       m_Field.m_pPool->m_vMiddle.z - k_afPlaces[i / k_ui32Across] * m_Field.m_pPool->m_vHalf.z};
    for (const CKHkHeroBall* pBall : m_apBalls)
        if (IsFree(*pBall))
            ++aui32Balls[std::ranges::min_element(avPlaces, {},
                                                  [&](const CKVector3& a_vPlace)
                                                  { return DistanceXZ(a_vPlace, pBall->GetPosition()); }) -
                         avPlaces.begin()];
    f32 best = -std::numeric_limits<f32>::max();
    CKVector3 vBest = m_pHero->GetPosition();
    for (u32 i = 0; i < avPlaces.size(); ++i)
    {
        const f32 score = f32(aui32Balls[i]) * m_pTuning->m_fBallWeight -
                          DistanceXZ(avPlaces[i], m_pHero->GetPosition()) * m_pTuning->m_fDistanceWeight;
        if (aui32Balls[i] == 0 || score <= best)
            continue;
        best = score;
        vBest = avPlaces[i];
    }
    return vBest;
}

f32 CKBallOpponent::GetDistanceToNet() const
{
    return std::abs(DotVector3(m_pHero->GetPosition() - m_Field.m_vNet, m_Field.m_vAhead));
}

// --- His ways

void CKBallOpponent::WalkTo(const CKVector3& a_vPoint, const CKVector3& a_vFacing)
{
    m_pHero->StartOwnerDirectMove({a_vPoint.x, m_pHero->GetPosition().y, a_vPoint.z}, a_vFacing, 0.0f, true);
}

void CKBallOpponent::Stand(const CKVector3& a_vFacing)
{
    WalkTo(m_pHero->GetPosition(), a_vFacing);
}

// He runs into it, and a little beyond.
void CKBallOpponent::Approach(CKHkHeroBall& a_rBall)
{
    constexpr f32 k_fBeyond = 0.1f;
    m_pTarget = &a_rBall;
    m_fRetargetTimer = k_fRetargetPause;
    m_eState = State::Approach;
    const CKVector3 vWay = GetLevelWay(m_pHero->GetPosition(), a_rBall.GetPosition());
    WalkTo(a_rBall.GetPosition() + vWay * (a_rBall.GetRadius() + a_rBall.m_fControlMargin + k_fBeyond),
           vWay == CKVector3() ? m_pHero->GetDirection() : vWay);
}

// --- What he is at

void CKBallOpponent::Update(f32 a_fSeconds)
{
    if (!m_pHero)
        return;
    const bool bArrived = m_pHero->UpdateOwnerDirectMove();
    switch (m_eState)
    {
    case State::Seek:
        return Seek();
    case State::Approach:
        return KeepApproaching(a_fSeconds);
    case State::Position:
        return ChoosePlace();
    case State::AimLow:
    case State::AimHigh:
        return Aim(bArrived, a_fSeconds);
    case State::Regroup:
        return Regroup(a_fSeconds);
    }
}

void CKBallOpponent::Seek()
{
    if (FindCarried())
        m_eState = State::Position;
    else if (CKHkHeroBall* pBall = FindNearest())
        Approach(*pBall);
    else
        WalkTo(m_Field.m_pPool->m_vMiddle, m_Field.m_vAhead);
}

void CKBallOpponent::KeepApproaching(f32 a_fSeconds)
{
    if (FindCarried())
    {
        m_eState = State::Position;
        return;
    }
    m_fRetargetTimer -= a_fSeconds;
    const bool bThere = m_pTarget->IsInPlay() && m_Field.m_pPool->Contains(m_pTarget->GetPosition());
    if (bThere && m_fRetargetTimer > 0.0f)
        return;
    CKHkHeroBall* pBall = bThere ? FindNearest() : nullptr;
    if (pBall)
        Approach(*pBall);
    else
        m_eState = State::Seek;
}

void CKBallOpponent::ChoosePlace()
{
    constexpr f32 k_fShift = 0.6f;
    m_bArrived = m_bTurns = m_bWaits = false;
    m_fOnTheWay = 0.0f;
    if (!FindCarried())
    {
        m_eState = State::Regroup;
        return;
    }
    const f32 distance = GetDistanceToNet();
    const auto isWithin = [&](const Range& a_rRange)
    { return distance > a_rRange.m_fFrom && distance < a_rRange.m_fTo; };
    if (const auto range = std::ranges::find_if(m_aRanges, isWithin); range != m_aRanges.end())
    {
        m_eState = range == m_aRanges.begin() ? State::AimLow : State::AimHigh;
        Stand(m_pHero->GetDirection());
    }
    else
    {
        struct Border
        {
            f32 m_fDistance;
            f32 m_fBeyond; // out of the range
            State m_eAim;
        };
        const Border aBorders[] = {{m_aRanges[1].m_fFrom, -k_fShift, State::AimHigh},
                                   {m_aRanges[1].m_fTo, k_fShift, State::AimHigh},
                                   {m_aRanges[0].m_fFrom, -k_fShift, State::AimLow},
                                   {m_aRanges[0].m_fTo, k_fShift, State::AimLow}};
        const Border& rBorder = *std::ranges::min_element(
            aBorders, {}, [&](const Border& a_rBorder) { return std::abs(a_rBorder.m_fDistance - distance); });
        m_eState = rBorder.m_eAim;
        const f32 place = rBorder.m_fDistance + (RandChance(m_pRow->m_fShiftChance) ? rBorder.m_fBeyond : 0.0f);
        const CKVector3 vPlace = m_pHero->GetPosition() - m_Field.m_vAhead * (place - distance);
        const CKVector3 vWay = GetLevelWay(m_pHero->GetPosition(), vPlace);
        WalkTo(vPlace, vWay == CKVector3() ? m_pHero->GetDirection() : vWay);
    }
    if (!RandChance(m_pRow->m_fKeepChance))
        m_eState = m_eState == State::AimLow ? State::AimHigh : State::AimLow;
}

void CKBallOpponent::Aim(bool a_bArrived, f32 a_fSeconds)
{
    constexpr f32 k_fWait = 1.0f, k_fLongestWay = 2.0f; // then a wall or a ball is in his way
    CKHkHeroBall* pBall = FindCarried();
    if (pBall && !m_bArrived)
    {
        m_fOnTheWay += a_fSeconds;
        m_bArrived = a_bArrived || m_fOnTheWay >= k_fLongestWay;
        return;
    }
    const CKVector3& vFacing = m_pHero->GetDirection();
    const bool bAimed = DotVector3(vFacing, m_Field.m_vAhead) >= std::cos(m_pRow->m_fTolerance * k_fDegreesToRadians);
    if (pBall && !bAimed)
    {
        if (!std::exchange(m_bTurns, true))
        {
            m_vTurnStart = vFacing;
            m_fTurnElapsed = 0.0f;
        }
        m_fTurnElapsed += a_fSeconds;
        const f32 share =
            m_pTuning->m_fTurnTime > 0.0f ? std::min(m_fTurnElapsed / m_pTuning->m_fTurnTime, 1.0f) : 1.0f;
        CKVector3 vTurned = m_vTurnStart;
        RotateAboutY(vTurned, share * WrapAngleSigned(GetHeadingDelta(m_vTurnStart, m_Field.m_vAhead)));
        return Stand(vTurned);
    }
    if (pBall)
    {
        const bool bLow = m_eState == State::AimLow;
        const f32 angle = (bLow ? pBall->m_fKickAngleMin : pBall->m_fKickAngleMax) * k_fDegreesToRadians;
        pBall->AddImpulse(vFacing * std::cos(angle) + k_vWorldUp * std::sin(angle),
                          bLow ? pBall->m_fKickSpeedMin : pBall->m_fKickSpeedMax);
    }
    m_fWaitTimer = k_fWait;
    m_bWaits = false;
    m_eState = State::Regroup;
}

void CKBallOpponent::Regroup(f32 a_fSeconds)
{
    CKHkHeroBall* pNext = m_bWaits ? nullptr : FindNext();
    if (pNext)
        return Approach(*pNext);
    if (m_fWaitTimer <= 0.0f || !FindNearest())
    {
        m_bWaits = false;
        m_eState = State::Seek;
        return;
    }
    m_fWaitTimer -= a_fSeconds;
    if (std::exchange(m_bWaits, true))
        return;
    const CKVector3 vPlace = FindWaitingPlace();
    const CKVector3 vWay = GetLevelWay(m_pHero->GetPosition(), vPlace);
    WalkTo(vPlace, vWay == CKVector3() ? m_pHero->GetDirection() : vWay);
}
