// What a cart's driver reads and does, his whip included.

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "game/CKQ4GameManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

using Race = CKHkVarnithGameChar;

// --- His keys

void CKHkChar::Listen(const CKContestTime& a_rTime)
{
    constexpr std::array<GameAction::Id, 4> k_aeSigns = {GameAction::k_CursorUp, GameAction::k_CursorDown,
                                                         GameAction::k_CursorLeft, GameAction::k_CursorRight};
    constexpr u8 k_ui8Firm = 128;
    m_Input = {};
    if (m_eState == State::Waits || m_bFinished)
        return;
    if (m_bDriven)
    {
        m_Input = m_Computer.Drive(a_rTime);
        return;
    }
    const auto getState = [this](GameAction::Id a_eAction)
    { return CKQ4GameManager::Get()->GetPlayerActionState(a_eAction, m_ui8Player); };
    for (u32 i = 0; i < m_aButtons.size(); ++i)
        m_Input.m_abButtons[i] = i == CKChariotInput::k_Lash ? m_aButtons[i].TakePresses() > 0 : m_aButtons[i].IsHeld();
    for (u32 i = 0; i < k_aeSigns.size(); ++i)
    {
        const bool bHeld = getState(k_aeSigns[i]) >= k_ui8Firm;
        m_Input.m_abSigns[i] = !std::exchange(m_abHeldSigns[i], bHeld) && bHeld;
    }
    m_Input.m_fSteering = f32(getState(GameAction::k_Left) - getState(GameAction::k_Right)) / 255.0f;
}

bool CKHkChar::HasRoomToJump() const
{
    constexpr f32 k_fRoom = 0.5f;
    return std::abs(m_pRival->m_vPoint.x - m_vPoint.x) > m_fLaneWidth + k_fRoom;
}

void CKHkChar::Obey()
{
    using Button = CKChariotInput::Button;
    const auto& rabButtons = m_Input.m_abButtons;
    const bool bUpX = rabButtons[Button::k_JumpUpX];
    if ((bUpX || rabButtons[Button::k_JumpDownX]) && !rabButtons[Button::k_Shove] && IsDriving() && !IsWhipping() &&
        HasRoomToJump())
    {
        Enter(State::Jumps);
        m_Aside.target = bUpX ? m_fJumpSpeed : -m_fJumpSpeed;
        m_Aside.speed = m_fJumpRate;
        return;
    }
    if (rabButtons[Button::k_Attack] && IsDriving())
    {
        Enter(State::Attacks);
        m_fGlow = std::max(m_fGlow, m_fAttackGlow);
        m_fLeastGlow = m_fAttackGlow;
        m_pRace->ShowRaceEffect(Race::k_AttackBegins, GetDriverPoint());
    }
    else if (!IsWhipping() &&
             (rabButtons[Button::k_Catch] || std::ranges::find(m_Input.m_abSigns, true) != m_Input.m_abSigns.end()))
        Catch();
    m_Aside.target = m_Input.m_fSteering * m_fSteerSpeed;
}

// Whoever presses the wrong sign has to wait a moment, and longer if he is impatient.
void CKHkChar::Catch()
{
    constexpr f32 k_fPause = 0.2f;
    u32 ui32Prompt = 0;
    if (!m_pRace->CheckPromptPress(m_Input.m_abSigns, ui32Prompt) || m_fTime < m_fCatchPause)
    {
        m_fCatchPause = m_fTime + k_fPause;
        return;
    }
    m_fCatchPause = 0.0f;
    for (const CKVector3& vPoint : {m_vCart, m_pRace->GetPromptPosition(ui32Prompt)})
        m_pRace->ShowRaceEffect(Race::k_FirstCaught + m_ui8Player, vPoint);
    m_pRace->CountCatch(m_ui8Player);
    PlaySound(k_Catch);
    if (ui32Prompt == Race::k_Whip)
        return BeginWhip();
    if (ui32Prompt == Race::k_Basket)
        m_pRace->EmitChips();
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

void CKHkChar::FeelLash()
{
    constexpr f32 k_fWidth = 1.0f; // to either side of its tip
    CKVector3 vTip;
    if (m_pRival->m_eDriver != Driver::Lashes || m_pRival->m_bLashLands ||
        m_pRival->m_fWhipTime < m_pRace->m_fLashTime || m_eDriver == Driver::IsLashed || IsVaulting() || IsWrecked() ||
        !m_pRace->GetCatchPoint(vTip) || std::abs(vTip.x - m_vPoint.x) >= k_fWidth)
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
    m_eDriver = Driver::Rides;
    m_pRace->SetPromptState(Race::k_Whip, Race::PromptState::FliesOff);
    m_pRace->SetRaceSoundPlaying(Race::k_WhipWhirls, false);
    m_Computer.Reset();
}
