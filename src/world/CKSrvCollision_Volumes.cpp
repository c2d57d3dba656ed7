#include "core/CKClass.h"
#include "core/CKLoadingManager.h"
#include "core/CKTimer.h"
#include "render/CKAACylinder.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKDynamicAABB.h"
#include "render/CKOBB.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeShape.h"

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
    m_aContacts.clear();
    m_aVolumeContacts.clear();
    m_apVolumes.clear();
    m_apFreeSpheres.clear();
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        DestroyObject(pSphere);
    m_apSpheres.clear();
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
        if (auto* pVolume = static_cast<Volume*>(pObject); pVolume->m_ui8VolumeFlags & Volume::k_Enabled)
            EnableVolume(pVolume);
}

void CKSrvCollision::OnSectorUnloaded(u32 a_ui32Sector)
{
    m_aContacts.clear();
    m_aVolumeContacts.clear();
    for (CKBaseObject* pVolume : FindVolumes(a_ui32Sector))
        std::erase(m_apVolumes, pVolume);
    if (a_ui32Sector == 0) // the level ends, and with it all that flies
        for (CKDynBSphereProjectile* pSphere : m_apSpheres)
            ReleaseProjectileSphere(pSphere);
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
    pSphere->ResetMotion();
    return pSphere;
}

void CKSrvCollision::ReleaseProjectileSphere(CKDynBSphereProjectile* a_pSphere)
{
    if (a_pSphere)
        a_pSphere->m_ui8VolumeFlags &= static_cast<u8>(~Volume::k_InUse);
}

CKContactList CKSrvCollision::GetContacts(const CKBoundingVolumeBase* a_pVolume) const
{
    const u32 place = a_pVolume ? a_pVolume->m_ui32PairState - 1 : 0;
    if (place >= m_aVolumeContacts.size() || m_aVolumeContacts[place].m_pVolume != a_pVolume)
        return {};
    return {m_apContactsByVolume.data() + m_aVolumeContacts[place].m_ui32First, m_aVolumeContacts[place].m_ui32Count};
}

void CKSrvCollision::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    m_apFreeSpheres.clear();
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        if (!(pSphere->m_ui8VolumeFlags & Volume::k_InUse))
            m_apFreeSpheres.push_back(pSphere);
    FindContacts();
    ListContactsByVolume();
    SendContacts(k_MsgContacts, CKContactAccessorBase::k_VolumePair);
    SendContacts(k_MsgProjectileHits, CKContactAccessorBase::k_ProjectileHit);
}

static bool BoxesTouch(const CKBox& a_rA, const CKBox& a_rB)
{
    return a_rA.minimum.x <= a_rB.maximum.x && a_rA.maximum.x >= a_rB.minimum.x && a_rA.minimum.z <= a_rB.maximum.z &&
           a_rA.maximum.z >= a_rB.minimum.z && a_rA.minimum.y <= a_rB.maximum.y && a_rA.maximum.y >= a_rB.minimum.y;
}

void CKSrvCollision::FindContacts()
{
    m_aContacts.clear();
    std::vector<CKVolumeShape> shapes;
    std::vector<CKBox> boxes;
    for (const CKBoundingVolumeBase* pVolume : m_apVolumes)
    {
        shapes.emplace_back(*pVolume);
        boxes.push_back(shapes.back().GetBox());
    }
    CKBoxTree tree;
    const std::vector<u32> order = tree.Build(boxes);
    const auto findNear = [&](const CKBox& a_rBox, auto a_Function)
    {
        tree.Visit([&](const CKBox& a_rOther) { return BoxesTouch(a_rBox, a_rOther); },
                   [&](u32 a_ui32First, u32 a_ui32End)
                   {
                       for (u32 i = a_ui32First; i < a_ui32End; ++i)
                           a_Function(order[i]);
                   });
    };
    const auto test = [&](CKBoundingVolumeBase& a_rA, const CKVolumeShape& a_rShapeA, CKBoundingVolumeBase& a_rB,
                          const CKVolumeShape& a_rShapeB, u32 a_ui32Type)
    {
        CKVolumeShape::Touch touch;
        if ((a_rA.m_pOwner && a_rA.m_pOwner == a_rB.m_pOwner) || !CKVolumeShape::FindTouch(a_rShapeA, a_rShapeB, touch))
            return;
        m_aContacts.push_back({&a_rA, &a_rB, a_ui32Type,
                               (touch.m_bSwept ? CKContactAccessorBase::k_Swept : CKContactAccessorBase::k_Overlap) |
                                   CKContactAccessorBase::k_NormalValid,
                               touch.m_fDepth, touch.m_vPoint, touch.m_vNormal,
                               a_rShapeA.GetMotion() - a_rShapeB.GetMotion()});
    };

    for (u32 i = 0; i < m_apVolumes.size(); ++i)
        findNear(boxes[i],
                 [&](u32 a_ui32Other)
                 {
                     Volume& rA = *m_apVolumes[i];
                     Volume& rB = *m_apVolumes[a_ui32Other];
                     if (a_ui32Other > i && (rA.m_ui16VolumeMask | rB.m_ui16VolumeMask) != 0 &&
                         !(rA.IsPooledVolume() && rB.IsPooledVolume()))
                         test(rA, shapes[i], rB, shapes[a_ui32Other], CKContactAccessorBase::k_VolumePair);
                 });

    constexpr u8 k_ui8Flying = Volume::k_InUse | Volume::k_Target;
    for (CKDynBSphereProjectile* pSphere : m_apSpheres)
        if ((pSphere->m_ui8VolumeFlags & k_ui8Flying) == k_ui8Flying)
        {
            const CKVolumeShape shape(*pSphere);
            findNear(shape.GetBox(),
                     [&](u32 a_ui32Other)
                     {
                         Volume& rTarget = *m_apVolumes[a_ui32Other];
                         if (rTarget.m_ui8VolumeFlags & Volume::k_Target && !rTarget.IsPooledVolume())
                             test(*pSphere, shape, rTarget, shapes[a_ui32Other],
                                  CKContactAccessorBase::k_ProjectileHit);
                     });
        }
}

void CKSrvCollision::ListContactsByVolume()
{
    m_aVolumeContacts.clear();
    const auto getList = [this](CKBoundingVolumeBase& a_rVolume) -> VolumeContacts&
    {
        const u32 place = a_rVolume.m_ui32PairState - 1;
        if (place < m_aVolumeContacts.size() && m_aVolumeContacts[place].m_pVolume == &a_rVolume)
            return m_aVolumeContacts[place];
        a_rVolume.m_ui32PairState = u32(m_aVolumeContacts.size()) + 1;
        return m_aVolumeContacts.emplace_back(VolumeContacts{&a_rVolume});
    };
    for (const CKContactAccessorBase& contact : m_aContacts)
        for (CKBoundingVolumeBase* pVolume : {contact.m_pVolumeA, contact.m_pVolumeB})
            ++getList(*pVolume).m_ui32Count;
    u32 first = 0;
    for (VolumeContacts& list : m_aVolumeContacts)
    {
        list.m_ui32First = first;
        first += std::exchange(list.m_ui32Count, 0);
    }
    m_apContactsByVolume.resize(first);
    for (CKContactAccessorBase& contact : m_aContacts)
        for (CKBoundingVolumeBase* pVolume : {contact.m_pVolumeA, contact.m_pVolumeB})
        {
            VolumeContacts& list = getList(*pVolume);
            m_apContactsByVolume[list.m_ui32First + list.m_ui32Count++] = &contact;
        }
}

// Every owner hears of all its contacts at once. It may switch and release volumes as it likes.
void CKSrvCollision::SendContacts(u16 a_ui16Message, u32 a_ui32Type)
{
    struct Delivery
    {
        CKBaseObject* pOwner;
        CKContactAccessorBase* pContact;
    };
    std::vector<Delivery> deliveries;
    for (CKContactAccessorBase& contact : m_aContacts)
        if (contact.m_ui32Type == a_ui32Type)
            for (const CKBoundingVolumeBase* pVolume : {contact.m_pVolumeA, contact.m_pVolumeB})
                if (pVolume->m_pOwner &&
                    (a_ui32Type == CKContactAccessorBase::k_VolumePair || pVolume == contact.m_pVolumeB))
                    deliveries.push_back({pVolume->m_pOwner, &contact});

    std::vector<CKContactAccessorBase*> contacts;
    for (auto it = deliveries.begin(); it != deliveries.end();)
    {
        CKBaseObject* pOwner = it->pOwner;
        const auto itEnd = std::stable_partition(
            it, deliveries.end(), [pOwner](const Delivery& a_rDelivery) { return a_rDelivery.pOwner == pOwner; });
        contacts.clear();
        for (; it != itEnd; ++it)
            if (it->pContact->IsActive())
                contacts.push_back(it->pContact);
        CKContactList list = contacts;
        if (!list.empty())
            pOwner->HandleMessage(a_ui16Message, &list);
    }
}
