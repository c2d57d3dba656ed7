#pragma once

// The contacts of one frame: finds them, lists them by volume and tells the owners. It keeps its memory from frame to
// frame.

#include "world/CKBoxTree.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKVolumeShape.h"

class CKBaseObject;
class CKDynBSphereProjectile;

class CKContactSet
{
public:
    // In one frame. Volumes in a heap would make millions.
    static constexpr std::size_t k_MostContacts = 8192;

    // Those among the volumes, and those between the spheres that fly and the volumes that are targets.
    void Find(std::span<CKBoundingVolumeBase* const> a_apVolumes, std::span<CKDynBSphereProjectile* const> a_apSpheres);
    CKContactList GetContacts(const CKBoundingVolumeBase& a_rVolume) const;
    // Every owner hears of all its contacts of the type at once; of a projectile's, only the target's owner. It may
    // switch and release volumes as it likes, and clear the set.
    void Send(u16 a_ui16Message, CKContactAccessorBase::Type a_eType);
    void Clear();

private:
    struct List
    {
        const CKBoundingVolumeBase* m_pVolume = nullptr;
        u32 m_ui32First = 0;
        u32 m_ui32Count = 0;
    };
    struct Delivery
    {
        CKBaseObject* m_pOwner = nullptr; // null: nobody is left to tell
        CKContactAccessorBase* m_pContact = nullptr;
    };

    void FindPairs(std::span<CKBoundingVolumeBase* const> a_apVolumes);
    void FindHits(CKDynBSphereProjectile& a_rSphere, std::span<CKBoundingVolumeBase* const> a_apVolumes);
    // Calls the function with the index of every volume whose box touches this one.
    template <class Function>
    void ForVolumesNear(const CKBox& a_rBox, Function a_Function) const;
    void TestPair(CKBoundingVolumeBase& a_rA, const CKVolumeShape& a_rShapeA, CKBoundingVolumeBase& a_rB,
                  const CKVolumeShape& a_rShapeB, CKContactAccessorBase::Type a_eType);
    void ListByVolume();
    bool IsListed(const CKBoundingVolumeBase& a_rVolume) const;

    std::vector<CKVolumeShape> m_aShapes; // of the volumes, like the boxes
    std::vector<CKBox> m_aBoxes;
    CKBoxTree m_Tree;
    std::vector<u32> m_aui32TreeOrder;

    std::vector<CKContactAccessorBase> m_aContacts;
    std::vector<List> m_aLists; // a volume's pair state is its place here, from 1 on
    std::vector<CKContactAccessorBase*> m_apByVolume;

    std::vector<Delivery> m_aDeliveries;
    std::vector<CKContactAccessorBase*> m_apOfOwner;
};
