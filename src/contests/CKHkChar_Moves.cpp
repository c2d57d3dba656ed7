// How carts move aside, and what they do to each other.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKApproach.h"
#include "core/CKYellowPages.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>
#include <utility>

using Race = CKHkVarnithGameChar;

static constexpr f32 k_fRadius = 1.5f; // of ponies and cart, from above
static constexpr f32 k_fStandstill = 0.01f;

// --- Against a jump

bool CKHkChar::MayCounter() const
{
    const f32 gap = std::abs(m_vPoint.x - m_pRival->m_vPoint.x);
    return m_pRival->IsLeapingAtRival() && gap > m_fContactWidth && gap < m_fContactWidth + m_fCounterWindow;
}

bool CKHkChar::MayParry() const
{
    return (m_eState == State::Drives || m_eState == State::Attacks) && MayCounter();
}

// The other one passes below, to where this one has been.
void CKHkChar::EndAttack()
{
    m_pRace->ShowRaceEffect(Race::k_AttackEnds, GetDriverPoint());
    m_fLeastGlow = m_Aside.target = 0.0f;
    if (!MayCounter())
        return Enter(State::Recovers);
    if (IsWhipping())
        EndWhip();
    Enter(State::Vaults);
    m_fVaultSide = -GetRivalSide();
    m_vVaultPivot = MixVector3(m_vPoint, m_pRival->m_vPoint, 0.5f) + k_vWorldUp * m_fCounterHeight;
    m_vVaultStart = m_vPoint - m_vVaultPivot;
    m_fVault = 0.0f;
    m_fVaultEnd = 180.0f + 2.0f * k_fRadiansToDegrees * std::atan2(m_fCounterHeight, std::abs(m_vVaultStart.x));
    const f32 slides = m_fVaultSide * m_fJumpSpeed;
    m_pRival->m_Aside = {.target = slides, .speed = m_fJumpRate, .current = slides};
    m_pRival->m_bDrawsBack = false;
    m_pRival->m_bSlides = true;
    Tell(Sign::HasParried);
    m_pRival->Tell(Sign::WasParried);
    m_pRace->ShowRaceEffect(Race::k_Counter, GetDriverPoint());
    m_pRace->CounterBegins(m_fVaultSide > 0.0f ? 0 : 1);
}

// Whoever is ready for a leap, or has parried one.
void CKHkChar::Shine(f32 a_fSeconds) const
{
    constexpr f32 k_fEvery = 0.2f;
    if (std::fmod(m_fTime, k_fEvery) < a_fSeconds)
        m_pRace->ShowRaceEffect(Race::k_AttackBegins, GetDriverPoint());
}

void CKHkChar::Vault(f32 a_fSeconds)
{
    constexpr f32 k_fDegreesPerSecond = 360.0f, k_fHighest = 2.6f; // above the pivot, to stay in view
    m_fVault += k_fDegreesPerSecond * a_fSeconds;
    if (m_fVault < m_fVaultEnd)
    {
        CKMatrix turn;
        SetMatrixRotation(turn, {0, 0, 1}, m_fVaultSide * m_fVault);
        CKVector3 vArc = TransformVector(turn, m_vVaultStart);
        if (vArc.y > 0.0f)
            vArc.y *= std::min(1.0f, k_fHighest / std::abs(m_vVaultStart.x));
        m_vCart = m_vPoint = m_vVaultPivot + vArc;
        m_vPoint.y = std::max(m_vPoint.y, m_pRace->GetStartPoint().y);
        return;
    }
    const f32 least = m_pRival->m_vPoint.x, x = m_vVaultPivot.x - m_vVaultStart.x;
    m_vPoint = {m_fVaultSide > 0.0f ? std::min(x, least - m_fLaneWidth) : std::max(x, least + m_fLaneWidth),
                m_pRace->GetStartPoint().y, m_vPoint.z};
    m_vPoint.x = FindEdge(m_vPoint.x);
    m_vCart = m_vPoint;
    m_Aside = m_Push = {};
    m_fCartSpeed = 0.0f;
    Enter(State::Recovers);
    PlaySound(k_Landing);
    m_pRace->PlaceRaceTrail(2 + m_ui8Player, m_vPoint);
    m_pRace->CounterEnds();
}

// --- Side by side

void CKHkChar::MoveAside(const CKContestTime& a_rTime)
{
    const f32 steering = m_Input.m_fSteering;
    const auto advance = [&](CKApproach& a_rSpeed)
    {
        const f32 before = a_rSpeed.current;
        return 0.5f * (before + ApproachValue(a_rSpeed, a_rTime.m_fGame)) * a_rTime.m_fGame;
    };
    constexpr f32 k_fBack = 1.5f; // metres a second
    const f32 pushed = advance(m_Push);
    const f32 own = m_bDrawsBack ? -GetRivalSide() * k_fBack * a_rTime.m_fGame : advance(m_Aside);
    const bool bOwnWay = m_Push.current == 0.0f || m_Push.current * steering > 0.0f;
    const f32 wanted = m_vPoint.x + pushed + (bOwnWay ? own : 0.0f);
    m_vPoint.x = FindWay(wanted);
    if (std::abs(m_vPoint.x - wanted) < 0.001f)
        return;
    m_Push.current = 0.0f;
    if (IsJumping() && !m_bDrawsBack)
    {
        TouchRival(a_rTime); // whom it may have reached in this one step
        if (m_bSlides)
            return HitFence();
        Enter(State::Drives);
        m_Computer.Reset();
    }
    if (steering * GetRivalSide() > 0.0f && a_rTime.m_ui32Sixtieths > 0 &&
        std::abs(m_pRival->m_vPoint.x - m_vPoint.x) < m_fLaneWidth + k_fStandstill)
        Shove();
}

// Whoever was parried pays for it.
void CKHkChar::HitFence()
{
    Enter(State::Drives);
    EndTurn();
    Damage(k_Rammed);
    Bump(m_Aside.target > 0.0f ? 1.0f : -1.0f);
    m_Aside.target = m_Aside.current = 0.0f;
}

f32 CKHkChar::FindEdge(f32 a_fX) const
{
    const f32 middle = m_pRace->GetStartPoint().x, most = Race::k_fHalfTrack - k_fRadius;
    return Confine(a_fX, middle - most, middle + most);
}

f32 CKHkChar::FindWay(f32 a_fX) const
{
    CKVector3 vGoal = {a_fX, m_vPoint.y, m_vPoint.z};
    if (Pages().m_pSrvCollision && a_fX != m_vPoint.x)
    {
        MoveStepResult step;
        Pages().m_pSrvCollision->MoveCircleWithSlide(step, k_fRadius, k_fRadius, m_vPoint, vGoal);
        vGoal.x = step.m_vPosition.x;
    }
    CKVector3 vObstacle;
    if (m_pRace->FindObstacle(vGoal, Race::Search::Beside, vObstacle) &&
        std::abs(vObstacle.x - vGoal.x) < std::abs(vObstacle.x - m_vPoint.x))
        vGoal.x = m_vPoint.x;
    if (!m_pRival->IsVaulting())
    {
        const f32 rival = m_pRival->m_vPoint.x;
        vGoal.x =
            GetRivalSide() > 0.0f ? std::min(vGoal.x, rival - m_fLaneWidth) : std::max(vGoal.x, rival + m_fLaneWidth);
    }
    return FindEdge(vGoal.x);
}

void CKHkChar::Shove()
{
    const bool bStrong = m_Input.m_abButtons[CKChariotInput::k_Shove] && MayAttack();
    if (bStrong)
        Ram();
    m_pRival->m_Push = {.speed = bStrong ? m_fStrongShoveDecay : m_fShoveDecay,
                        .current = m_Input.m_fSteering * (bStrong ? m_fStrongShove : m_fShove)};
    if (!bStrong)
        return;
    m_fSinceShoveKey = m_fSinceTowards = 1000.0f;
    m_fLesson = 0.0f;
    m_pRival->m_Computer.FeelShove();
    m_pRace->ShowRaceEffect(Race::k_Counter, GetWheelPoint(GetRivalSide()));
}

void CKHkChar::TouchRival(const CKContestTime& a_rTime)
{
    const bool bNear = std::abs(m_pRival->m_vPoint.x - m_vPoint.x) < m_fContactWidth;
    if (!bNear || m_pRival->IsVaulting() || m_pRace->IsOver() || m_eState == State::IsBumped)
    {
        m_bRammed = m_bRammed && bNear;
        return;
    }
    const f32 own = m_fCartSpeed * GetRivalSide(), others = -m_pRival->m_fCartSpeed * GetRivalSide(); // at each other
    const auto hasLeapt = [](const CKHkChar& a_rCart) { return a_rCart.IsJumping() && !a_rCart.m_bDrawsBack; };
    const bool bLeaps = hasLeapt(*this), bRivalLeaps = hasLeapt(*m_pRival);
    if (!m_bRammed && (own + others > m_fRamSpeed || bLeaps || bRivalLeaps))
        (bLeaps != bRivalLeaps ? bLeaps : own >= others) ? Ram() : m_pRival->Ram();
    if (a_rTime.m_ui32Sixtieths > 0)
        m_pRace->ShowRaceEffect(Race::k_ScrapeSparks, GetWheelPoint(GetRivalSide()));
    m_bScrapes = true;
}

// Nobody gets through the night along the fence: whoever steers into it loses his cart bit by bit.
void CKHkChar::TouchEdge(const CKContestTime& a_rTime)
{
    const f32 out = m_vPoint.x - m_pRace->GetStartPoint().x, side = out > 0.0f ? 1.0f : -1.0f;
    const bool bLeans = m_Input.m_fSteering * side > 0.0f && !IsJumping() && !m_pRace->IsOver() &&
                        std::abs(out) > Race::k_fHalfTrack - k_fRadius - k_fStandstill;
    if (!bLeans)
        return;
    m_bScrapes = true;
    if (a_rTime.m_ui32Sixtieths > 0)
        m_pRace->ShowRaceEffect(Race::k_ScrapeSparks, GetWheelPoint(side));
    for (u32 i = 0; i < a_rTime.m_ui32Sixtieths; ++i)
        Damage(k_AtEdge);
}

// Once for both, until they are apart again. Two who leap at each other are quits.
void CKHkChar::Ram()
{
    CKHkChar& rPushed = *m_pRival;
    const bool bBothLeap = IsLeapingAtRival() && rPushed.IsLeapingAtRival();
    m_bRammed = rPushed.m_bRammed = true;
    rPushed.m_Push = {.speed = m_fRamDecay, .current = GetRivalSide() * std::abs(m_fCartSpeed) * m_fRam};
    m_fCartSpeed += GetRivalSide() * m_fRamSpeed;
    if (m_fRest <= 0.0f)
    {
        if (!bBothLeap)
            rPushed.Damage(IsJumping() ? k_JumpedAt : k_Rammed);
        EndTurn();
    }
    m_pRace->Shake(Race::k_RamQuake);
    m_pRace->PlaceRaceTrail(m_ui8Player, GetWheelPoint(GetRivalSide()));
    rPushed.Bump(-GetRivalSide());
    if (!bBothLeap)
        return;
    Bump(GetRivalSide());
    Tell(Sign::BothRam);
    rPushed.Tell(Sign::BothRam);
}

// As long as an obstacle is in its way it is told again.
void CKHkChar::Bump(f32 a_fSide)
{
    constexpr f32 k_fSameOne = 0.25f;
    if (IsWhipping())
        EndWhip();
    if (IsWrecked() || IsVaulting())
        return;
    if (m_eState == State::Attacks)
        m_fGlow = m_fRamGlow;
    m_fLeastGlow = 0.0f;
    m_fBumpSide = a_fSide;
    if (std::exchange(m_fSinceBump, 0.0f) < k_fSameOne)
        return;
    Enter(State::IsBumped);
    m_Computer.Reset();
    m_pRace->Shake(Race::k_BumpQuake);
    PlaySound(k_FirstBump);
    PlaySound(k_SecondBump);
}

// It hangs on its ponies like on a spring, in steps that are the same at any frame rate.
void CKHkChar::FollowPonies(f32 a_fSeconds)
{
    constexpr f32 k_fStep = 1.0f / 120.0f;
    for (f32 left = a_fSeconds; left > 0.0f; left -= k_fStep)
    {
        const f32 step = std::min(left, k_fStep);
        m_fCartSpeed += ((m_vPoint.x - m_vCart.x) * m_fStiffness - m_fDamping * m_fCartSpeed) * step;
        m_vCart.x += m_fCartSpeed * step;
    }
    if (std::abs(m_fCartSpeed) > k_fStandstill || std::abs(m_vCart.x - m_vPoint.x) > k_fStandstill)
        return;
    m_fCartSpeed = 0.0f;
    m_vCart.x = m_vPoint.x;
}
