#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessages.h"
#include "render/CKAACylinder.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKDynamicAABB.h"
#include "render/CKOBB.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

using Volume = CKBoundingVolumeBase;

i32 CKSrvCollision::Init()
{
    for (u32 i = 0; i < k_ui32SphereCount; ++i)
    {
        m_apSpheres.push_back(CreateObject<CKDynBSphereProjectile>());
        m_apSpheres.back()->m_ui8VolumeFlags = Volume::k_Pooled;
    }
    m_apFreeSpheres = m_apSpheres;
    return 1;
}

void CKSrvCollision::Shutdown()
{
    Unload();
    m_apFreeSpheres.clear();
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        DestroyObject(pSphere);
    m_apSpheres.clear();
}

void CKSrvCollision::Unload()
{
    m_Contacts.Clear();
    m_apVolumes.clear();
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        ReleaseProjectileSphere(pSphere);
}

bool CKSrvCollision::FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject)
{
    if (MakeFullClassId(a_ui32Category, a_ui32ClassId) != CKDynBSphereProjectile::k_FullClassId ||
        a_ui32Index >= m_apSpheres.size())
        return false;
    a_rpObject = m_apSpheres[a_ui32Index];
    return true;
}

// The volumes in the file of a sector; sector 0 is the level itself.
static std::vector<CKBaseObject*> FindVolumes(u32 a_ui32Sector)
{
    std::vector<CKBaseObject*> apVolumes;
    if (const CKLoadingManager* pLoadingManager = Pages().m_pLoadingManager)
        for (CKFullClassId classId :
             {CKBoundingSphere::k_FullClassId, CKDynamicBoundingSphere::k_FullClassId, CKOBB::k_FullClassId,
              CKAABB::k_FullClassId, CKDynamicAABB::k_FullClassId, CKAACylinder::k_FullClassId})
        {
            const auto apObjects = pLoadingManager->GetObjectsOfFile(classId, a_ui32Sector == 0 ? CKLevelFile::Level
                                                                                                : CKLevelFile::Sector);
            apVolumes.insert(apVolumes.end(), apObjects.begin(), apObjects.end());
        }
    return apVolumes;
}

void CKSrvCollision::OnSectorLoaded(u32 a_ui32Sector)
{
    for (CKBaseObject* pObject : FindVolumes(a_ui32Sector))
        if (auto* pVolume = static_cast<Volume*>(pObject); pVolume->HasVolumeFlags(Volume::k_Enabled))
            EnableVolume(pVolume);
}

void CKSrvCollision::OnSectorUnloaded(u32 a_ui32Sector)
{
    m_Contacts.Clear();
    for (CKBaseObject* pVolume : FindVolumes(a_ui32Sector))
        std::erase(m_apVolumes, pVolume);
}

void CKSrvCollision::EnableVolume(CKBoundingVolumeBase* a_pVolume)
{
    if (!a_pVolume)
        return;
    a_pVolume->m_ui8VolumeFlags |= Volume::k_Enabled;
    if (std::find(m_apVolumes.begin(), m_apVolumes.end(), a_pVolume) == m_apVolumes.end())
        m_apVolumes.push_back(a_pVolume);
}

void CKSrvCollision::DisableVolume(CKBoundingVolumeBase* a_pVolume)
{
    if (!a_pVolume)
        return;
    a_pVolume->m_ui8VolumeFlags &= static_cast<u8>(~Volume::k_Enabled);
    std::erase(m_apVolumes, a_pVolume);
}

void CKSrvCollision::EnableTargetVolume(CKBoundingVolumeBase* a_pVolume)
{
    EnableVolume(a_pVolume);
    if (a_pVolume)
        a_pVolume->m_ui8VolumeFlags |= Volume::k_Target;
}

void CKSrvCollision::DisableTargetVolume(CKBoundingVolumeBase* a_pVolume)
{
    DisableVolume(a_pVolume);
    if (a_pVolume)
        a_pVolume->m_ui8VolumeFlags &= static_cast<u8>(~Volume::k_Target);
}

CKDynBSphereProjectile* CKSrvCollision::TakeProjectileSphere()
{
    if (m_apFreeSpheres.empty())
        return nullptr;
    CKDynBSphereProjectile* pSphere = m_apFreeSpheres.back();
    m_apFreeSpheres.pop_back();
    pSphere->m_ui8VolumeFlags = Volume::k_InUse | Volume::k_Pooled | Volume::k_Moving | Volume::k_Swept;
    pSphere->m_ui8VolumeKind = 0;
    pSphere->m_ui16VolumeMask = 0;
    pSphere->m_pOwner = nullptr;
    pSphere->m_ui32Runtime = 0;
    pSphere->ResetMotion();
    return pSphere;
}

void CKSrvCollision::ReleaseProjectileSphere(CKDynBSphereProjectile* a_pSphere)
{
    DisableVolume(a_pSphere);
    if (a_pSphere)
        a_pSphere->m_ui8VolumeFlags &= static_cast<u8>(~Volume::k_InUse);
}

CKContactList CKSrvCollision::GetContacts(const CKBoundingVolumeBase* a_pVolume) const
{
    return a_pVolume ? m_Contacts.GetContacts(*a_pVolume) : CKContactList();
}

void CKSrvCollision::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    m_apFreeSpheres.clear();
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        if (!pSphere->HasVolumeFlags(Volume::k_InUse))
            m_apFreeSpheres.push_back(pSphere);
    m_Contacts.Find(m_apVolumes, m_apSpheres);
    m_Contacts.Send(k_MsgContacts, CKContactAccessorBase::k_VolumePair);
    m_Contacts.Send(k_MsgProjectileHits, CKContactAccessorBase::k_ProjectileHit);
}
