#pragma once

// Game objects, groups and bundles that lie in the files of sectors. The level's lists hold them only while their
// sector is loaded; in between, it is noted here where each belongs.

#include <unordered_set>
#include <vector>

class CKLoadTables;
class CKUpdatableBase;

class CKSectorMembers
{
public:
    void Find(const CKLoadTables& a_rLevel); // in a level whose links have been checked

    // Takes those that aren't loaded out of the lists, wherever a file or the play has put them.
    void UnlinkAbsent();
    // Those of the sector that has been read take their places. If the level runs already, it starts for them.
    void Join(const CKLoadTables& a_rLevel);
    void Leave(); // and here it stops for them

private:
    using Objects = std::vector<CKUpdatableBase*>;
    using ObjectSet = std::unordered_set<const CKUpdatableBase*>;

    struct List
    {
        enum Kind
        {
            k_Bundles, // of the life service
            k_Updated, // by a bundle
            k_Members, // of a group
            k_ChildGroups,
        };

        Objects GetObjects() const;
        CKUpdatableBase* GetNext(const CKUpdatableBase& a_rObject) const;
        void Add(CKUpdatableBase& a_rObject) const;
        void Remove(CKUpdatableBase& a_rObject) const;

        Kind m_eKind;
        CKUpdatableBase* m_pOwner;
    };
    struct Place
    {
        List m_List;
        CKUpdatableBase* m_pObject;
    };
    // Lists that are linked through the same field: an object stands in one of them.
    struct Family
    {
        std::vector<List> m_aLists;
        std::vector<Place> m_aPlaces; // of the absent
    };

    void UnlinkAbsent(Family& a_rFamily) const;
    void LinkLoaded(Family& a_rFamily) const;
    bool IsAbsent(const CKUpdatableBase* a_pObject) const { return m_Absent.contains(a_pObject); }

    Family m_Updates;
    Family m_Siblings;
    ObjectSet m_Absent;
    Objects m_apLoaded;
};
