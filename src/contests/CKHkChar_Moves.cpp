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
    const f32 gap = m_vPoint.x - m_pRival->m_vPoint.x;
    return m_pRival->IsJumping() && m_pRival->m_Aside.target * gap > 0.0f && std::abs(gap) > m_fContactWidth &&
           std::abs(gap) < m_fContactWidth + m_fCounterWindow;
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
    m_pRival->m_Aside.target = m_fVaultSide * m_fJumpSpeed;
    m_pRival->m_Aside.speed = m_fJumpRate;
    m_pRace->ShowRaceEffect(Race::k_Counter, GetDriverPoint());
    m_pRace->CounterBegins(m_fVaultSide > 0.0f ? 0 : 1);
}

void CKHkChar::Vault(f32 a_fSeconds)
{
    constexpr f32 k_fDegreesPerSecond = 360.0f;
    m_fVault += k_fDegreesPerSecond * a_fSeconds;
    if (m_fVault < m_fVaultEnd)
    {
        CKMatrix turn;
        SetMatrixRotation(turn, {0, 0, 1}, m_fVaultSide * m_fVault);
        m_vCart = m_vPoint = m_vVaultPivot + TransformVector(turn, m_vVaultStart);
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
    const f32 pushed = advance(m_Push), own = advance(m_Aside);
    const bool bOwnWay = m_Push.current == 0.0f || m_Push.current * steering > 0.0f;
    const f32 wanted = m_vPoint.x + pushed + (bOwnWay ? own : 0.0f);
    m_vPoint.x = FindWay(wanted);
    if (std::abs(m_vPoint.x - wanted) < 0.001f)
        return;
    m_Push.current = 0.0f;
    if (IsJumping())
        TouchRival(a_rTime); // whom it may have reached in this one step
    if (IsJumping())
    {
        Enter(State::Drives);
        m_Computer.Reset();
    }
    if (steering * GetRivalSide() > 0.0f && a_rTime.m_ui32Sixtieths > 0 &&
        std::abs(m_pRival->m_vPoint.x - m_vPoint.x) < m_fLaneWidth + k_fStandstill)
        Shove();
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
    const bool bStrong = m_Input.m_abButtons[CKChariotInput::k_Shove];
    m_pRival->m_Push = {.speed = bStrong ? m_fStrongShoveDecay : m_fShoveDecay,
                        .current = m_Input.m_fSteering * (bStrong ? m_fStrongShove : m_fShove)};
    if (bStrong)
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
    if (!m_bRammed && (own + others > m_fRamSpeed || IsJumping() || m_pRival->IsJumping()))
        own >= others ? Ram() : m_pRival->Ram();
    if (a_rTime.m_ui32Sixtieths > 0)
        m_pRace->ShowRaceEffect(Race::k_ScrapeSparks, GetWheelPoint(GetRivalSide()));
    m_bScrapes = true;
}

// Once for both, until they are apart again; and nobody is hurt again and again.
void CKHkChar::Ram()
{
    constexpr f32 k_fMercy = 5.0f;
    CKHkChar& rPushed = *m_pRival;
    m_bRammed = rPushed.m_bRammed = true;
    rPushed.m_Push = {.speed = m_fRamDecay, .current = GetRivalSide() * std::abs(m_fCartSpeed) * m_fRam};
    m_fCartSpeed += GetRivalSide() * m_fRamSpeed;
    if (rPushed.m_fSinceRam >= k_fMercy)
    {
        rPushed.m_fSinceRam = 0.0f;
        rPushed.Damage(IsJumping() ? k_JumpedAt : k_Rammed);
    }
    m_pRace->PlaceRaceTrail(m_ui8Player, GetWheelPoint(GetRivalSide()));
    rPushed.Bump(-GetRivalSide());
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
