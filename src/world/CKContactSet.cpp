#include "world/CKContactSet.h"

#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "render/CKDynBSphereProjectile.h"

#include <utility>

using Contact = CKContactAccessorBase;
using Volume = CKBoundingVolumeBase;

void CKContactSet::Find(std::span<Volume* const> a_apVolumes, std::span<CKDynBSphereProjectile* const> a_apSpheres)
{
    Clear();
    m_aShapes.clear();
    m_aBoxes.clear();
    for (const Volume* pVolume : a_apVolumes)
        m_aBoxes.push_back(m_aShapes.emplace_back(*pVolume).GetBox());
    m_Tree.Build(m_aBoxes, m_aui32TreeOrder);

    FindPairs(a_apVolumes);
    for (CKDynBSphereProjectile* pSphere : a_apSpheres)
        if (pSphere->HasVolumeFlags(Volume::k_InUse | Volume::k_Target))
            FindHits(*pSphere, a_apVolumes);
    ListByVolume();
}

template <class Function>
void CKContactSet::ForVolumesNear(const CKBox& a_rBox, Function a_Function) const
{
    const auto touches = [&](const CKBox& a_rOther) { return BoxesTouch(a_rBox, a_rOther); };
    m_Tree.Visit(touches,
                 [&](u32 a_ui32Item)
                 {
                     if (const u32 index = m_aui32TreeOrder[a_ui32Item]; touches(m_aBoxes[index]))
                         a_Function(index);
                 });
}

void CKContactSet::FindPairs(std::span<Volume* const> a_apVolumes)
{
    for (u32 i = 0; i < a_apVolumes.size() && m_aContacts.size() < k_MostContacts; ++i)
        ForVolumesNear(m_aBoxes[i],
                       [&](u32 a_ui32Other)
                       {
                           Volume& rA = *a_apVolumes[i];
                           Volume& rB = *a_apVolumes[a_ui32Other];
                           if (a_ui32Other > i && (rA.m_ui16VolumeMask | rB.m_ui16VolumeMask) != 0 &&
                               !(rA.IsPooledVolume() && rB.IsPooledVolume()))
                               TestPair(rA, m_aShapes[i], rB, m_aShapes[a_ui32Other], Contact::k_VolumePair);
                       });
}

void CKContactSet::FindHits(CKDynBSphereProjectile& a_rSphere, std::span<Volume* const> a_apVolumes)
{
    const CKVolumeShape shape(a_rSphere);
    ForVolumesNear(shape.GetBox(),
                   [&](u32 a_ui32Target)
                   {
                       Volume& rTarget = *a_apVolumes[a_ui32Target];
                       if (rTarget.HasVolumeFlags(Volume::k_Target) && !rTarget.IsPooledVolume())
                           TestPair(a_rSphere, shape, rTarget, m_aShapes[a_ui32Target], Contact::k_ProjectileHit);
                   });
}

void CKContactSet::TestPair(Volume& a_rA, const CKVolumeShape& a_rShapeA, Volume& a_rB, const CKVolumeShape& a_rShapeB,
                            Contact::Type a_eType)
{
    if (m_aContacts.size() == k_MostContacts)
        return;
    CKVolumeShape::Touch touch;
    if ((a_rA.m_pOwner && a_rA.m_pOwner == a_rB.m_pOwner) || !CKVolumeShape::FindTouch(a_rShapeA, a_rShapeB, touch))
        return;
    const u32 flags = (touch.m_bSwept ? Contact::k_Swept : Contact::k_Overlap) | Contact::k_NormalValid;
    m_aContacts.push_back({&a_rA, &a_rB, a_eType, flags, touch.m_fDepth, touch.m_vPoint, touch.m_vNormal,
                           a_rShapeA.GetMotion() - a_rShapeB.GetMotion()});
}

// Counts the contacts of each volume, gives each list its room, and fills it.
void CKContactSet::ListByVolume()
{
    for (const Contact& contact : m_aContacts)
        for (Volume* pVolume : {contact.m_pVolumeA, contact.m_pVolumeB})
        {
            if (!IsListed(*pVolume))
            {
                m_aLists.push_back({pVolume});
                pVolume->m_ui32PairState = u32(m_aLists.size());
            }
            ++m_aLists[pVolume->m_ui32PairState - 1].m_ui32Count;
        }

    u32 first = 0;
    for (List& rList : m_aLists)
    {
        rList.m_ui32First = first;
        first += std::exchange(rList.m_ui32Count, 0);
    }
    m_apByVolume.resize(first);

    for (Contact& rContact : m_aContacts)
        for (const Volume* pVolume : {rContact.m_pVolumeA, rContact.m_pVolumeB})
        {
            List& rList = m_aLists[pVolume->m_ui32PairState - 1];
            m_apByVolume[rList.m_ui32First + rList.m_ui32Count++] = &rContact;
        }
}

// A volume's pair state may be that of an earlier frame.
bool CKContactSet::IsListed(const Volume& a_rVolume) const
{
    const u32 place = a_rVolume.m_ui32PairState - 1;
    return place < m_aLists.size() && m_aLists[place].m_pVolume == &a_rVolume;
}

CKContactList CKContactSet::GetContacts(const Volume& a_rVolume) const
{
    if (!IsListed(a_rVolume))
        return {};
    const List& list = m_aLists[a_rVolume.m_ui32PairState - 1];
    return CKContactList(m_apByVolume).subspan(list.m_ui32First, list.m_ui32Count);
}

void CKContactSet::Send(u16 a_ui16Message, Contact::Type a_eType)
{
    m_aDeliveries.clear();
    for (Contact& rContact : m_aContacts)
        if (rContact.m_ui32Type == a_eType)
        {
            if (a_eType == Contact::k_VolumePair)
                m_aDeliveries.push_back({rContact.m_pVolumeA->m_pOwner, &rContact});
            m_aDeliveries.push_back({rContact.m_pVolumeB->m_pOwner, &rContact});
        }

    for (std::size_t i = 0; i < m_aDeliveries.size(); ++i)
    {
        CKBaseObject* pOwner = m_aDeliveries[i].m_pOwner;
        if (!pOwner)
            continue;
        m_apOfOwner.clear();
        for (Delivery& rDelivery : std::span(m_aDeliveries).subspan(i))
            if (rDelivery.m_pOwner == pOwner)
            {
                rDelivery.m_pOwner = nullptr;
                if (rDelivery.m_pContact->IsActive())
                    m_apOfOwner.push_back(rDelivery.m_pContact);
            }
        if (CKContactList contacts = m_apOfOwner; !contacts.empty())
            SendRecord(*pOwner, a_ui16Message, contacts);
    }
}

void CKContactSet::Clear()
{
    m_aContacts.clear();
    m_aLists.clear();
    m_aDeliveries.clear();
}
