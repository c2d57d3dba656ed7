#include "levelobjects/CKRollingBarrelPool.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "fx/CKFxDataBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CKBoundingVolumeBase.h"

#include <algorithm>

static const CKClassDescriptor<CKRollingBarrelPool> s_Descriptor;
static const CKClassDescriptor<CKRollingBarrelCpnt> s_CpntDescriptor;

void CKRollingBarrelCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_aRefs);
}

void CKRollingBarrel::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pBody, m_pSpinning, m_pVolume, m_pSounds);
}

void CKRollingBarrelPool::Unload()
{
    m_aBarrels.clear();
    m_Squash.m_aKeys.clear();
    m_avTrailPoints.clear();
}

void CKRollingBarrelPool::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 ui8Barrels = u8(m_aBarrels.size());
    a_rIo.Fields(ui8Barrels, m_fRadius);
    a_rIo.Unused<f32>();
    a_rIo.Elements(m_aBarrels, ui8Barrels);
    a_rIo.Fields(m_pShadow, m_fSquashTime);
    a_rIo.Counted<u32>(m_Squash.m_aKeys);
    a_rIo.Unused<u16>();
    a_rIo.Fields(m_bExplodeOnContact, m_bTrailParticles);
    a_rIo.Unused<u16>();
    a_rIo.Fields(m_pExplosionData, m_pBounceMarks, m_pTrail, m_pTrailFx1, m_pTrailFx2, m_fBounceRateMin,
                 m_fBounceRateMax, m_bRollSound, m_ui8Damage, m_fHitSpeed, m_fHitVerticalSpeed, m_fHitBrakeFactor);
    a_rIo.Counted<u32>(m_avTrailPoints);
}

// One that lacks a part never rolls.
CKRollingBarrel* CKRollingBarrelPool::TakeBarrel()
{
    const auto barrel = std::ranges::find_if(m_aBarrels, [](const CKRollingBarrel& r)
                                             { return !r.m_bTaken && r.m_pBody && r.m_pSpinning; });
    if (barrel == m_aBarrels.end())
        return nullptr;
    barrel->m_bTaken = true;
    return &*barrel;
}

f32 CKRollingBarrelPool::SquashScale(f32 a_fTime) const
{
    return m_Squash.m_aKeys.empty() || a_fTime > m_fSquashTime ? 1.0f : m_Squash.Evaluate(a_fTime / m_fSquashTime);
}

void CKRollingBarrelPool::AddBounceMark(const CKVector3& a_vPoint) const
{
    if (m_pBounceMarks)
        m_pBounceMarks->StartBurst(a_vPoint);
}

void CKRollingBarrelPool::AddTrail(const CNode& a_rSpinning) const
{
    constexpr CKVector3 k_vMiddle;
    if (!m_bTrailParticles)
        return;
    const std::span<const CKVector3> avPoints = m_avTrailPoints.empty() ? std::span(&k_vMiddle, 1) : m_avTrailPoints;
    for (const CKVector3& vPoint : avPoints)
        for (CParticlesNodeFx* pTrail : {m_pTrail, m_pTrailFx1, m_pTrailFx2})
            if (pTrail)
                pTrail->AddTrailParticle(TransformPoint(a_rSpinning.GetWorldMatrix(), vPoint));
}
