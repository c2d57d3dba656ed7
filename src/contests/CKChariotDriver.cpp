#include "contests/CKChariotDriver.h"

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKBodyIo.h"
#include "fx/Chance.h"

#include <algorithm>
#include <cmath>

using Race = CKHkVarnithGameChar;

void CKChariotDriver::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fDodgePause, m_fItemPause, m_fAttackPause, m_fJumpPause, m_fCounterHold, m_fCatchPause,
                 m_fLashPause);
    a_rIo.Unused<f32>();
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_ui8Dodges, m_ui8TakesItems, m_ui8Attacks, m_ui8Jumps, m_ui8Counters, m_ui8Catches);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_ui8Shoves);
    a_rIo.Unused<std::array<u8, 3>>(); // up to the next word
    a_rIo.Fields(m_fDodgeTime, m_fItemTime, m_fAttackRange, m_fAttackTime, m_fCatchDelay, m_fWhipPatience, m_fAfterLash,
                 m_fShoveTime, m_fItemView);
}

const CKChariotDriver::Row& CKChariotDriver::GetRow() const
{
    return m_rChariot.GetRow().m_Driver;
}

f32 CKChariotDriver::GetGap() const
{
    return m_rChariot.GetPoint().x - m_rChariot.m_pRival->GetPoint().x;
}

// The farther it is, the harder.
f32 CKChariotDriver::GetSteeringTo(f32 a_fX) const
{
    constexpr f32 k_fPerMetre = 30.0f / 255.0f;
    return std::clamp((a_fX - m_rChariot.GetPoint().x) * k_fPerMetre, -1.0f, 1.0f);
}

void CKChariotDriver::Begin()
{
    m_fNow = 0.0f;
    m_bRivalInAir = false;
    Reset();
}

void CKChariotDriver::Reset()
{
    m_eState = State::Idle;
    m_bDodges = false;
    m_afLast.fill(m_fNow);
}

void CKChariotDriver::Enter(State a_eState, Habit a_eHabit)
{
    m_eState = a_eState;
    m_afLast[a_eHabit] = m_fNow;
}

bool CKChariotDriver::Draw(Habit a_eHabit, f32 a_fPause, u8 a_ui8Chance)
{
    if (m_fNow - m_afLast[a_eHabit] < a_fPause)
        return false;
    m_afLast[a_eHabit] = m_fNow;
    return RandPercent(a_ui8Chance);
}

CKChariotInput CKChariotDriver::Drive(const CKContestTime& a_rTime)
{
    m_fNow += a_rTime.m_fGame;
    m_Input = {};
    m_bRivalInAir = m_bRivalInAir && m_rChariot.m_pRival->IsJumping();
    m_eState == State::Idle ? LookAround() : GoOn(a_rTime.m_ui32Sixtieths);
    Dodge();
    return m_Input;
}

// --- What he might do

void CKChariotDriver::LookAround()
{
    if (JumpsAtRival())
        return;
    if (!ParriesRival())
        TakeItem();
    if (m_eState == State::Idle)
        CatchPrompt();
}

void CKChariotDriver::JumpTowardsRival()
{
    m_Input.m_abButtons[GetGap() < 0.0f ? CKChariotInput::k_JumpUpX : CKChariotInput::k_JumpDownX] = true;
    Enter(State::Jump, k_Leap);
}

bool CKChariotDriver::JumpsAtRival()
{
    constexpr f32 k_fRoom = 1.5f;
    const bool bFree = m_rChariot.IsDriving() && std::abs(GetGap()) > m_rChariot.m_fLaneWidth + k_fRoom &&
                       !m_rChariot.m_pRace->IsObstacleBetween(m_rChariot.GetPoint(), m_rChariot.m_pRival->GetPoint().x);
    if (!bFree || !Draw(k_Leap, GetRow().m_fJumpPause, GetRow().m_ui8Jumps))
        return false;
    JumpTowardsRival();
    return true;
}

// True: there was something to parry, though he may not have thought of it.
bool CKChariotDriver::ParriesRival()
{
    constexpr f32 k_fComes = 0.01f;
    const f32 gap = GetGap(), rival = m_rChariot.m_pRival->GetSpeedAside();
    if (std::abs(gap) >= GetRow().m_fAttackRange || std::abs(rival) <= k_fComes || rival * gap <= 0.0f ||
        m_fNow - m_afLast[k_Fight] < GetRow().m_fAttackPause)
        return false;
    if (Draw(k_Fight, GetRow().m_fAttackPause, GetRow().m_ui8Attacks))
    {
        m_eState = State::Attack;
        m_Input.m_abButtons[CKChariotInput::k_Attack] = true;
    }
    return true;
}

void CKChariotDriver::TakeItem()
{
    const CKVector3 vPoint = m_rChariot.GetPoint();
    CKVector3 vItem;
    if (!m_rChariot.m_pRace->FindItem(vPoint, vPoint.z + GetRow().m_fItemView, vItem) ||
        !Draw(k_Item, GetRow().m_fItemPause, GetRow().m_ui8TakesItems))
        return;
    m_eState = State::ToItem;
    m_Input.m_fSteering = m_fSteering = GetSteeringTo(vItem.x);
}

// He reaches for the sign that has the thing's own number, which is seldom the one that it shows.
void CKChariotDriver::CatchPrompt()
{
    u32 ui32Prompt = 0;
    if (!m_rChariot.m_pRace->FindFlyingPrompt(GetRow().m_fCatchDelay, ui32Prompt) ||
        !Draw(k_Catch, GetRow().m_fCatchPause, GetRow().m_ui8Catches))
        return;
    m_Input.m_abSigns[ui32Prompt] = m_Input.m_abButtons[CKChariotInput::k_Catch] = true;
    m_eState = State::Whip;
}

// --- What he is about

void CKChariotDriver::GoOn(u32 a_ui32Sixtieths)
{
    const auto lasts = [this](Habit a_eHabit, f32 a_fSeconds) { return m_fNow - m_afLast[a_eHabit] < a_fSeconds; };
    switch (m_eState)
    {
    case State::ToItem:
        if (!lasts(k_Item, GetRow().m_fItemTime))
            return Reset();
        m_Input.m_fSteering = m_fSteering;
        break;
    case State::Attack:
        if (!lasts(k_Fight, GetRow().m_fAttackTime))
            return Reset();
        Attack();
        break;
    case State::Jump:
        if (!m_rChariot.IsJumping()) // there was no room for it
            Reset();
        break;
    case State::Counter:
        m_Input.m_abButtons[CKChariotInput::k_Attack] = lasts(k_Parry, GetRow().m_fCounterHold);
        if (m_rChariot.IsDriving() && !m_Input.m_abButtons[CKChariotInput::k_Attack])
            Reset();
        break;
    case State::Whip:
        Whip();
        break;
    case State::Lash:
        if (!lasts(k_Strike, GetRow().m_fAfterLash))
            m_eState = State::Whip;
        break;
    case State::Shove:
        if (!lasts(k_Push, GetRow().m_fShoveTime))
            return Reset();
        Push(a_ui32Sixtieths);
        break;
    case State::Idle:
        break;
    }
}

void CKChariotDriver::Attack()
{
    m_Input.m_abButtons[CKChariotInput::k_Attack] = true;
    if (m_bRivalInAir || !m_rChariot.MayCounter())
        return;
    m_bRivalInAir = true;
    if (RandPercent(GetRow().m_ui8Counters))
        Enter(State::Counter, k_Parry);
}

// Near enough, he strikes.
void CKChariotDriver::Whip()
{
    constexpr f32 k_fReach = 1.0f; // beyond the least distance
    if (!m_rChariot.IsWhipping())
    {
        if (m_fNow - m_afLast[k_Catch] >= GetRow().m_fWhipPatience)
            Reset();
        return;
    }
    m_afLast[k_Catch] = m_fNow;
    if (std::abs(GetGap()) > m_rChariot.m_fLaneWidth + k_fReach || m_fNow - m_afLast[k_Strike] < GetRow().m_fLashPause)
    {
        m_Input.m_fSteering = GetSteeringTo(m_rChariot.m_pRival->GetPoint().x);
        return;
    }
    m_Input.m_abButtons[CKChariotInput::k_Lash] = true;
    Enter(State::Lash, k_Strike);
}

void CKChariotDriver::Push(u32 a_ui32Sixtieths)
{
    m_Input.m_fSteering = m_fSteering;
    for (u32 i = 0; i < a_ui32Sixtieths; ++i)
        m_Input.m_abButtons[CKChariotInput::k_Shove] |= RandPercent(GetRow().m_ui8Shoves);
}

// --- What lies on the track

void CKChariotDriver::Dodge()
{
    CKVector3 vObstacle;
    const bool bAhead = m_rChariot.m_pRace->FindObstacle(m_rChariot.GetPoint(), Race::Search::Ahead, vObstacle);
    if (m_bDodges)
    {
        if (bAhead && m_fNow - m_afLast[k_Dodge] < GetRow().m_fDodgeTime)
            m_Input.m_fSteering = m_fSteering;
        else
            Reset();
        return;
    }
    if (!bAhead || !Draw(k_Dodge, GetRow().m_fDodgePause, GetRow().m_ui8Dodges))
        return;
    m_afLast[k_Item] = m_afLast[k_Push] = m_fNow;
    if (FindWayRound(vObstacle.x, m_fSteering))
    {
        m_bDodges = true;
        m_Input.m_fSteering = m_fSteering;
    }
    else
        BreakThrough();
}

// Between the obstacle and the rival, or else along the edge.
bool CKChariotDriver::FindWayRound(f32 a_fObstacle, f32& a_rfSide) const
{
    constexpr f32 k_fCart = 3.0f, k_fHalfCart = 1.5f;
    const f32 towards = GetGap() < 0.0f ? 1.0f : -1.0f, room = m_rChariot.m_pRace->m_fObstacleHalfWidth + k_fCart;
    const f32 rival = m_rChariot.m_pRival->GetPoint().x, middle = m_rChariot.m_pRace->GetStartPoint().x;
    const f32 toRival = towards * (rival - a_fObstacle) - k_fHalfCart;
    const f32 toEdge = towards * (a_fObstacle - middle) + Race::k_fHalfTrack;
    if (toRival <= room && toEdge <= room)
        return false;
    a_rfSide = toRival > room ? towards : -towards;
    return true;
}

void CKChariotDriver::BreakThrough()
{
    if (m_rChariot.IsWhipping() && Draw(k_Fight, GetRow().m_fAttackPause, GetRow().m_ui8Attacks))
    {
        m_eState = State::Attack;
        m_Input.m_abButtons[CKChariotInput::k_Attack] = true;
    }
    else if (std::abs(GetGap()) > m_rChariot.m_fLaneWidth && RandPercent(GetRow().m_ui8Jumps))
        JumpTowardsRival();
    else
    {
        m_Input.m_fSteering = m_fSteering = GetSteeringTo(m_rChariot.m_pRival->GetPoint().x);
        m_Input.m_abButtons[CKChariotInput::k_Shove] = true;
        Enter(State::Shove, k_Push);
    }
}
