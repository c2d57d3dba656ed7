#include "enemies/CKHkQ4Enemy.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/curves/CKQuakeCpntUpdater.h"

#include <algorithm>
#include <cmath>
#include <limits>

// What others force on him, and what he wants himself.

// --- Forced

// True: something has, or there is nothing to decide in this state.
bool CKHkQ4Enemy::DecideForcedState()
{
    const u8 ui8Before = GetState();
    if (ui8Before == k_Removed || ui8Before == k_Fall || ui8Before == k_Dying)
        return true;
    if (m_ui32Flags & k_HasToGo)
    {
        m_States.SwitchTo(k_Removed);
        return true;
    }
    bool bForced = ui8Before == k_Held;
    if (std::exchange(m_Run.m_bHoldPending, false))
    {
        m_States.SwitchTo(k_Held);
        bForced = true;
    }
    if (std::exchange(m_Run.m_bShoved, false) && !bForced)
    {
        m_States.SwitchTo(k_Dying);
        return true;
    }
    if (m_Run.m_bHitPending && TakeBlow(bForced))
        return true;
    if (ui8Before == k_InFlight && m_ui32Flags & k_OutOfPlay)
        m_States.SwitchTo(k_Removed);
    return bForced;
}

bool CKHkQ4Enemy::TakeBlow(bool a_bForced)
{
    constexpr std::size_t k_DizzyBurst = 3, k_DizzySound = 7;
    const CKHitRecord& rHit = m_Run.m_Hit;
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    const f32 way = rTuning.m_fKnockbackFactor * rHit.m_fStrength;
    const bool bSlides = way > 0.0f && rHit.m_fKnockBackSpeed > 0.0f;
    m_Run.m_fKnockbackSpeed = bSlides ? rHit.m_fKnockBackSpeed : 0.0f;
    m_Run.m_fKnockbackDecel = bSlides ? rHit.m_fKnockBackSpeed * rHit.m_fKnockBackSpeed / (2.0f * way) : 0.0f;

    if (m_ui32Flags & k_Dropped)
    {
        ApplyHit();
        if (m_ui32HitPoints > 0)
            return false;
        m_States.SwitchTo(k_Dying);
        return true;
    }
    if (IsGuarding() && rHit.m_eAttack != HeroAttack::Volley)
    {
        if (a_bForced)
            return false;
        PayGuard();
        const bool bPlates = m_ui32Flags & k_Armoured;
        const bool bBarrelWithShield = m_ui8Type == k_Barrel && rTuning.m_ui32Variant == 1;
        m_States.SwitchTo(bPlates || bBarrelWithShield || m_ui8Type == k_Thrower ? k_Guard : k_Dodge);
        return true;
    }
    ApplyHit();
    if (m_ui8Type != k_Thrower)
    {
        m_Run.m_fStunAccum += rHit.m_fStun;
        m_Run.m_fStunTimer = rTuning.m_fStunDuration;
    }
    if (m_pQuake && rHit.m_eAttack >= HeroAttack::FirstExplosion && rHit.m_eAttack <= HeroAttack::LastExplosion)
        m_pQuake->Start();
    if (m_Run.m_fStunAccum >= rTuning.m_fStunThreshold && m_ui8Type != k_Thrower)
    {
        TriggerEffect(k_DizzyBurst, m_Run.m_vContactPoint);
        PlaySound(k_DizzySound, m_Run.m_fVoicePitch, Voices::One);
    }
    if (a_bForced)
        return false;
    m_States.SwitchTo(m_ui32HitPoints > 0 ? k_HitReact : k_Dying);
    return true;
}

void CKHkQ4Enemy::ApplyHit()
{
    if (CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get())
        pGroup->OnEnemyHit(*this);
    const CKHeroAccess* pHero = CastTo<CKHeroAccess>(m_pLastAttacker);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && pHero)
        pGame->OnEnemyKnockedOut(pHero->GetHeroIndex(), m_Run.m_vContactPoint);
    m_ui32HitPoints -= std::min<u32>(m_Run.m_Hit.m_ui16Damage, m_ui32HitPoints);
    PlayHitVoice();
    PlayEffect(GetTuning().m_pHitEffect, m_Run.m_vContactPoint);
}

// The blow that is too much for his armour doesn't hurt him yet.
void CKHkQ4Enemy::PayGuard()
{
    if (!(m_ui32Flags & k_Armoured))
        return;
    const u32 ui32Damage = m_Run.m_Hit.m_ui16Damage;
    if (m_ui32GuardPoints >= ui32Damage)
    {
        m_ui32GuardPoints -= ui32Damage;
        return;
    }
    m_ui32GuardPoints = 0;
    m_ui32Flags &= ~k_Armoured;
    HideEquipment(false);
    PlayEffect(GetTuning().m_pGuardBreakEffect, GetHotSpotPosition(k_ArmourSpot));
}

// --- His own

void CKHkQ4Enemy::DecideState(f32 a_fFrameTime)
{
    constexpr i32 k_i32WindUpClip = 1; // he goes through with that attack
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || pHeroes->GetControlledHeroes().empty() || pHeroes->GetControlledHeroes().front()->IsHeld() ||
        pHeroes->IsInputLocked() || m_ui32Flags & k_Jumps || m_Animation.GetClip() == k_i32WindUpClip)
        return;
    m_Run.m_fDecisionTimer -= a_fFrameTime;
    if (m_Run.m_fDecisionTimer > 0.0f)
        return;
    m_Run.m_fDecisionTimer = std::max(0.0f, m_Run.m_fDecisionTimer + GetTuning().m_fDecisionPeriod);

    m_Run.m_vSlotPosition = m_Formation.m_vPosition;
    m_Run.m_vSlotDirection = FlattenXZ(m_Formation.m_vDirection);
    NormalizeVector3(m_Run.m_vSlotDirection);
    m_Run.m_ui32SlotGait = m_Formation.m_ui32Flags & CKFormationRecord::k_ui32GaitBits;
    m_Run.m_bSlotKeyElapsed = m_Formation.m_bKeyElapsed;
    if (!ChooseHero())
        return;
    m_ui32Flags &= ~(k_ChoseAttack | k_TargetTooFar | k_Engages);
    const auto& afRanges = GetTuning().m_afAttackRanges;
    if (IsApproaching())
    {
        if (const CKEnemyAttackEntry* pAttack = GetAttack();
            pAttack && m_Run.m_fTargetDistance <= afRanges[pAttack->m_ui8Class])
            ComputeAttackGoal();
        else
            m_ui32Flags |= k_TargetTooFar;
        return;
    }
    const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
    if (!pGroup || IsUnalerted(*pGroup))
        return;
    if (!IsEngaged())
        ChooseAttackClass();
    if (m_Run.m_fTargetSlotDistance < afRanges[m_Run.m_ui8Level])
    {
        ComputeAttackGoal();
        m_ui32Flags |= k_Engages;
    }
    if (!IsEngaged() && m_Run.m_fSharedCooldown <= 0.0f && pGroup->CanStartAttack(m_Run.m_ui8Level))
        ChooseAttack();
}

// In some fights nobody attacks before he has spotted somebody.
bool CKHkQ4Enemy::IsUnalerted(const CKGrpQ4Enemy& a_rGroup)
{
    return a_rGroup.IsZoneOfKind(CKQ4FightZoneCpnt::k_TimedZone) && !a_rGroup.IsZoneTimerRunning();
}

// The nearest player's hero; in an attack he stays with the one that he has. False: he is startled.
bool CKHkQ4Enemy::ChooseHero()
{
    CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
    const CKQ4FightZoneCpnt* pRules = pGroup ? pGroup->GetZone() : nullptr;
    constexpr f32 k_fAway = 1000.0f; // whoever isn't there
    const bool bLooksOut = pRules && IsUnalerted(*pGroup);
    if (!IsEngaged() || !m_pTargetHero)
    {
        const auto apHeroes = CKGrpHeroBase::Get()->GetControlledHeroes();
        f32 nearest = std::numeric_limits<f32>::max();
        for (std::size_t i = apHeroes.size(); i-- > 0;)
        {
            CKHeroAccess* pHero = apHeroes[i];
            const f32 distance =
                DistanceVector3(m_vPosition, pHero->GetPosition()) + (pHero->IsSuspended() ? k_fAway : 0.0f);
            if (bLooksOut && distance < pRules->m_fSpotRange && Sees(*pHero, pRules->m_fSpotHalfAngle))
            {
                pGroup->StartZoneTimer(*this);
                m_States.SwitchTo(k_Alerted);
                return false;
            }
            if (distance >= nearest)
                continue;
            nearest = distance;
            m_pTargetHero = pHero;
        }
    }
    m_Run.m_fTargetDistance = DistanceVector3(m_vPosition, m_pTargetHero->GetPosition());
    m_Run.m_fTargetSlotDistance = DistanceVector3(m_Run.m_vSlotPosition, m_pTargetHero->GetPosition());
    return true;
}

bool CKHkQ4Enemy::Sees(const CKHeroAccess& a_rHero, f32 a_fHalfAngle) const
{
    CKVector3 vWay = a_rHero.GetPosition() - m_vPosition;
    NormalizeVector3(vWay);
    return DotVector3(GetFacing(), vWay) >= std::cos(a_fHalfAngle * k_fDegreesToRadians);
}

CKVector3 CKHkQ4Enemy::GetFacing() const
{
    return {std::sin(m_fHeading), 0.0f, std::cos(m_fHeading)};
}

// --- Attacks

const CKEnemyAttackEntry* CKHkQ4Enemy::GetAttack() const
{
    const auto& aAttacks = GetTuning().m_aAttacks;
    const auto attack = static_cast<std::size_t>(m_Run.m_i32AttackSlot);
    return m_Run.m_i32AttackSlot >= 0 && attack < aAttacks.size() ? &aAttacks[attack] : nullptr;
}

// The nearest kind of those that he has rested from.
void CKHkQ4Enemy::ChooseAttackClass()
{
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    u8 ui8Best = k_ui8NoState;
    for (std::size_t i = 0; i < rTuning.m_aAttacks.size(); ++i)
        if (const u8 ui8Class = rTuning.m_aAttacks[i].m_ui8Class;
            m_Run.m_afAttackCooldowns[i] <= 0.0f && m_Run.m_fTargetDistance < rTuning.m_afAttackRanges[ui8Class])
            ui8Best = std::min(ui8Best, ui8Class);
    m_Run.m_ui8Level = ui8Best == k_ui8NoState ? u8{0} : ui8Best;
}

void CKHkQ4Enemy::ChooseAttack()
{
    const std::size_t count = GetTuning().m_aAttacks.size();
    if (count == 0 || IsPathBlocked(m_vPosition, m_pTargetHero->GetPosition()))
        return;
    const std::size_t first = std::min(static_cast<std::size_t>(RandFraction() * f32(count)), count - 1);
    for (std::size_t i = 0; i < count; ++i)
        if (const std::size_t attack = (first + i) % count; CanAttackWith(attack))
        {
            m_Run.m_i32AttackSlot = static_cast<i32>(attack);
            m_ui32Flags |= k_ChoseAttack;
        }
}

// Whoever can't be seen only strikes from nearby.
bool CKHkQ4Enemy::CanAttackWith(std::size_t a_Attack) const
{
    constexpr f32 k_fHeight = 2.0f, k_fAhead = 0.85f;
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    const CKVector3 vHero = m_pTargetHero->GetPosition();
    const u8 ui8Class = rTuning.m_aAttacks[a_Attack].m_ui8Class;
    return ui8Class == m_Run.m_ui8Level && m_Run.m_afAttackCooldowns[a_Attack] <= 0.0f &&
           std::abs(vHero.y - m_vPosition.y) <= k_fHeight &&
           m_Run.m_fTargetDistance < rTuning.m_afAttackRanges[ui8Class] &&
           DotVector3(GetFacing(), GetLevelWay(m_vPosition, vHero)) > k_fAhead &&
           (ui8Class == CKEnemyAttackEntry::k_ui8Near ||
            (m_Run.m_fTargetDistance > rTuning.m_afAttackRanges[ui8Class - 1] && IsInPicture()));
}

void CKHkQ4Enemy::ComputeAttackGoal()
{
    const CKVector3 vHero = m_pTargetHero->GetPosition();
    CKVector3 vWay = GetLevelWay(vHero, m_Run.m_vSlotPosition);
    if (vWay == CKVector3())
        vWay = {1.0f, 0.0f, 0.0f};
    m_Run.m_vAttackGoal = vHero + vWay * GetTuning().m_afEngageDistances[m_Run.m_ui8Level];
}
