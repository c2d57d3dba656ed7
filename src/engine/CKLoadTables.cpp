#include "engine/CKLoadTables.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKWorldFiles.h"

#include <algorithm>

namespace
{
// Bodies lie in this order, dictionaries first: other objects look things up in them while they are read.
constexpr std::array<u32, CKClassRegistry::k_ui32CategoryCount> k_aBodyOrder = {9, 0, 1,  2,  3,  4,  5, 6,
                                                                                7, 8, 10, 11, 12, 13, 14};

// Bodies one after the other, until the file ends or somebody has enough.
class BodyPass
{
public:
    // Bodies that nobody takes are passed over.
    BodyPass(CKBodyIo& a_rIo, const CKLoadTables::GoOn& a_rGoOn, const CKLoadTables::BeforeBody* a_pBefore)
        : m_rIo(a_rIo), m_rGoOn(a_rGoOn), m_pBefore(a_pBefore)
    {
    }

    bool IsStopped() const { return m_bStopped; }
    // Asked where more has to follow.
    bool GoesOn()
    {
        if (!m_bStopped && m_rIo.IsReading() && m_rIo.GetBytesLeft() == 0)
            Stop("ends before the last object");
        m_bStopped = m_bStopped || !m_rGoOn();
        return !m_bStopped;
    }

    // Answers whether the group held a body.
    bool TransferGroup(CKLoadClassRecord& a_rRecord, CKLevelFile a_eFile, CKFullClassId a_ClassId)
    {
        u32 ui32Bodies = 0;
        m_rIo.Unused<u32>();
        if (a_rRecord.m_bCreated && a_eFile == CKLevelFile::Level)
        {
            m_rIo.Fields(a_rRecord.m_ui16ExternalCount);
            const auto& rapExternals = a_rRecord.m_apExternals;
            while (ui32Bodies < a_rRecord.m_ui16ExternalCount &&
                   TransferBody(ui32Bodies < rapExternals.size() ? rapExternals[ui32Bodies] : nullptr, a_ClassId))
                ++ui32Bodies;
        }
        CKLoadClassRecord::Part& rPart = a_rRecord.GetPart(a_eFile);
        if (a_rRecord.m_bCreated)
            m_rIo.Fields(rPart.m_ui16First);
        if (a_eFile == CKLevelFile::Sector &&
            rPart.m_ui16First < a_rRecord.m_Level.m_ui16First + a_rRecord.m_Level.m_ui16Count)
            Stop("a sector claims objects of its level"); // which are in use meanwhile
        rPart.m_ui16Read = 0;
        while (rPart.m_ui16Read < rPart.m_ui16Count &&
               TransferBody(a_rRecord.m_Objects.GetObject(u32(rPart.m_ui16First) + rPart.m_ui16Read), a_ClassId))
            ++rPart.m_ui16Read;
        return ui32Bodies + rPart.m_ui16Read > 0;
    }

private:
    bool TransferBody(CKBaseObject* a_pObject, CKFullClassId a_ClassId)
    {
        if (!GoesOn())
            return false;
        if (!m_pBefore)
        {
            PassBody(m_rIo);
            return !m_rIo.IsDamaged();
        }
        if (a_pObject && *m_pBefore)
            (*m_pBefore)(*a_pObject);
        if (a_pObject)
            m_rIo.Body(*a_pObject);
        else
            m_rIo.SkipBody(a_ClassId);
        return true;
    }

    void Stop(const char* a_szDamage)
    {
        m_rIo.MarkDamaged(a_szDamage);
        m_bStopped = true;
    }

    CKBodyIo& m_rIo;
    const CKLoadTables::GoOn& m_rGoOn;
    const CKLoadTables::BeforeBody* const m_pBefore; // null: nobody takes any
    bool m_bStopped = false;
};

template <class Function>
void ForEachRead(CKLoadClassRecord& a_rRecord, CKLevelFile a_eFile, Function a_Function)
{
    const CKLoadClassRecord::Part& rPart = a_rRecord.GetPart(a_eFile);
    for (u32 i = 0; i < rPart.m_ui16Read; ++i)
        if (CKBaseObject* pObject = a_rRecord.m_Objects.GetObject(rPart.m_ui16First + i))
            a_Function(*pObject);
}

// With the objects of the game file that have a body in the level's.
template <class Function>
void ForEachBody(CKLoadClassRecord& a_rRecord, CKLevelFile a_eFile, Function a_Function)
{
    if (a_eFile == CKLevelFile::Level)
        for (CKBaseObject* pObject : a_rRecord.m_apExternals)
            if (pObject)
                a_Function(*pObject);
    ForEachRead(a_rRecord, a_eFile, a_Function);
}

void BindObjects(CKLoadClassRecord& a_rRecord, CKFullClassId a_ClassId)
{
    if (!a_rRecord.m_bCreated)
    {
        a_rRecord.m_Objects.Find(a_ClassId, a_rRecord.m_Level.m_ui16Count);
        return;
    }
    a_rRecord.m_Objects.Create(a_ClassId, a_rRecord.m_ui16CreateCount);

    CKCoreManager& rCoreManager = *Pages().m_pCoreManager;
    for (std::size_t i = 0; i < a_rRecord.m_aUids.size(); ++i)
        if (i < a_rRecord.m_ui16ExternalCount)
            a_rRecord.m_apExternals.push_back(rCoreManager.FindUidObject(a_rRecord.m_aUids[i]));
        else if (CKBaseObject* pObject =
                     a_rRecord.m_Objects.GetObject(static_cast<u32>(i - a_rRecord.m_ui16ExternalCount)))
        {
            pObject->SetUid(a_rRecord.m_aUids[i]);
            rCoreManager.AddUidObject(pObject);
        }
    a_rRecord.m_aUids = {};
}
} // namespace

void CKLoadClassRecord::TransferHeader(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui16CreateCount, m_Level.m_ui16Count, m_ui16ExternalCount, m_bHasUids, m_bCreated);
    if (m_bHasUids && m_bCreated)
        a_rIo.Elements(m_aUids, u32(m_ui16ExternalCount) + m_Level.m_ui16Count);
}

bool CKLoadClassRecord::HasGroup(CKLevelFile a_eFile) const
{
    return a_eFile == CKLevelFile::Level ? m_Level.m_ui16Count != 0 || m_ui16ExternalCount != 0
                                         : m_Sector.m_ui16Count != 0 && m_bCreated;
}

void CKLoadTables::TransferHeader(CKBodyIo& a_rIo)
{
    a_rIo.Unused<u32>();
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_Id);
    const auto countRecords = [this]
    {
        std::size_t count = 0;
        for (const CKLoadCategoryTable& rTable : m_aCategoryTables)
            count += rTable.size();
        return static_cast<u32>(count);
    };
    u32 ui32RecordCount = countRecords();
    a_rIo.Fields(ui32RecordCount);
    for (CKLoadCategoryTable& rTable : m_aCategoryTables)
        a_rIo.CountedRecords<u16>(rTable,
                                  [](CKBodyIo& r, CKLoadClassRecord& a_rRecord) { a_rRecord.TransferHeader(r); });
    if (ui32RecordCount < countRecords())
        a_rIo.MarkDamaged("the level counts more classes than it announces");
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_ui32ReserveSize);
    if (a_rIo.IsReading() && CountLevelBodies() > a_rIo.GetBytesLeft() / CKBodyIo::k_LeastBodySize)
        a_rIo.MarkDamaged("the level lists more objects than it can hold");
}

std::size_t CKLoadTables::CountLevelBodies() const
{
    std::size_t count = 0;
    for (const CKLoadCategoryTable& rTable : m_aCategoryTables)
        for (const CKLoadClassRecord& rRecord : rTable)
            count += rRecord.m_Level.m_ui16Count;
    return count;
}

void CKLoadTables::TransferSectorHeader(CKBodyIo& a_rIo)
{
    for (CKLoadCategoryTable& rTable : m_aCategoryTables)
    {
        u16 ui16Count = static_cast<u16>(rTable.size());
        a_rIo.Fields(ui16Count);
        if (ui16Count != rTable.size())
            a_rIo.MarkDamaged("the sector counts other classes than its level");
        if (a_rIo.IsReading())
            for (CKLoadClassRecord& rRecord : rTable)
                rRecord.m_Sector = {};
        if (a_rIo.IsDamaged())
            continue;
        for (CKLoadClassRecord& rRecord : rTable)
            if (rRecord.m_bCreated)
                a_rIo.Fields(rRecord.m_Sector.m_ui16Count);
            else
                a_rIo.Unused<u16>();
    }
}

static bool TransferGroups(BodyPass& a_rPass, CKBodyIo& a_rIo, CKLoadTables& a_rTables, CKLevelFile a_eFile)
{
    for (u32 ui32Category : k_aBodyOrder)
    {
        CKLoadCategoryTable& rTable = a_rTables.m_aCategoryTables[ui32Category];
        u16 ui16Groups = static_cast<u16>(std::count_if(
            rTable.begin(), rTable.end(), [&](const CKLoadClassRecord& r) { return r.HasGroup(a_eFile); }));
        if (!a_rPass.GoesOn())
            return false;
        a_rIo.Fields(ui16Groups);
        a_rIo.Unused<u32>();
        for (u32 i = 0; i < rTable.size() && ui16Groups != 0 && !a_rPass.IsStopped(); ++i)
            if (rTable[i].HasGroup(a_eFile) &&
                a_rPass.TransferGroup(rTable[i], a_eFile, MakeFullClassId(ui32Category, i)))
                --ui16Groups;
    }
    return !a_rPass.IsStopped();
}

bool CKLoadTables::TransferBodies(CKBodyIo& a_rIo, CKLevelFile a_eFile, const GoOn& a_rGoOn,
                                  const BeforeBody& a_rBefore)
{
    BodyPass pass(a_rIo, a_rGoOn, &a_rBefore);
    return TransferGroups(pass, a_rIo, *this, a_eFile);
}

bool CKLoadTables::HoldsAllBodies(CKBodyIo a_Io) const
{
    CKLoadTables tables = *this; // the groups bring counts
    const GoOn goOn = [&] { return !a_Io.IsDamaged(); };
    BodyPass pass(a_Io, goOn, nullptr);
    return TransferGroups(pass, a_Io, tables, CKLevelFile::Level) && !a_Io.IsDamaged();
}

void CKLoadTables::CreateObjects()
{
    for (u32 ui32Category = 0; ui32Category < m_aCategoryTables.size(); ++ui32Category)
        for (u32 i = 0; i < m_aCategoryTables[ui32Category].size(); ++i)
            BindObjects(m_aCategoryTables[ui32Category][i], MakeFullClassId(ui32Category, i));
}

void CKLoadTables::DestroyObjects()
{
    for (CKLoadCategoryTable& rTable : m_aCategoryTables)
    {
        for (CKLoadClassRecord& rRecord : rTable)
            rRecord.m_Objects.Destroy();
        rTable.clear();
    }
}

void CKLoadTables::CheckLinks(CKLevelFile a_eFile)
{
    for (CKLoadCategoryTable& rTable : m_aCategoryTables)
        for (CKLoadClassRecord& rRecord : rTable)
            ForEachBody(rRecord, a_eFile, [](CKBaseObject& a_rObject) { a_rObject.CheckLinks(); });
}

void CKLoadTables::AfterLoad(CKLevelFile a_eFile, const GoOn& a_rGoOn)
{
    const auto tell = [&](CKBaseObject& a_rObject)
    {
        a_rObject.AfterLoad(CKLoadContext::Level);
        a_rGoOn();
    };
    for (u32 ui32Category : k_aBodyOrder)
        for (CKLoadClassRecord& rRecord : m_aCategoryTables[ui32Category])
            ForEachBody(rRecord, a_eFile, tell);
}

void CKLoadTables::Unload(CKLevelFile a_eFile)
{
    for (CKLoadCategoryTable& rTable : m_aCategoryTables)
        for (CKLoadClassRecord& rRecord : rTable)
        {
            if (a_eFile == CKLevelFile::Level && rRecord.m_bHasUids && rRecord.m_bCreated)
                for (u32 i = 0; i < rRecord.m_Level.m_ui16Count; ++i)
                    if (CKBaseObject* pObject = rRecord.m_Objects.GetObject(i))
                        Pages().m_pCoreManager->RemoveUidObject(pObject);
            ForEachRead(rRecord, a_eFile, [](CKBaseObject& a_rObject) { a_rObject.Unload(); });
            rRecord.GetPart(a_eFile).m_ui16Read = 0;
            if (a_eFile == CKLevelFile::Level)
                for (CKBaseObject* pObject : rRecord.m_apExternals)
                    if (pObject)
                        pObject->Unload();
        }
}

CKLoadClassRecord& CKLoadTables::Add(CKFullClassId a_ClassId)
{
    CKLoadCategoryTable& rTable = m_aCategoryTables[GetCategoryOf(a_ClassId)];
    if (GetClassIdOf(a_ClassId) >= rTable.size())
        rTable.resize(GetClassIdOf(a_ClassId) + 1);
    return rTable[GetClassIdOf(a_ClassId)];
}
