#include "enemies/CKGrpQ4Enemy.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpSquad.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKIntegerCounter.h"
#include "fx/signs/CKCounterFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKGrpQ4Enemy> s_Descriptor;

CKGrpQ4Enemy* CKGrpQ4Enemy::Get()
{
    return CastTo<CKGrpQ4Enemy>(CKGrpEnemyBase::Get());
}

void CKGrpQ4Enemy::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pLinkedObject2, m_aZoneEvents);
}

i32 CKGrpQ4Enemy::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const bool bOn = a_rPayload.GetValue().m_ui32 & 0xFF;
    switch (a_ui16Message)
    {
    case k_MsgSetAlerts:
        SetFlag(k_Alarmed, bOn);
        if (!bOn)
            m_fAlertTimer = 0.0f;
        [[fallthrough]];
    case k_MsgSetAlert:
        SetFlag(k_Alert, bOn);
        [[fallthrough]];
    case k_MsgSetPaused:
        m_bPaused = bOn;
        return k_Handled;
    case k_MsgHeroRelease: // from heroes who have held somebody
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKGrpQ4Enemy::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsAlarmed)
        a_rDescriptor.SetBoolCallback<&CKGrpQ4Enemy::IsZoneAlarmed>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsAlert)
        a_rDescriptor.SetBoolCallback<&CKGrpQ4Enemy::IsZoneAlert>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

void CKGrpQ4Enemy::SetFlag(FightFlag a_eFlag, bool a_bOn)
{
    m_ui32FightFlags = a_bOn ? m_ui32FightFlags | a_eFlag : m_ui32FightFlags & ~a_eFlag;
}

void CKGrpQ4Enemy::OnLevelStart()
{
    Super::OnLevelStart();
    m_apZones.clear();
    m_ui32Attackers = 0;
    m_aui32AttackersByKind = {};
    OnLevelRestart();
}

void CKGrpQ4Enemy::OnLevelRestart()
{
    EndTimer();
    m_pZone = nullptr;
    m_apSoundActivators = {};
    m_ui32FightFlags = 0;
    m_fAttackCooldown = 0.0f;
}

// --- Zones

void CKGrpQ4Enemy::EnterZone(CKGrpFightZone& a_rZone)
{
    std::erase(m_apZones, &a_rZone);
    m_apZones.push_back(&a_rZone);
    Engage(a_rZone.m_pComponent);
    if (HasCounter())
        m_pZone->m_pCounter->Reset();
}

void CKGrpQ4Enemy::LeaveZone(CKGrpFightZone& a_rZone)
{
    std::erase(m_apZones, &a_rZone);
    if (!m_pZone || m_pZone != a_rZone.m_pComponent)
        return;
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && HasCounter())
        pGame->SetEnemyCount(0);
    Engage(m_apZones.empty() ? nullptr : m_apZones.back()->m_pComponent);
}

bool CKGrpQ4Enemy::HasCounter() const
{
    return (IsZoneOfKind(Zone::k_CountZone) || IsZoneOfKind(Zone::k_TimedZone)) && m_pZone->m_pCounter;
}

void CKGrpQ4Enemy::Engage(CKQ4FightZoneCpnt* a_pZone)
{
    EndTimer();
    m_pZone = a_pZone;
    m_ui32FightFlags = 0;
    m_fAlertTimer = 0.0f;
    m_fAttackCooldown = 0.0f;
    m_bPaused = false;
    if (!m_pZone)
        return;
    SetFlag(k_Alarmed, !IsZoneOfKind(Zone::k_AlertZone) && !IsZoneOfKind(Zone::k_TimedZone));
    SetFlag(k_Alert, m_pZone->m_bSecondAlert);
}

void CKGrpQ4Enemy::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    const f32 time = a_rTimer.FrameTime();
    if (m_fAttackCooldown > 0.0f)
        m_fAttackCooldown -= time;
    if (!m_pZone)
        return;
    if (IsZoneOfKind(Zone::k_MusicZone))
        LightRightNotes();
    if (IsZoneOfKind(Zone::k_CountZone))
        ShowEnemyCount();
    if (IsZoneOfKind(Zone::k_TimedZone) && IsZoneTimerRunning())
        RunZoneTimer(time);
    if (!IsZoneAlarmed())
        return;
    if (m_fAlertTimer > 0.0f)
        m_fAlertTimer -= time;
    else if (IsZoneOfKind(Zone::k_AlertZone))
        SetFlag(k_Alarmed, false);
}

// Of two players, each looks for himself.
void CKGrpQ4Enemy::LightRightNotes() const
{
    const CKHkQ4SoundActivator* pPlaying = m_apSoundActivators[1] ? nullptr : m_apSoundActivators[0];
    const u32 ui32Wanted = pPlaying ? pPlaying->GetCurrentGroup() : CKHkQ4Enemy::k_ui32NoLight;
    for (CKHkEnemyBase* pEnemy : GetActiveEnemies())
        if (auto* pLit = CastTo<CKHkQ4Enemy>(pEnemy))
            pLit->UpdateBeaconForLightState(ui32Wanted);
}

void CKGrpQ4Enemy::PlayNote(CKHkQ4Enemy& a_rEnemy) const
{
    for (CKHkQ4SoundActivator* pActivator : m_apSoundActivators)
        if (pActivator)
            pActivator->OnNoteInput(a_rEnemy.m_ui32LightState, a_rEnemy.IsBarrel(), a_rEnemy.m_vPosition,
                                    CastTo<CKHeroAccess>(a_rEnemy.m_pLastAttacker));
}

void CKGrpQ4Enemy::ShowEnemyCount() const
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (pGame && m_pZone->m_pCounter)
        pGame->SetEnemyCount(static_cast<u32>(std::max(m_pZone->m_pCounter->GetValue(), 0)));
}

// --- The time of a fight

void CKGrpQ4Enemy::StartZoneTimer(CKHkQ4Enemy& a_rSource)
{
    if (!m_pZone || IsZoneTimerRunning())
        return;
    SetFlag(k_TimerRuns, true);
    if (CKCounterFxData* pGauge = m_pZone->m_pGauge)
    {
        pGauge->SetTarget(a_rSource.m_pNode);
        pGauge->AcquireNode();
        pGauge->SetValue(m_fZoneTime);
    }
    SendZoneEvent(k_TimerStarted);
}

void CKGrpQ4Enemy::RunZoneTimer(f32 a_fFrameTime)
{
    if (IsZoneAlarmed())
        return ShowEnemyCount();
    if (!m_bPaused)
        m_fZoneTime += a_fFrameTime;
    if (m_fZoneTime < m_pZone->m_fDuration)
    {
        if (m_pZone->m_pGauge)
            m_pZone->m_pGauge->SetValue(m_fZoneTime / m_pZone->m_fDuration);
        return;
    }
    if (m_pZone->m_pGauge)
        m_pZone->m_pGauge->ReleaseNode();
    SetFlag(k_Alarmed, true);
    SendZoneEvent(k_TimeOver);
}

void CKGrpQ4Enemy::EndTimer()
{
    if (m_pZone && m_pZone->m_pGauge && IsZoneTimerRunning())
        m_pZone->m_pGauge->ReleaseNode();
    SetFlag(k_TimerRuns, false);
    m_fZoneTime = 0.0f;
}

// --- Attacks

bool CKGrpQ4Enemy::CanStartAttack(u32 a_ui32Kind) const
{
    return m_pZone && a_ui32Kind < m_aui32AttackersByKind.size() && m_fAttackCooldown <= 0.0f &&
           m_ui32Attackers < m_pZone->m_ui32MaxAttackers &&
           m_aui32AttackersByKind[a_ui32Kind] < m_pZone->m_aui32MaxAttackersByKind[a_ui32Kind];
}

void CKGrpQ4Enemy::StartAttack(u32 a_ui32Kind)
{
    if (a_ui32Kind >= m_aui32AttackersByKind.size())
        return;
    ++m_ui32Attackers;
    ++m_aui32AttackersByKind[a_ui32Kind];
    if (m_pZone)
        m_fAttackCooldown += m_pZone->m_fAttackInterval;
}

void CKGrpQ4Enemy::EndAttack(u32 a_ui32Kind)
{
    if (a_ui32Kind >= m_aui32AttackersByKind.size() || m_aui32AttackersByKind[a_ui32Kind] == 0)
        return;
    --m_ui32Attackers;
    --m_aui32AttackersByKind[a_ui32Kind];
}

// --- Who is hit, and beaten

void CKGrpQ4Enemy::OnEnemyHit(CKHkQ4Enemy& a_rEnemy)
{
    if (!m_pZone)
        return;
    m_pZone->OnEnemyHit(a_rEnemy);
    if (IsZoneOfKind(Zone::k_AlertZone))
    {
        SetFlag(k_Alarmed, true);
        m_fAlertTimer = m_pZone->m_fAlertDuration;
    }
    if (IsZoneOfKind(Zone::k_MusicZone) && a_rEnemy.m_ui32LightState < CKHkQ4Enemy::k_ui32NoLight)
        PlayNote(a_rEnemy);
    if (a_rEnemy.m_ui32LightState < CKHkQ4Enemy::k_ui32NoLight)
        m_aZoneEvents[k_LitEnemyHit + a_rEnemy.m_ui32LightState].Send(this);
}

void CKGrpQ4Enemy::OnEnemyKilled(CKHkQ4Enemy& a_rEnemy)
{
    if (m_pZone && m_pZone->OnEnemyKilled(a_rEnemy, IsZoneAlarmed()))
        EndAlarm();
}

void CKGrpQ4Enemy::OnEnemyThrownOnTarget(const CKHeroAccess* a_pThrower) const
{
    if (m_pZone && a_pThrower)
        m_pZone->OnEnemyThrownOnTarget(*a_pThrower);
}

void CKGrpQ4Enemy::EndAlarm()
{
    if (IsZoneOfKind(Zone::k_CountZone) || (IsZoneTimerRunning() && IsZoneAlarmed()))
        ShowEnemyCount();
    EndTimer();
    SetFlag(k_Alarmed, false);
    m_fAlertTimer = 0.0f;
}

// They count for the first type that isn't full.
void CKGrpQ4Enemy::AddZoneHits(u32 a_ui32Amount)
{
    if (m_apZones.empty())
        return;
    CKGrpFightZone& rZone = *m_apZones.front();
    for (u32 i = 0; i < rZone.m_aTypes.size(); ++i)
        if (const i32 i32Counted = rZone.AddSpawned(i, static_cast<i32>(a_ui32Amount)); i32Counted > 0)
        {
            if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
                pGame->AddEnemyTally(static_cast<u32>(i32Counted));
            if (m_pZone && m_pZone->DecreaseCounter(static_cast<u32>(i32Counted)))
                EndAlarm();
            return;
        }
}

// --- Colours

// The one that is farthest below its share; first of all one that nobody has.
u32 CKGrpQ4Enemy::ChooseLightState(CKHkQ4Enemy& a_rEnemy) const
{
    if (!m_pZone)
        return CKHkQ4Enemy::k_ui32NoLight;
    std::array<i32, Zone::k_ui32LightStateCount> ai32Counts = {};
    for (const CKHkEnemyBase* pEnemy : GetActiveEnemies())
        if (const auto* pOther = CastTo<CKHkQ4Enemy>(pEnemy); pOther && pOther != &a_rEnemy)
            if (pOther->m_ui32LightState < ai32Counts.size() &&
                (!m_pZone->m_bSharesPerSquad || pOther->m_pSquad == a_rEnemy.m_pSquad))
                ++ai32Counts[pOther->m_ui32LightState];

    const Zone::StateShares aui8Wanted = m_pZone->GetStateShares(a_rEnemy.m_pSquad);
    const i32 i32Others = std::max(static_cast<i32>(GetActiveEnemies().size()) - 1, 1);
    u32 best = CKHkQ4Enemy::k_ui32NoLight;
    i32 i32BestExcess = 100;
    bool bBestIsNew = false;
    for (u32 i = 0; i < ai32Counts.size(); ++i)
    {
        const i32 i32Share = ai32Counts[i] * 100 / i32Others;
        const i32 i32Excess = i32Share - aui8Wanted[i];
        const bool bNew = i32Share == 0;
        if (aui8Wanted[i] == 0 || (bBestIsNew && !bNew) || (bBestIsNew == bNew && i32Excess >= i32BestExcess))
            continue;
        best = i;
        i32BestExcess = i32Excess;
        bBestIsNew = bNew;
    }
    return best;
}

// --- Heroes

bool CKGrpQ4Enemy::GetHeroFrame(u8 a_ui8Index, CKMatrix& a_rFrame) const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pHeroes || !pGame)
        return false;
    const CKHeroAccess* pHero = nullptr;
    if (a_ui8Index == CKSquadStep::k_FirstHero)
        pHero = GetListItem(pHeroes->GetControlledHeroes(), 0);
    else if (a_ui8Index == CKSquadStep::k_Companion)
        pHero = pHeroes->GetHero(2);
    else if (a_ui8Index < CKSquadStep::k_Companion)
    {
        const u32 ui32Player = a_ui8Index - CKSquadStep::k_HeroOfPlayer0;
        pHero = pHeroes->GetHero(pHeroes->IsEventMode() ? pGame->GetCharacter(ui32Player) : ui32Player);
    }
    if (pHero && pHero->IsSuspended()) // his friend has to do with all of them
        if (const auto apHeroes = pHeroes->GetControlledHeroes(); !apHeroes.empty())
            pHero = apHeroes.front() == pHero ? apHeroes.back() : apHeroes.front();
    if (!pHero || !pHero->m_pNode)
        return false;
    a_rFrame = pHero->m_pNode->GetWorldMatrix();
    SetMatrixPosition(a_rFrame, pHero->GetGroundPosition());
    return true;
}
