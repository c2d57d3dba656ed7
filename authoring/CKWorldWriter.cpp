#include "authoring/CKWorldWriter.h"

#include "core/CKBodyIo.h"
#include "engine/CKLoadTables.h"
#include "engine/CKWorldFiles.h"
#include "platform/File.h"
#include "render/CSGBranch.h"

#include <algorithm>
#include <cstdio>
#include <span>
#include <unordered_map>

namespace
{
constexpr i32 k_i32LevelFile = -1; // among the numbers of sector files

// Null for a class that has no room for one.
CKUniqueId GetIdOrNull(const CKBaseObject& a_rObject)
{
    return a_rObject.GetUid() ? *a_rObject.GetUid() : CKUniqueId();
}

bool HasId(const CKBaseObject& a_rObject)
{
    return !GetIdOrNull(a_rObject).IsNull();
}

bool IsNode(const CKBaseObject& a_rObject)
{
    return a_rObject.GetCategory() == 11;
}

// All objects of the game or of a level, in order, and how files refer to them.
class Inventory : public CKRefCollector, public CKRefWriter
{
public:
    struct Item
    {
        CKBaseObject* m_pObject;
        bool m_bGameObject = false; // listed in the game file, with another body here
        bool m_bPlaced = false;     // in its file whoever refers to it
        i32 m_i32File = k_i32LevelFile;
        u32 m_ui32Ref = k_ui32NullRef;
        std::vector<u32> m_aUsed = {}; // the items that it refers to
    };

    Inventory(CKLoadContext a_eContext, const std::unordered_set<const CKBaseObject*>& a_rGameObjects,
              const CKWorldWriter::Objects& a_rapObjects)
        : m_eContext(a_eContext), m_rGameObjects(a_rGameObjects)
    {
        for (CKBaseObject* pObject : a_rapObjects)
            Add(pObject);
    }

    Item& Add(CKBaseObject* a_pObject)
    {
        const auto [found, bNew] = m_Indexes.emplace(a_pObject, static_cast<u32>(m_aItems.size()));
        if (bNew)
            m_aItems.push_back({a_pObject, m_rGameObjects.contains(a_pObject)});
        return m_aItems[found->second];
    }

    // Adds what the objects refer to, and what those refer to.
    void Complete()
    {
        for (m_Current = 0; m_Current < m_aItems.size(); ++m_Current)
            CKBodyIo::Collect(*this, m_eContext).Body(*m_aItems[m_Current].m_pObject);
    }

    void CollectRef(CKBaseObject& a_rObject) override
    {
        if (m_rGameObjects.contains(&a_rObject))
            return;
        const auto ui32Used = static_cast<u32>(&Add(&a_rObject) - m_aItems.data());
        m_aItems[m_Current].m_aUsed.push_back(ui32Used);
    }

    u32 GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext) override
    {
        const auto found = m_Indexes.find(a_pObject);
        if (found != m_Indexes.end() && !m_aItems[found->second].m_bGameObject)
            return m_aItems[found->second].m_ui32Ref;
        if (!HasId(*a_pObject))
            Complain("an object of class %u/%u is referred to and has no id", a_pObject->GetFullClassId());
        return k_ui32UidRef;
    }

    // Spreads the items over the files of the level and its sectors.
    void Place(const CKWorldWriter::Level& a_rLevel)
    {
        PlaceListed(a_rLevel.m_apObjects, k_i32LevelFile);
        for (const auto& [i32File, rapObjects] : a_rLevel.m_aapSectors)
            PlaceListed(rapObjects, i32File);
        for (std::size_t i = 0; i < m_aItems.size(); ++i)
            if (m_aItems[i].m_bPlaced && m_aItems[i].m_i32File != k_i32LevelFile)
                TakeAlong(i);
        while (MoveSharedItems())
            continue;
    }

    // The next reference to an object of the class; the count goes up.
    u32 MakeRef(CKFullClassId a_ClassId, std::size_t a_Count)
    {
        if (a_Count == k_ui32RefIndexCount)
            Complain("a file can't hold more than 32768 objects of class %u/%u", a_ClassId);
        return MakeObjectRef(a_ClassId, static_cast<u32>(a_Count));
    }

    void Complain(const char* a_szFormat, CKFullClassId a_ClassId)
    {
        m_bGood = false;
        std::fprintf(stderr, a_szFormat, GetCategoryOf(a_ClassId), GetClassIdOf(a_ClassId));
        std::fputc('\n', stderr);
    }

    std::vector<Item> m_aItems;
    bool m_bGood = true; // nothing to complain about

private:
    void PlaceListed(const CKWorldWriter::Objects& a_rapObjects, i32 a_i32File)
    {
        for (CKBaseObject* pObject : a_rapObjects)
        {
            Item& rItem = Add(pObject);
            rItem.m_i32File = a_i32File;
            rItem.m_bPlaced = true;
        }
    }

    // A node follows only into the file of its scene's root: a sector may well refer to a node outside itself.
    bool MayFollow(const Item& a_rItem, i32 a_i32File) const
    {
        if (a_rItem.m_bPlaced || a_rItem.m_i32File != k_i32LevelFile || !a_rItem.m_pObject->IsScenery())
            return false;
        const CSGLeaf* pRoot = CastTo<CSGLeaf>(a_rItem.m_pObject);
        while (pRoot && pRoot->m_pParent)
            pRoot = pRoot->m_pParent;
        return !pRoot || m_aItems[m_Indexes.at(pRoot)].m_i32File == a_i32File;
    }

    void TakeAlong(std::size_t a_Item)
    {
        std::vector<std::size_t> aOpen = {a_Item};
        while (!aOpen.empty())
        {
            const Item& rUser = m_aItems[aOpen.back()];
            aOpen.pop_back();
            for (u32 ui32Used : rUser.m_aUsed)
            {
                Item& rUsed = m_aItems[ui32Used];
                if (!MayFollow(rUsed, rUser.m_i32File))
                    continue;
                rUsed.m_i32File = rUser.m_i32File;
                aOpen.push_back(ui32Used);
            }
        }
    }

    // What is used from outside its sector belongs to the level. Nodes stay where their scene is.
    bool MoveSharedItems()
    {
        bool bMoved = false;
        for (const Item& rUser : m_aItems)
            for (u32 ui32Used : rUser.m_aUsed)
            {
                Item& rUsed = m_aItems[ui32Used];
                if (rUsed.m_i32File == k_i32LevelFile || rUsed.m_i32File == rUser.m_i32File || rUsed.m_bPlaced ||
                    IsNode(*rUsed.m_pObject))
                    continue;
                rUsed.m_i32File = k_i32LevelFile;
                bMoved = true;
            }
        return bMoved;
    }

    CKLoadContext m_eContext;
    const std::unordered_set<const CKBaseObject*>& m_rGameObjects;
    std::unordered_map<const CKBaseObject*, u32> m_Indexes;
    std::size_t m_Current = 0; // the item whose references are collected
};

// Levels refer to the objects of the game file by id, so one that has none gets it from its place there.
void AddGameObject(CKGameFileHeader::Class& a_rClass, CKBaseObject& a_rObject)
{
    constexpr u32 k_ui32GameMark = 0x454D4147; // "GAME"
    if (a_rClass.m_bCreated)
    {
        if (!HasId(a_rObject))
            a_rObject.SetUid({a_rClass.m_ui32Count, a_rClass.m_FullId, 0, k_ui32GameMark});
        a_rClass.m_aUids.push_back(GetIdOrNull(a_rObject));
    }
    ++a_rClass.m_ui32Count;
}

// Numbers the game's objects, and answers them class by class as the header lists them.
std::vector<CKWorldWriter::Objects> ListGameClasses(CKGameFileHeader& a_rHeader, Inventory& a_rInventory)
{
    std::vector<CKGameFileHeader::Class>& raClasses = a_rHeader.m_aClasses;
    std::vector<CKWorldWriter::Objects> aapObjects;
    for (Inventory::Item& rItem : a_rInventory.m_aItems)
    {
        const CKFullClassId classId = rItem.m_pObject->GetFullClassId();
        const auto found = std::ranges::find(raClasses, classId, &CKGameFileHeader::Class::m_FullId);
        const auto index = static_cast<std::size_t>(found - raClasses.begin());
        if (found == raClasses.end())
        {
            raClasses.push_back({classId, 0, rItem.m_pObject->IsFileOwned() != 0, {}});
            aapObjects.emplace_back();
        }
        rItem.m_ui32Ref = a_rInventory.MakeRef(classId, raClasses[index].m_ui32Count);
        AddGameObject(raClasses[index], *rItem.m_pObject);
        aapObjects[index].push_back(rItem.m_pObject);
    }
    return aapObjects;
}

// Numbers a level's objects: those of the level's own file first, then sector by sector.
void FillTables(CKLoadTables& a_rTables, Inventory& a_rInventory, i32 a_i32File)
{
    for (Inventory::Item& rItem : a_rInventory.m_aItems)
    {
        if (rItem.m_i32File != a_i32File)
            continue;
        const CKFullClassId classId = rItem.m_pObject->GetFullClassId();
        CKLoadClassRecord& rRecord = a_rTables.Add(classId);
        rRecord.m_bCreated = rItem.m_pObject->IsFileOwned() != 0;
        if (rItem.m_bGameObject)
        {
            rRecord.m_apExternals.push_back(rItem.m_pObject);
            rRecord.m_ui16ExternalCount = static_cast<u16>(rRecord.m_apExternals.size());
            rRecord.m_bHasUids = true;
            continue;
        }
        rItem.m_ui32Ref = a_rInventory.MakeRef(classId, rRecord.m_ui16CreateCount);
        rRecord.m_Objects.Add(rItem.m_pObject);
        ++rRecord.m_ui16CreateCount;
        if (a_i32File != k_i32LevelFile)
            continue;
        ++rRecord.m_Level.m_ui16Count;
        rRecord.m_bHasUids = rRecord.m_bHasUids || (rRecord.m_bCreated && HasId(*rItem.m_pObject));
    }
}

void ListUids(CKLoadTables& a_rTables)
{
    for (CKLoadCategoryTable& rTable : a_rTables.m_aCategoryTables)
        for (CKLoadClassRecord& rRecord : rTable)
        {
            if (!rRecord.m_bHasUids)
                continue;
            std::vector<CKBaseObject*> apObjects = rRecord.m_apExternals;
            for (u32 i = 0; i < rRecord.m_Level.m_ui16Count; ++i)
                apObjects.push_back(rRecord.m_Objects.GetObject(i));
            for (const CKBaseObject* pObject : apObjects)
                rRecord.m_aUids.push_back(GetIdOrNull(*pObject));
        }
}

void SelectSector(CKLoadTables& a_rTables, const Inventory& a_rInventory, i32 a_i32File)
{
    for (CKLoadCategoryTable& rTable : a_rTables.m_aCategoryTables)
        for (CKLoadClassRecord& rRecord : rTable)
            rRecord.m_Sector = {};
    for (const Inventory::Item& rItem : a_rInventory.m_aItems)
        if (rItem.m_i32File == a_i32File)
        {
            CKLoadClassRecord::Part& rPart = a_rTables.Add(rItem.m_pObject->GetFullClassId()).m_Sector;
            if (rPart.m_ui16Count++ == 0)
                rPart.m_ui16First = static_cast<u16>(GetIndexOfRef(rItem.m_ui32Ref));
        }
}

bool WriteAll()
{
    return true;
}
} // namespace

bool CKWorldWriter::WriteFile(const std::string& a_sName, const std::vector<u8>& a_raBytes) const
{
    const std::filesystem::path path = platform::ResolveName(m_Folder.string(), a_sName);
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    platform::File file;
    const bool bWritten = file.Open(path, platform::FileMode::Create) &&
                          file.Write(0, std::as_bytes(std::span(a_raBytes))) == a_raBytes.size();
    if (file.Close() && bWritten)
        return true;
    std::fprintf(stderr, "%s can't be written\n", path.c_str());
    return false;
}

bool CKWorldWriter::WriteGame(CKFullClassId a_GameManager, const Objects& a_rapObjects, const CKUniqueId& a_rId)
{
    m_GameObjects.clear();
    Inventory inventory(CKLoadContext::Game, m_GameObjects, a_rapObjects);
    inventory.Complete();

    CKGameFileHeader header;
    header.m_ui32ObjectCount = static_cast<u32>(inventory.m_aItems.size());
    header.m_Id = a_rId;
    header.m_ui32GameManager = GetClassIdOf(a_GameManager);
    const std::vector<Objects> aapObjects = ListGameClasses(header, inventory);

    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, &inventory, CKLoadContext::Game);
    io.Fields(header);
    for (const Objects& rapObjects : aapObjects)
        for (CKBaseObject* pObject : rapObjects)
            io.Body(*pObject);
    for (const Inventory::Item& rItem : inventory.m_aItems)
        if (rItem.m_pObject->IsFileOwned() != 0)
            m_GameObjects.insert(rItem.m_pObject);
    return inventory.m_bGood && !io.IsDamaged() && WriteFile(GetGameFileName(), aBytes);
}

bool CKWorldWriter::WriteLevel(i32 a_i32Level, const Level& a_rLevel)
{
    Inventory inventory(CKLoadContext::Level, m_GameObjects, a_rLevel.m_apObjects);
    for (const auto& [i32File, rapObjects] : a_rLevel.m_aapSectors)
        for (CKBaseObject* pObject : rapObjects)
            inventory.Add(pObject);
    inventory.Complete();
    inventory.Place(a_rLevel);

    CKLoadTables tables;
    tables.m_Id = a_rLevel.m_Id;
    tables.m_ui32ReserveSize = a_rLevel.m_ui32ReserveSize;
    FillTables(tables, inventory, k_i32LevelFile);
    for (const auto& [i32File, rapObjects] : a_rLevel.m_aapSectors)
        FillTables(tables, inventory, i32File);
    ListUids(tables);
    if (!inventory.m_bGood)
        return false;

    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, &inventory, CKLoadContext::Level);
    tables.TransferHeader(io);
    tables.TransferBodies(io, CKLevelFile::Level, WriteAll);
    bool bGood = WriteFile(GetLevelFileName(a_i32Level), aBytes);
    for (const auto& [i32File, rapObjects] : a_rLevel.m_aapSectors)
    {
        SelectSector(tables, inventory, i32File);
        aBytes.clear();
        tables.TransferSectorHeader(io);
        tables.TransferBodies(io, CKLevelFile::Sector, WriteAll);
        bGood = WriteFile(GetSectorFileName(a_i32Level, i32File), aBytes) && bGood;
    }
    return inventory.m_bGood && !io.IsDamaged() && bGood;
}

bool CKWorldWriter::WriteTexts(u32 a_ui32Language, const Objects& a_rapObjects)
{
    return WriteTexts(GetTextFileName(a_ui32Language), CKLoadContext::GlobalTexts, a_rapObjects);
}

bool CKWorldWriter::WriteTexts(u32 a_ui32Language, i32 a_i32Level, const Objects& a_rapObjects)
{
    return WriteTexts(GetTextFileName(a_ui32Language, a_i32Level), CKLoadContext::LevelTexts, a_rapObjects);
}

bool CKWorldWriter::WriteTexts(const std::string& a_sName, CKLoadContext a_eContext, const Objects& a_rapObjects) const
{
    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, nullptr, a_eContext);
    io.Unused(static_cast<u32>(a_rapObjects.size()));
    for (CKBaseObject* pObject : a_rapObjects)
    {
        io.Unused(pObject->GetCategory());
        io.Unused(pObject->GetClassId());
        io.Body(*pObject);
    }
    return !io.IsDamaged() && WriteFile(a_sName, aBytes);
}
