#include "contests/CKHkChar.h"

#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKApproach.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkChar> s_Descriptor;

using Race = CKHkVarnithGameChar;

namespace
{
constexpr f32 k_fRadius = 1.5f; // of ponies and cart, from above
constexpr f32 k_fFullHealth = 100.0f;
constexpr f32 k_fStandstill = 0.01f;
constexpr f32 k_fLashWidth = 1.0f; // to either side of its tip
} // namespace

void CKHkChar::Row::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fDamage, m_fDamageAttacking, m_fShotDamage, m_Driver);
}

void CKHkChar::Model::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pCart, m_apWheels, m_pFigure, m_pPlatform, m_apHubs, m_apLamps);
}

void CKHkChar::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fSteerSpeed, m_fSteerRate, m_fJumpSpeed, m_fJumpRate, m_fStiffness, m_fDamping, m_fWheelSpeed,
                 m_fRamSpeed, m_fContactWidth, m_fLaneWidth, m_fCounterWindow, m_fMostYaw, m_fPivotHeight,
                 m_fCounterHeight, m_fShove, m_fRam, m_fStrongShove, m_fDriveOff, m_fWreckSpeed, m_fWreckedPonies,
                 m_ui8Lashes, m_ui8Player);
    a_rIo.Unused<u8>();
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fAttackGlow, m_fRamGlow, m_fGlowDecay, m_afDamage);
    a_rIo.Unused<f32>(); // the shadow's size, which its component has
    a_rIo.Fields(m_fShoveDecay, m_fRamDecay, m_fStrongShoveDecay, m_aRows, m_pRival, m_pRace, m_apTeam, m_apClips,
                 m_apSceneNodes, m_apSpots, m_aModels, m_pSounds, m_pShadow);
}

void CKHkChar::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    for (std::size_t i = 0; i < m_apTeam.size(); ++i)
        if (m_apTeam[i] && m_pNode)
            m_avTeam[i] = m_apTeam[i]->GetPosition() - m_pNode->GetPosition();
}

i32 CKHkChar::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
        if (!a_rPayload.GetObject())
            return k_BadPayload;
        if (m_pRace)
            m_pRace->LetHeroesGo();
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pRequest = a_rPayload.GetRecord<CKPromptRequest>(); pRequest && FindSign() != Sign::None)
            pRequest->m_pPrompt = const_cast<CKLocText*>(CKQ4GameManager::Get()->GetText(u32(FindSign())));
        return k_Handled;
    case CKProjectileTypeBase::k_MsgTargetReached:
        if (m_pRival && m_pRace && !IsWrecked())
        {
            Damage(k_ByChips);
            PlaySound(k_Crash);
        }
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// --- From the start to the end

void CKHkChar::Reset(u8 a_ui8Hero)
{
    constexpr f32 k_fFromMiddle = 3.0f;
    TidyUp();
    const CKVector3 vStart = m_pRace->GetStartPoint();
    m_vPoint =
        m_pNode ? m_pNode->GetPosition() : vStart + CKVector3{m_ui8Player ? -k_fFromMiddle : k_fFromMiddle, 0, 0};
    m_vPoint.y = vStart.y;
    m_vCart = m_vPoint;
    m_ui8Difficulty = m_pRace->GetDifficultyRow();
    m_fHealth = k_fFullHealth;
    m_fTime = m_fCatchPause = m_fCartSpeed = m_fBumpSide = m_fGlow = m_fLeastGlow = m_fWheels = m_fRest = 0.0f;
    m_fSinceBump = m_fSinceNews = m_fSinceSign = m_fSinceShoveKey = m_fSinceTowards = 1000.0f;
    m_fRear = 0.0f;
    m_Aside = {.speed = m_fSteerRate};
    m_Push = {};
    m_bFinished = m_bRammed = m_bThrownOff = m_bDrawsBack = m_bSlides = false;
    ChooseModel(a_ui8Hero);
    if (m_pShadow && m_pModel->m_pCart && Pages().m_pSrvShadow)
    {
        m_Shadow.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
        Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pModel->m_pCart, m_Shadow);
    }
    for (const u32 sound : {k_Hooves, k_Wheels})
        LoopListSound(m_pSounds, sound);
    m_ui8Clip = m_ui8DriverClip = k_ClipCount;
    Animate(0.0f);
    PlaceAll(0.0f);
}

void CKHkChar::Start()
{
    Enter(State::Drives);
    m_fRivalsKey = GetRivalSide();
    m_fShoveTold = 0.0f;
    m_Computer.Begin();
    if (m_bDriven)
        return;
    for (u32 i = 0; i < CKChariotInput::k_Lash; ++i)
        ShowButton(CKChariotInput::Button(i), i == CKChariotInput::k_Attack);
    ShowParryKey();
}

// In his colour, if it is seen at all.
void CKHkChar::ShowButton(CKChariotInput::Button a_eButton, bool a_bSeen)
{
    CKInputIconFxData* pIcon = m_pRace->m_apIcons[m_pRace->m_apIcons.size() / 2 * m_ui8Player];
    m_aButtons[a_eButton].Show(*this, CKSrvInput::k_ChariotJump + 2 * a_eButton + m_ui8Player,
                               {&pIcon, a_bSeen ? 1u : 0u}, {});
}

bool CKHkChar::MayChangeDriver() const
{
    constexpr f32 k_fAhead = 2.5f; // seconds
    CKVector3 vObstacle;
    f32 aim = 0.0f;
    return IsDriving() && m_eDriver == Driver::Rides && m_pRace->GetCatch() == 0 && !m_pRace->GetMissileAim(aim) &&
           !m_pRace->FindObstacle(m_vPoint, Race::Search::Ahead, vObstacle, k_fAhead * m_pRace->m_fScrollSpeed);
}

void CKHkChar::Reseat()
{
    constexpr f32 k_fFindsKeys = 3.0f;
    m_fRest = k_fFindsKeys;
    m_fShoveTold = 0.0f;
    m_ui8DriverClip = k_ClipCount;
}

void CKHkChar::Stop()
{
    if (IsWhipping())
        EndWhip();
    for (CKInputRow& rButton : m_aButtons)
        rButton.Hide(*this);
    if (IsVaulting() || IsWrecked())
        return;
    Enter(State::Waits);
    m_eDriver = Driver::Rides;
    m_Aside.target = 0.0f;
    m_fLeastGlow = 0.0f;
}

void CKHkChar::TidyUp()
{
    for (CKInputRow& rButton : m_aButtons)
        rButton.Hide(*this);
    StopSounds();
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(m_Shadow);
    m_eState = State::Waits;
    m_eDriver = Driver::Rides;
}

void CKHkChar::Deactivate()
{
    Super::Deactivate();
    TidyUp();
}

void CKHkChar::Enter(State a_eState)
{
    m_eState = a_eState;
    m_ui8Clip = k_ClipCount; // it begins anew
    m_bDrawsBack = m_bSlides = false;
    if (a_eState == State::Drives || a_eState == State::IsBumped)
        m_Aside.speed = m_fSteerRate;
}

void CKHkChar::Play(const CKContestTime& a_rTime)
{
    const f32 seconds = a_rTime.m_fGame;
    m_fTime += seconds;
    m_fSinceBump += seconds;
    m_fSinceNews += a_rTime.m_fUnscaled;
    m_fSinceSign += a_rTime.m_fUnscaled;
    Listen(seconds);
    switch (m_eState)
    {
    case State::Drives:
    case State::IsBumped:
        Obey();
        break;
    case State::Jumps:
        DrawBack(seconds);
        if (a_rTime.m_ui32Sixtieths > 0)
            m_pRace->ShowRaceEffect(Race::k_JumpSparks, GetWheelPoint(m_Aside.target > 0.0f ? -1.0f : 1.0f));
        break;
    case State::Attacks:
        m_fReady += seconds;
        if (!m_Input.m_abButtons[CKChariotInput::k_Attack])
            EndAttack();
        else
            Shine(seconds);
        break;
    case State::Vaults:
        Vault(seconds);
        Shine(seconds);
        break;
    case State::Wrecked:
        FallBehind(seconds);
        break;
    case State::Waits:
    case State::Recovers:
        break;
    }
    m_bScrapes = false;
    if (!IsVaulting() && !IsWrecked())
    {
        TouchRival(a_rTime);
        MoveAside(a_rTime);
        TouchEdge(a_rTime);
        FollowPonies(seconds);
    }
    m_bScrapes && !IsWrecked() ? LoopListSound(m_pSounds, k_Scrape) : StopListSound(m_pSounds, k_Scrape);
    if (m_pRace->IsRolling() && !IsWrecked() && !IsVaulting() && a_rTime.m_ui32Sixtieths > 0)
        for (const f32 side : {-1.0f, 1.0f})
            m_pRace->ShowRaceEffect(Race::k_Dust, GetWheelPoint(0.6f * side));
    if (m_bFinished && !m_pRace->IsRolling())
        m_vCart.z = m_vPoint.z += m_fDriveOff * seconds;
    UseWhip(seconds);
    FeelLash();
    Animate(seconds);
    PlaceAll(seconds);
    ShowParryKey();
    m_fRest -= a_rTime.m_fUnscaled;
    if (const Sign eBefore = std::exchange(m_eSign, FindSign()); m_eSign != eBefore)
        m_fSinceSign = 0.0f;
    if (m_eSign == Sign::ShoveLeft || m_eSign == Sign::ShoveRight)
        m_fShoveTold += a_rTime.m_fUnscaled;
    if (m_eSign != m_eNews)
        m_eNews = Sign::None;
    if (!m_bDriven && m_eSign != Sign::None)
        CKQ4GameManager::Get()->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, m_ui8Player);
}

// --- What its driver does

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
    constexpr f32 k_fLesson = 3.0f;
    if (!MayAttack())
        return Sign::None;
    const bool bLeft = GetRivalSide() > 0.0f, bApart = IsApart();
    if (bApart && IsRamBarred())
        return Sign::None;
    if (bApart && !m_pRival->m_Computer.IsWary() && (m_fShoveTold >= k_fLesson || !MayShove()))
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

// --- How it is doing

void CKHkChar::Damage(Hit a_eHit)
{
    if (m_pRival->m_fHealth <= 0.0f || m_fHealth <= 0.0f)
        return;
    const bool bAttacks = m_eState == State::Attacks;
    const Row& rRow = GetRow();
    const f32 change = a_eHit == k_ByChips
                           ? m_afDamage[a_eHit] * rRow.m_fShotDamage
                           : -m_afDamage[a_eHit] * (bAttacks ? rRow.m_fDamageAttacking : rRow.m_fDamage);
    m_fHealth = std::clamp(m_fHealth + change, 0.0f, k_fFullHealth);
    m_pRace->ShowHealthGauge(m_ui8Player, m_fHealth / k_fFullHealth);
    if (bAttacks && a_eHit != k_ByChips)
        m_pRace->ShowRaceEffect(Race::k_AttackHelps, GetDriverPoint());
    const u32 first = bAttacks ? Race::k_FirstHitAttacking : Race::k_FirstHit;
    m_pRace->ShowRaceEffect(a_eHit == k_ByChips ? u32(Race::k_ShotHit) : first + a_eHit, GetDriverPoint() + k_vWorldUp);
    if (m_fHealth <= 0.0f)
        Break();
}

void CKHkChar::Break()
{
    if (IsWhipping())
        EndWhip();
    m_eDriver = Driver::Rides;
    StopSounds();
    PlaySound(k_Crash);
    m_pRace->StartRaceExplosion(Race::k_WreckBlast, m_vCart);
    Enter(State::Wrecked);
    m_pRace->EndRace(m_vPoint.x > m_pRival->m_vPoint.x ? 1 : 0, m_ui8Player);
}

void CKHkChar::FallBehind(f32 a_fSeconds)
{
    m_vCart.z -= m_fWreckSpeed * a_fSeconds;
    m_vPoint.z -= m_fWreckedPonies * a_fSeconds;
    const CKContestHeroes& rHeroes = m_pRace->GetHeroes();
    const f32 lands = rHeroes.GetFamily(m_ui8Player) == 0 ? 1.72f : 1.8f;
    if (!m_bThrownOff && m_ui8DriverClip == k_ThrownOff && rHeroes.GetClipTime(m_ui8Player) >= lands)
    {
        m_bThrownOff = true;
        m_pRace->ShowRaceEffect(Race::k_DriverLands, GetDriverPoint());
    }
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
