#include "levelobjects/CKScrapShowerCpnt.h"

#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "fx/shadow/CKSrvShadow.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

#include <algorithm>

static const CKClassDescriptor<CKScrapShowerCpnt> s_Descriptor;

void CKScrapShowerCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pProjectiles);
    a_rIo.CountedRecords<u8>(m_aShadows, [](CKBodyIo& a_rIo, Shadow& a_rShadow) { a_rIo.Fields(a_rShadow.m_pLook); });
    a_rIo.Fields(m_pQuake, m_fQuakeChance, m_fQuakeRadius, m_pVibration);
}

void CKScrapShowerCpnt::Unload()
{
    Super::Unload();
    m_aShadows.clear();
}

void CKScrapShowerCpnt::Launch(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget) const
{
    if (m_pProjectiles && m_pProjectiles->m_pType)
        m_pProjectiles->m_pType->LaunchWith(a_rLaunch, a_vTarget);
}

i32 CKScrapShowerCpnt::TakeShadow(CNode& a_rNode, CKShadowCasterInfo& a_rRecord)
{
    const auto free = std::ranges::find_if(m_aShadows, [](const Shadow& r) { return r.m_pLook && !r.m_bTaken; });
    if (a_rRecord.m_bRegistered || free == m_aShadows.end() || !Pages().m_pSrvShadow)
        return k_i32None;
    free->m_bTaken = true;
    Pages().m_pSrvShadow->AddCaster(free->m_pLook, &a_rNode, a_rRecord);
    return i32(free - m_aShadows.begin());
}

void CKScrapShowerCpnt::ReleaseShadow(i32 a_i32Shadow, CKShadowCasterInfo& a_rRecord)
{
    if (static_cast<std::size_t>(a_i32Shadow) >= m_aShadows.size())
        return;
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(a_rRecord);
    m_aShadows[static_cast<std::size_t>(a_i32Shadow)].m_bTaken = false;
}

void CKScrapShowerCpnt::SetShadowSize(i32 a_i32Shadow, f32 a_fSize)
{
    if (static_cast<std::size_t>(a_i32Shadow) >= m_aShadows.size())
        return;
    CKShadowCpnt& rLook = *m_aShadows[static_cast<std::size_t>(a_i32Shadow)].m_pLook;
    rLook.m_fWidth = rLook.m_fLength = a_fSize;
}

void CKScrapShowerCpnt::ShakeIfNear(f32 a_fDistance) const
{
    if (a_fDistance > m_fQuakeRadius || RandFraction() * 100.0f > m_fQuakeChance)
        return;
    if (m_pQuake)
        m_pQuake->Launch();
    if (m_pVibration)
        Pages().m_pInput->StartVibration(*m_pVibration);
}
