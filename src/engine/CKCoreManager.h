#pragma once

// Finds objects across files by their unique ids, moves game objects between groups and switches them on and off, and
// changes the language.

#include "core/CKBaseObject.h"
#include "engine/CKClaimList.h"

#include <array>
#include <vector>

class CKGroupRoot;
class CKGrpBase;
class CKHkBase;
class CKSectorObjectBase;
class CKServiceLife;

class CKCoreManager : public CKClass<CKCoreManager, CKBaseObject, 12, 9>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    // Objects that exist whatever file is loaded: the level, the game manager and what it owns, the root group.
    bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) override;
    // The loaded level's first object of a class; null when there is none.
    CKBaseObject* FindFileObject(CKFullClassId a_FullId) const;

    // Objects without an id are left out. Of several with one id, the newest is found.
    void AddUidObject(CKBaseObject* a_pObject);
    void RemoveUidObject(CKBaseObject* a_pObject);
    CKBaseObject* FindUidObject(const CKUniqueId& a_rId) const;
    void FreeUidTable();

    // False: the group doesn't take the object, or doesn't let it go. An object that can't move stays where it is.
    bool AddToGroup(CKHkBase* a_pObject, CKGrpBase* a_pGroup);
    bool RemoveFromGroupIfAllowed(CKHkBase* a_pObject, CKGrpBase* a_pGroup);
    void RemoveFromGroup(CKHkBase* a_pObject, CKGrpBase* a_pGroup);
    bool MoveToGroup(CKHkBase* a_pObject, CKGrpBase* a_pNewGroup, CKGrpBase* a_pOldGroup);

    // Switches a group, or a member of a group, on or off.
    void SetObjectActive(CKGrpBase* a_pGroup, bool a_bActive);
    void SetObjectActiveIfChanged(CKSectorObjectBase* a_pObject, bool a_bActive, CKGrpBase* a_pGroup);

    // Whoever is held stands still until nobody holds him any more. Owners who go let go of everybody.
    void SetObjectHeld(CKBaseObject& a_rWho, CKSectorObjectBase* a_pObject, bool a_bHeld);
    bool IsObjectHeldBy(const CKBaseObject& a_rWho, const CKSectorObjectBase& a_rObject) const;
    void ReleaseObjectsOf(CKBaseObject& a_rWho);
    void ReleaseObjectsOfSector(u32 a_ui32Sector); // that somebody there holds
    void ReleaseAllObjects();

    // Reads all texts anew, unless the language is the current one. The value goes to OnLanguageLoaded.
    void SetLanguage(u32 a_ui32Language, u32 a_ui32Value);
    void BroadcastLanguageUnloading();
    void BroadcastLanguageLoaded(u32 a_ui32Value);

    CKGroupRoot* m_pRootGroup = nullptr;
    CKServiceLife* m_pServiceLife = nullptr;

private:
    struct UidEntry
    {
        CKUniqueId m_Id;
        CKBaseObject* m_pObject;
    };
    using Bucket = std::vector<UidEntry>; // newest last
    struct Hold
    {
        CKSectorObjectBase* m_pObject;
        CKClaimList m_Holders;
        bool m_bBegins = true; // until its OnHold has returned
    };

    static std::size_t GetBucketIndex(const CKUniqueId& a_rId);
    void FreeUnheldObjects();

    std::array<Bucket, 2039> m_aBuckets; // 100,000 ids make 50 to a bucket
    std::vector<Hold> m_aHolds;
};
