#include "enemies/CKQ4EnemyCpnt.h"

#include "core/CKClass.h"
#include "fx/effects/CKExplosionFx.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "script/speech/CKSekensLauncherCpnt.h"

static const CKClassDescriptor<CKQ4EnemyCpnt> s_Descriptor;

bool CKSpeedProfile::Evaluate(f32 a_fTime, f32& a_rfSpeed) const
{
    const f32 peak = m_fStartSpeed + m_fRampTime * m_fRampSlope;
    const f32 falls = a_fTime - m_fRampTime - m_fHoldTime;
    if (a_fTime < m_fRampTime)
        a_rfSpeed = m_fStartSpeed + a_fTime * m_fRampSlope;
    else if (falls < 0.0f)
        a_rfSpeed = peak;
    else if (falls < m_fFallTime)
        a_rfSpeed = peak - falls * m_fFallSlope;
    else
        return false;
    return true;
}

void CKEnemyAttackEntry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Class, m_fCooldown, m_i32HitDefinition, m_ui32Clip, m_Lunge, m_pLauncher, m_fLaunchSpeed);
    if (m_ui8Class <= k_ui8Throws)
        return;
    a_rIo.MarkDamaged("has an attack of an unknown class");
    m_ui8Class = k_ui8Near;
}

void CKQ4EnemyCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Kind, m_ui32Variant, m_fDecisionPeriod, m_fLowestPitch, m_fHighestPitch);
    a_rIo.Fields(m_fWarningFraction, m_fWarningInterval, m_ui32HitPoints);
    a_rIo.Fields(m_fStunDuration, m_fStunThreshold, m_fKnockbackFactor, m_ui32GuardPoints);
    a_rIo.Fields(m_afAttackRanges, m_afEngageDistances, m_fSharedCooldown);
    a_rIo.Counted<u32>(m_aAttacks);
    if (m_aAttacks.size() > k_MostAttacks)
    {
        a_rIo.MarkDamaged("has more attacks than an enemy can rest from");
        m_aAttacks.resize(k_MostAttacks);
    }
    a_rIo.Fields(m_pHitEffect, m_pTrailEffect, m_pLandingEffect, m_pGuardBreakEffect, m_pVanishEffect);
    a_rIo.Fields(m_Bounce, m_fFlightSpeed, m_fReleaseSpeed, m_fReleaseDecel, m_afReleasedHit);
    a_rIo.Fields(m_fFallThreshold, m_fFallSpeed, m_Drop, m_fDropNear, m_fDropFar, m_fDropNearFactor);
    a_rIo.Fields(m_SlideAfterDrop, m_SlideAfterThrow, m_pBonus, m_pSpeech);
}
