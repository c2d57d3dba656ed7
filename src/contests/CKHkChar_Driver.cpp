// What a cart's driver reads and does, his whip included.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "game/CKQ4GameManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

using Race = CKHkVarnithGameChar;

static constexpr f32 k_fLashWidth = 1.0f; // to either side of its tip

// --- His keys, and the signs for them

void CKHkChar::Listen(f32 a_fSeconds)
{
    constexpr std::array<GameAction::Id, 4> k_aeSigns = {GameAction::k_CursorUp, GameAction::k_CursorDown,
                                                         GameAction::k_CursorLeft, GameAction::k_CursorRight};
    constexpr u8 k_ui8Firm = 128;
    m_Input = {};
    if (m_eState == State::Waits || m_bFinished)
        return;
    if (m_bDriven)
    {
        m_Input = m_Computer.Drive(a_fSeconds);
        return;
    }
    const auto getState = [this](GameAction::Id a_eAction)
    { return CKQ4GameManager::Get()->GetPlayerActionState(a_eAction, m_ui8Player); };
    for (u32 i = 0; i < m_aButtons.size(); ++i)
        m_Input.m_abButtons[i] = i == CKChariotInput::k_Lash ? m_aButtons[i].TakePresses() > 0 : m_aButtons[i].IsHeld();
    bool& rbAttack = m_Input.m_abButtons[CKChariotInput::k_Attack];
    const bool bAttacks = std::exchange(rbAttack, rbAttack && !m_bParries);
    m_bParries = bAttacks && (m_bParries || (m_eState == State::Drives && MayParry()));
    for (u32 i = 0; i < k_aeSigns.size(); ++i)
    {
        const bool bHeld = getState(k_aeSigns[i]) >= k_ui8Firm;
        m_Input.m_abSigns[i] = !std::exchange(m_abHeldSigns[i], bHeld) && bHeld;
    }
    m_Input.m_fSteering = f32(getState(GameAction::k_Left) - getState(GameAction::k_Right)) / 255.0f;
    JoinShoveKeys(a_fSeconds);
}

// Pressed one soon after the other, the two keys are one blow, and it goes on until it lands.
void CKHkChar::JoinShoveKeys(f32 a_fSeconds)
{
    constexpr f32 k_fSoon = 0.6f;
    bool& rbShove = m_Input.m_abButtons[CKChariotInput::k_Shove];
    m_fSinceShoveKey = rbShove ? 0.0f : m_fSinceShoveKey + a_fSeconds;
    const f32 towards = m_Input.m_fSteering * GetRivalSide();
    m_fSinceTowards = towards > 0.0f ? 0.0f : m_fSinceTowards + a_fSeconds;
    const bool bBoth = std::max(m_fSinceShoveKey, m_fSinceTowards) < k_fSoon;
    if (!bBoth || towards < 0.0f || !MayShove())
        return;
    rbShove = true;
    m_Input.m_fSteering = GetRivalSide();
}

bool CKHkChar::IsApart() const
{
    constexpr f32 k_fRoom = 0.5f;
    return std::abs(m_pRival->m_vPoint.x - m_vPoint.x) > m_fLaneWidth + k_fRoom;
}

bool CKHkChar::MayAttack() const
{
    return m_eState == State::Drives && m_fRest <= 0.0f && !m_pRival->IsTumbling();
}

// Also from so far that both keys still count when it gets there.
bool CKHkChar::MayShove() const
{
    constexpr f32 k_fReach = 3.2f;
    return MayAttack() && std::abs(m_pRival->m_vPoint.x - m_vPoint.x) < m_fLaneWidth + k_fReach;
}

bool CKHkChar::MayLeap() const
{
    return MayAttack() && !IsWhipping() && IsApart();
}

// It has attacked: the next turn is the other one's for a while, so that seldom both do so at the same moment.
void CKHkChar::EndTurn()
{
    constexpr f32 k_fShort = 1.5f, k_fLong = 2.5f;
    m_fRest = k_fLong;
    m_pRival->m_fRest = k_fShort;
}

// From where it draws back to, across to the other one, where it gets last: he has to read the key first, too.
bool CKHkChar::IsRamBarred() const
{
    constexpr f32 k_fBack = 1.0f, k_fLeaves = 1.8f, k_fArrives = 1.2f, k_fEnds = 2.4f; // metres; seconds from now
    const f32 back = m_vPoint.x - GetRivalSide() * k_fBack, speed = m_pRace->m_fScrollSpeed;
    CKVector3 vObstacle;
    for (const f32 share : {0.0f, 0.33f, 0.67f, 1.0f})
        if (m_pRace->FindObstacle(
                {std::lerp(back, m_pRival->m_vPoint.x, share), m_vPoint.y, m_vPoint.z + share * k_fArrives * speed},
                Race::Search::Ahead, vObstacle, std::lerp(k_fLeaves, k_fEnds, share) * speed))
            return true;
    return false;
}

// A ram is told when no computer parries it; before the first one, whoever drives learns how to shove.
CKHkChar::Sign CKHkChar::FindAttack() const
{
    if (!MayAttack())
        return Sign::None;
    const bool bLeft = GetRivalSide() > 0.0f, bApart = IsApart();
    if (bApart && IsRamBarred())
        return Sign::None;
    if (bApart && !m_pRival->m_Computer.IsWary() && (m_fLesson <= 0.0f || !MayShove()))
        return bLeft ? Sign::RamLeft : Sign::RamRight;
    if (!MayShove() || m_pRival->m_eState == State::Attacks) // who is ready for it, and gives it back
        return Sign::None;
    return bLeft ? Sign::ShoveLeft : Sign::ShoveRight;
}

// Out from under what falls on him: away from the other cart, if the fence leaves room for that.
CKHkChar::Sign CKHkChar::FindDodge() const
{
    f32 aim = 0.0f;
    if (!m_pRace->GetMissileAim(aim) || std::abs(aim - m_vPoint.x) >= m_pRace->m_fObstacleHalfWidth)
        return Sign::None;
    const f32 free = aim - m_pRace->m_fObstacleHalfWidth * GetRivalSide();
    const bool bAway = FindEdge(free) == free;
    return bAway == (GetRivalSide() > 0.0f) ? Sign::DodgeRight : Sign::DodgeLeft;
}

// Always the one thing that helps most just now, or else what has happened.
CKHkChar::Sign CKHkChar::FindSign() const
{
    constexpr f32 k_fTap = 0.25f, k_fRead = 3.0f;
    if (m_pRace->IsOver())
        return Sign::None;
    if (MayParry())
        return m_eState == State::Attacks && m_fReady > k_fTap ? Sign::LetGo : Sign::Parry;
    if (const Sign eDodge = FindDodge(); eDodge != Sign::None)
        return eDodge;
    if (IsWhipping())
        return IsInReach() ? Sign::Whip : GetRivalSide() > 0.0f ? Sign::SteerLeft : Sign::SteerRight;
    if (const u32 thing = m_pRace->GetCatch(); thing > 0 && MayCatch())
        return Sign(u32(Sign::Catch) + thing - 1);
    const Sign eAttack = FindAttack();
    return eAttack == Sign::None && m_fSinceNews < k_fRead ? m_eNews : eAttack;
}

void CKHkChar::Tell(Sign a_eNews)
{
    m_eNews = a_eNews;
    m_fSinceNews = 0.0f;
}

f32 CKHkChar::GetSignHop() const
{
    constexpr f32 k_fSeconds = 0.35f;
    return m_fSinceSign < k_fSeconds ? std::sin(k_fPi * m_fSinceSign / k_fSeconds) : 0.0f;
}

void CKHkChar::Obey()
{
    using Button = CKChariotInput::Button;
    const auto& rabButtons = m_Input.m_abButtons;
    const bool bUpX = rabButtons[Button::k_JumpUpX];
    if ((bUpX || rabButtons[Button::k_JumpDownX]) && !rabButtons[Button::k_Shove] && MayLeap())
    {
        Enter(State::Jumps);
        return Leap(bUpX ? 1.0f : -1.0f);
    }
    if (rabButtons[Button::k_Attack] && m_eState == State::Drives)
    {
        Enter(State::Attacks);
        m_fReady = 0.0f;
        m_fGlow = std::max(m_fGlow, m_fAttackGlow);
        m_fLeastGlow = m_fAttackGlow;
        m_pRace->ShowRaceEffect(Race::k_AttackBegins, GetDriverPoint());
    }
    else if (!IsWhipping() &&
             (rabButtons[Button::k_Catch] || std::ranges::find(m_Input.m_abSigns, true) != m_Input.m_abSigns.end()))
        Catch();
    m_Aside.target = m_Input.m_fSteering * m_fSteerSpeed;
}

// Once they have changed sides, the old key goes on meaning the rival until he has found the new one.
void CKHkChar::Leap(f32 a_fKey)
{
    const f32 rival = GetRivalSide();
    m_bDrawsBack = a_fKey == rival || a_fKey == m_fRivalsKey;
    if (a_fKey == rival)
        m_fRivalsKey = rival;
    m_Aside = {.target = (m_bDrawsBack ? rival : a_fKey) * m_fJumpSpeed,
               .speed = m_fJumpRate,
               .current = m_bDrawsBack ? 0.0f : m_Aside.current};
    m_fLeapTime = 0.0f;
}

// So long that it reaches the other one a second after it began, from however near: he can see it come.
void CKHkChar::DrawBack(f32 a_fSeconds)
{
    constexpr f32 k_fWarning = 1.0f;
    m_fLeapTime += a_fSeconds;
    const f32 way = std::max(std::abs(m_pRival->m_vPoint.x - m_vPoint.x) - m_fContactWidth, 0.0f);
    if (m_bDrawsBack && m_fLeapTime + std::sqrt(2.0f * way / m_fJumpRate) >= k_fWarning)
        m_bDrawsBack = false;
}

bool CKHkChar::MayCatch() const
{
    return (m_eState == State::Drives || m_eState == State::IsBumped) && !IsWhipping() && !MayParry();
}

// Whoever presses the wrong sign has to wait a moment; pressing the right one meanwhile doesn't make it longer.
void CKHkChar::Catch()
{
    constexpr f32 k_fPause = 0.2f;
    u32 ui32Prompt = 0;
    if (!m_pRace->CheckPromptPress(m_Input.m_abSigns, ui32Prompt))
    {
        m_fCatchPause = m_fTime + k_fPause;
        return;
    }
    if (m_fTime < m_fCatchPause)
        return;
    m_fCatchPause = 0.0f;
    for (const CKVector3& vPoint : {m_vCart, m_pRace->GetPromptPosition(ui32Prompt)})
        m_pRace->ShowRaceEffect(Race::k_FirstCaught + m_ui8Player, vPoint);
    m_pRace->CountCatch(m_ui8Player);
    PlaySound(k_Catch);
    if (ui32Prompt == Race::k_Whip)
        return BeginWhip();
    Tell(ui32Prompt == Race::k_Basket ? Sign::Boards : Sign::Pumpkin);
    if (ui32Prompt == Race::k_Basket) // of new boards for his cart
    {
        m_pRace->EmitChips();
        Damage(k_ByChips);
    }
    const CKVector3 vTarget = m_pRival->GetDriverPoint();
    m_pRace->SetPromptState(ui32Prompt, Race::PromptState::Released,
                            ui32Prompt == Race::k_Missile ? &vTarget : nullptr);
}

// --- The whip

void CKHkChar::BeginWhip()
{
    m_eDriver = Driver::Whips;
    m_fWhipTime = 0.0f;
    m_ui8LashesUsed = 0;
    m_pRace->SetPromptState(Race::k_Whip, Race::PromptState::Caught);
    if (!m_bDriven)
        ShowButton(CKChariotInput::k_Lash, true);
}

void CKHkChar::UseWhip(f32 a_fSeconds)
{
    if (m_eDriver == Driver::Rides)
        return;
    const bool bClipOver = m_ui8DriverClip == PickDriverClip() && m_pRace->GetHeroes().IsClipOver(m_ui8Player);
    if (m_eDriver == Driver::IsLashed)
    {
        if (bClipOver)
            m_eDriver = Driver::Rides;
        return;
    }
    m_fWhipTime += a_fSeconds;
    if (m_eDriver == Driver::Whips && m_Input.m_abButtons[CKChariotInput::k_Lash] &&
        m_pRival->m_eDriver != Driver::IsLashed)
    {
        ++m_ui8LashesUsed;
        m_eDriver = Driver::Lashes;
        m_bLashLands = false;
    }
    else if (m_eDriver == Driver::Lashes && bClipOver)
    {
        if (m_ui8LashesUsed >= m_ui8Lashes)
            return EndWhip();
        m_eDriver = Driver::Whips;
    }
    ShowWhip();
}

bool CKHkChar::IsInReach() const
{
    return std::abs(m_pRival->m_vPoint.x - m_vPoint.x) < m_pRace->m_fLashLength + k_fLashWidth;
}

void CKHkChar::FeelLash()
{
    CKVector3 vTip;
    if (m_pRival->m_eDriver != Driver::Lashes || m_pRival->m_bLashLands ||
        m_pRival->m_fWhipTime < m_pRace->m_fLashTime || m_eDriver == Driver::IsLashed || IsVaulting() || IsWrecked() ||
        !m_pRace->GetCatchPoint(vTip) || std::abs(vTip.x - m_vPoint.x) >= k_fLashWidth)
        return;
    m_pRival->m_bLashLands = true;
    m_eDriver = Driver::IsLashed;
    m_pRace->StartRaceExplosion(Race::k_MissileBlast, vTip);
    PlaySound(k_Catch);
    m_pRace->Shake(Race::k_LashQuake);
    Damage(k_Lashed);
}

void CKHkChar::EndWhip()
{
    m_aButtons[CKChariotInput::k_Lash].Hide(*this);
    m_eDriver = Driver::Rides;
    m_pRace->SetPromptState(Race::k_Whip, Race::PromptState::FliesOff);
    m_pRace->SetRaceSoundPlaying(Race::k_WhipWhirls, false);
    m_Computer.Reset();
}
