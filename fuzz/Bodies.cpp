#include "fuzz/Bodies.h"

#include "core/CKBodyIo.h"
#include "engine/CKWorldFiles.h"

#include <algorithm>
#include <deque>

// Is read in the place of every object of a class.
class Bodies::StandIn : public CKBaseObject
{
public:
    StandIn(Bodies& a_rBodies, CKFullClassId a_ClassId) : m_rBodies(a_rBodies), m_ClassId(a_ClassId) {}

    u32 GetCategory() const override { return GetCategoryOf(m_ClassId); }
    u32 GetClassId() const override { return GetClassIdOf(m_ClassId); }
    void TransferBody(CKBodyIo& a_rIo) override { m_rBodies.Take(a_rIo, m_ClassId); }

private:
    Bodies& m_rBodies;
    CKFullClassId m_ClassId;
};

void Bodies::Body::Replace(std::size_t a_Place, std::size_t a_Count, std::span<const u8> a_aNew)
{
    constexpr std::string_view k_sChunkMark = "KCHK"; // between a chunk's size and its data
    const std::string_view sBefore(reinterpret_cast<const char*>(m_aBytes.data()), a_Place);
    u32 ui32Size = 0;
    for (std::size_t mark = sizeof(ui32Size); (mark = sBefore.find(k_sChunkMark, mark)) != sBefore.npos; ++mark)
    {
        u8* pSize = &m_aBytes[mark - sizeof(ui32Size)];
        std::memcpy(&ui32Size, pSize, sizeof(ui32Size));
        if (const std::size_t end = mark + k_sChunkMark.size() + ui32Size; end >= a_Place)
            ui32Size += u32(a_aNew.size() - std::min(a_Count, end - a_Place));
        std::memcpy(pSize, &ui32Size, sizeof(ui32Size));
    }
    const auto first = m_aBytes.begin() + std::ptrdiff_t(a_Place);
    m_aBytes.insert(m_aBytes.erase(first, first + std::ptrdiff_t(a_Count)), a_aNew.begin(), a_aNew.end());
}

Bodies::Bodies(const Archive& a_rWorld, const Archive::File& a_rFile) : m_aFile(a_rFile.m_aBytes)
{
    CKBodyIo io = CKBodyIo::Read(m_aFile, nullptr, CKLoadContext::Level);
    const std::string_view sKind = a_rFile.GetKind();
    if (sKind == "game")
        FindInGame(io);
    else if (sKind == "texts")
        FindInTexts(io);
    else if (sKind == "level")
        FindInLevel(io);
    else if (sKind == "sector")
        FindInSector(io, a_rWorld);
}

Bodies::Bodies(std::span<const u8> a_aBytes, u32 a_ui32Block) : m_aFile(a_aBytes)
{
    CKBodyIo io = CKBodyIo::Read(m_aFile, nullptr, CKLoadContext::Profile);
    io.Seek(a_ui32Block);
    u32 ui32Count = 0;
    io.Fields(ui32Count);
    for (u32 i = 0; i < ui32Count && !io.IsDamaged(); ++i)
    {
        CKObjectRef ref = k_ui32NullRef;
        CKUniqueId uid;
        io.Fields(ref);
        if (ref == k_ui32UidRef)
            io.Fields(uid);
        StandIn standIn(*this, GetClassOfRef(ref));
        io.Body(standIn);
    }
}

std::vector<u8> Bodies::Join() const
{
    std::vector<u8> aFile;
    const auto append = [&](std::span<const u8> a_aBytes)
    { aFile.insert(aFile.end(), a_aBytes.begin(), a_aBytes.end()); };
    for (const Body& rBody : m_aBodies)
    {
        append(rBody.m_aBefore);
        const auto ui32End = u32(aFile.size() + sizeof(u32) + rBody.m_aBytes.size());
        append({reinterpret_cast<const u8*>(&ui32End), sizeof(ui32End)});
        append(rBody.m_aBytes);
    }
    append(m_aFile.subspan(m_Taken));
    return aFile;
}

void Bodies::FindInGame(CKBodyIo& a_rIo)
{
    CKGameFileHeader header;
    a_rIo.Fields(header);
    for (const CKGameFileHeader::Class& rClass : header.m_aClasses)
    {
        StandIn standIn(*this, rClass.m_FullId);
        for (u32 i = 0; i < rClass.m_ui32Count; ++i)
            a_rIo.Body(standIn);
    }
}

void Bodies::FindInTexts(CKBodyIo& a_rIo)
{
    a_rIo.Unused<u32>();
    for (u32 ui32Category = 0, ui32ClassId = 0; !a_rIo.IsDamaged() && a_rIo.GetBytesLeft() != 0;)
    {
        a_rIo.Fields(ui32Category, ui32ClassId);
        StandIn standIn(*this, MakeFullClassId(ui32Category, ui32ClassId));
        a_rIo.Body(standIn);
    }
}

void Bodies::FindInLevel(CKBodyIo& a_rIo)
{
    CKLoadTables tables;
    tables.TransferHeader(a_rIo);
    FindByTables(a_rIo, tables, CKLevelFile::Level);
}

void Bodies::FindInSector(CKBodyIo& a_rIo, const Archive& a_rWorld)
{
    const auto level = std::ranges::find(a_rWorld.m_aFiles, "level", &Archive::File::GetKind);
    if (level == a_rWorld.m_aFiles.end())
        return;
    CKBodyIo levelIo = CKBodyIo::Read(level->m_aBytes, nullptr, CKLoadContext::Level);
    CKLoadTables tables;
    tables.TransferHeader(levelIo);
    tables.TransferSectorHeader(a_rIo);
    FindByTables(a_rIo, tables, CKLevelFile::Sector);
}

void Bodies::FindByTables(CKBodyIo& a_rIo, CKLoadTables& a_rTables, CKLevelFile a_eFile)
{
    constexpr u32 k_ui32MostOfOneClass = 64;
    std::deque<StandIn> standIns;
    for (u32 ui32Category = 0; ui32Category < a_rTables.m_aCategoryTables.size(); ++ui32Category)
        for (u32 i = 0; i < a_rTables.m_aCategoryTables[ui32Category].size(); ++i)
            if (CKLoadClassRecord& rRecord = a_rTables.m_aCategoryTables[ui32Category][i]; rRecord.HasGroup(a_eFile))
            {
                StandIn* pStandIn = &standIns.emplace_back(*this, MakeFullClassId(ui32Category, i));
                rRecord.m_apExternals.assign(k_ui32MostOfOneClass, pStandIn);
                for (u32 ui32Object = 0; ui32Object < k_ui32MostOfOneClass; ++ui32Object)
                    rRecord.m_Objects.Add(pStandIn);
            }
    a_rTables.TransferBodies(a_rIo, a_eFile, [&] { return !a_rIo.IsDamaged(); });
}

void Bodies::Take(CKBodyIo& a_rIo, CKFullClassId a_ClassId)
{
    if (a_rIo.IsDamaged())
        return;
    const u8* pFirst = m_aFile.data() + a_rIo.Tell();
    m_aBodies.push_back(
        {a_ClassId, {m_aFile.data() + m_Taken, pFirst - sizeof(u32)}, {pFirst, pFirst + a_rIo.GetBytesLeft()}});
    m_Taken = a_rIo.Tell() + a_rIo.GetBytesLeft();
    a_rIo.Seek(u32(m_Taken));
}
