#pragma once

// The classes of a level and their objects, in the order in which its files count them. References in these files are
// indexes into the tables. The same functions read the files and write them.

#include "core/CKClassRegistry.h"
#include "engine/CKFileObjects.h"

#include <array>
#include <functional>
#include <vector>

// A level is stored in one file for itself and one for each sector that comes and goes.
enum class CKLevelFile : u8
{
    Level,
    Sector,
};

// A class that the level creates for itself and all its sectors, or one whose objects exist already and are filled.
struct CKLoadClassRecord
{
    // The objects whose bodies one file holds.
    struct Part
    {
        bool Holds(u32 a_ui32Index) const { return a_ui32Index - m_ui16First < m_ui16Read; }

        u16 m_ui16First = 0;
        u16 m_ui16Count = 0;
        u16 m_ui16Read = 0; // fewer than the count when reading was given up
    };

    void TransferHeader(CKBodyIo& a_rIo);

    Part& GetPart(CKLevelFile a_eFile) { return a_eFile == CKLevelFile::Level ? m_Level : m_Sector; }
    bool HasGroup(CKLevelFile a_eFile) const;

    bool m_bCreated = true;
    bool m_bHasUids = false;
    u16 m_ui16CreateCount = 0;
    u16 m_ui16ExternalCount = 0;
    Part m_Level;
    Part m_Sector; // of the sector file that was read last; only whoever reads or unloads sectors looks at it
    CKFileObjects m_Objects;
    std::vector<CKBaseObject*> m_apExternals; // objects of the game file with a body in this level
    std::vector<CKUniqueId> m_aUids;          // external objects first; forgotten when the objects have them
};

using CKLoadCategoryTable = std::vector<CKLoadClassRecord>; // by class id

class CKLoadTables
{
public:
    // Answers false to end reading before the next body.
    using GoOn = std::function<bool()>;
    using BeforeBody = std::function<void(CKBaseObject&)>;

    void TransferHeader(CKBodyIo& a_rIo);
    void TransferSectorHeader(CKBodyIo& a_rIo);
    // False when reading has ended before the last body.
    bool TransferBodies(CKBodyIo& a_rIo, CKLevelFile a_eFile, const GoOn& a_rGoOn, const BeforeBody& a_rBefore = {});

    // After the header of the level has been read.
    // Whether all its bodies follow.
    bool HoldsAllBodies(CKBodyIo a_Io) const;
    // Creates the level's own objects and finds the others.
    void CreateObjects();
    void DestroyObjects();

    // Reach every object that was read.
    void CheckLinks(CKLevelFile a_eFile);
    void AfterLoad(CKLevelFile a_eFile, const GoOn& a_rGoOn);
    void Unload(CKLevelFile a_eFile);

    // Null for a class that the level doesn't count.
    const CKLoadClassRecord* Find(CKFullClassId a_ClassId) const
    {
        const u32 ui32Category = GetCategoryOf(a_ClassId);
        if (ui32Category >= m_aCategoryTables.size())
            return nullptr;
        const CKLoadCategoryTable& rTable = m_aCategoryTables[ui32Category];
        return GetClassIdOf(a_ClassId) < rTable.size() ? &rTable[GetClassIdOf(a_ClassId)] : nullptr;
    }
    CKLoadClassRecord& Add(CKFullClassId a_ClassId);

    CKUniqueId m_Id;
    u32 m_ui32ReserveSize = 0; // memory that is set aside while the level is loaded
    std::array<CKLoadCategoryTable, CKClassRegistry::k_ui32CategoryCount> m_aCategoryTables;

private:
    std::size_t CountLevelBodies() const;
};
