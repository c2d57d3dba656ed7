#include "contests/CKHkChar.h"

#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "input/CKSrvInput.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"

#include <algorithm>

static const CKClassDescriptor<CKHkChar> s_Descriptor;

using Race = CKHkVarnithGameChar;

static constexpr f32 k_fFullHealth = 100.0f;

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
    a_rIo.Fields(m_fAttackGlow, m_fRamGlow, m_fGlowDecay, m_afDamage, m_fShadowScale, m_fShoveDecay, m_fRamDecay,
                 m_fStrongShoveDecay, m_aRows, m_pRival, m_pRace, m_apTeam, m_apClips, m_apSceneNodes, m_apSpots,
                 m_aModels, m_pSounds, m_pShadow);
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
    case CKProjectileTypeBase::k_MsgTargetReached:
        if (m_pRival && m_pRace && !IsWrecked())
        {
            Damage(k_ByShot);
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
    m_fTime = m_fCatchPause = m_fCartSpeed = m_fBumpSide = m_fGlow = m_fLeastGlow = m_fWheels = 0.0f;
    m_fSinceRam = m_fSinceBump = 1000.0f;
    m_Aside = {.speed = m_fSteerRate};
    m_Push = {};
    m_bFinished = m_bRammed = m_bThrownOff = false;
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
    m_Computer.Begin();
    if (!m_bDriven)
        for (u32 i = 0; i < m_aButtons.size(); ++i)
            m_aButtons[i].Show(*this, CKSrvInput::k_ChariotJump + 2 * i + m_ui8Player, {}, {});
}

bool CKHkChar::MayChangeDriver() const
{
    constexpr f32 k_fAhead = 2.5f; // seconds
    CKVector3 vObstacle;
    u32 ui32Prompt = 0;
    f32 aim = 0.0f;
    return IsDriving() && m_eDriver == Driver::Rides && !m_pRace->FindFlyingPrompt(0.0f, ui32Prompt) &&
           !m_pRace->GetMissileAim(aim) &&
           !m_pRace->FindObstacle(m_vPoint, Race::Search::Ahead, vObstacle, k_fAhead * m_pRace->m_fScrollSpeed);
}

// Whoever takes the reins has some peace first.
void CKHkChar::Reseat()
{
    m_ui8DriverClip = k_ClipCount;
    m_Computer.Reset();
}

void CKHkChar::Stop()
{
    if (IsWhipping())
        EndWhip();
    for (CKInputRow& rButton : m_aButtons)
        rButton.Hide(*this);
    m_fGlow = m_fLeastGlow = 0.0f;
    if (IsVaulting() || IsWrecked())
        return;
    Enter(State::Waits);
    m_eDriver = Driver::Rides;
    m_Aside.target = 0.0f;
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
    if (a_eState == State::Drives || a_eState == State::IsBumped)
        m_Aside.speed = m_fSteerRate;
}

void CKHkChar::Play(const CKContestTime& a_rTime)
{
    const f32 seconds = a_rTime.m_fGame;
    m_fTime += seconds;
    m_fSinceRam += seconds;
    m_fSinceBump += seconds;
    Listen(a_rTime);
    switch (m_eState)
    {
    case State::Drives:
    case State::IsBumped:
        Obey();
        break;
    case State::Jumps:
        if (a_rTime.m_ui32Sixtieths > 0)
            m_pRace->ShowRaceEffect(Race::k_JumpSparks, GetWheelPoint(m_Aside.target > 0.0f ? -1.0f : 1.0f));
        break;
    case State::Attacks:
        if (!m_Input.m_abButtons[CKChariotInput::k_Attack])
            EndAttack();
        break;
    case State::Vaults:
        Vault(seconds);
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
}

// --- How it is doing

void CKHkChar::Damage(Hit a_eHit)
{
    if (m_pRival->m_fHealth <= 0.0f || m_fHealth <= 0.0f)
        return;
    const bool bAttacks = m_eState == State::Attacks;
    const Row& rRow = GetRow();
    const f32 change = a_eHit == k_ByShot ? m_afDamage[a_eHit] * rRow.m_fShotDamage
                                          : -m_afDamage[a_eHit] * (bAttacks ? rRow.m_fDamageAttacking : rRow.m_fDamage);
    m_fHealth = std::clamp(m_fHealth + change, 0.0f, k_fFullHealth);
    m_pRace->ShowHealthGauge(m_ui8Player, m_fHealth / k_fFullHealth);
    if (bAttacks && a_eHit != k_ByShot)
        m_pRace->ShowRaceEffect(Race::k_AttackHelps, GetDriverPoint());
    const u32 first = bAttacks ? Race::k_FirstHitAttacking : Race::k_FirstHit;
    m_pRace->ShowRaceEffect(a_eHit == k_ByShot ? u32(Race::k_ShotHit) : first + a_eHit, GetDriverPoint() + k_vWorldUp);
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
