#include "engine/CKLoadingManager.h"

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKStream.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGlobalObjects.h"
#include "engine/CKWorldFiles.h"
#include "render/CSGMovable.h"

#include <algorithm>
#include <cstdio>

static const CKClassDescriptor<CKLoadingManager> s_Descriptor;

namespace
{
constexpr CKFullClassId k_ReferenceReader = MakeFullClassId(k_ui32AbstractCategory, 36);

void TransferBodyOf(CKBodyIo& a_rIo, CKBaseObject* a_pObject, CKFullClassId a_ClassId)
{
    if (a_pObject)
        a_rIo.Body(*a_pObject);
    else
        a_rIo.SkipBody(a_ClassId);
}

template <class Classes, class Function>
void ForEachObject(const Classes& a_raClasses, Function a_Function)
{
    for (const auto& rClass : a_raClasses)
        for (u32 i = 0; i < rClass.m_ui32Count; ++i)
            if (CKBaseObject* pObject = rClass.m_Objects.GetObject(i))
                a_Function(*pObject);
}
} // namespace

CKLoadingManager::CKLoadingManager()
{
    for (std::atomic<SectorState>& reState : m_aSectorStates)
        reState = SectorState::Unloaded;
    m_StreamingJob.run = [this] { RunStreamingJob(); };
}

CKLoadingManager::~CKLoadingManager()
{
    WaitForStreaming();
}

bool CKLoadingManager::IsKindOf(CKFullClassId a_FullId) const
{
    return a_FullId == k_ReferenceReader || Super::IsKindOf(a_FullId);
}

bool CKLoadingManager::IsOfTheRenderer(const CKBaseObject* a_pObject)
{
    constexpr u32 k_aui32Categories[] = {9, 10, 11, 13}; // dictionaries, geometries, nodes, graphics objects
    return a_pObject && std::ranges::count(k_aui32Categories, a_pObject->GetCategory()) != 0;
}

// A level would leave its clips and skeletons there for the next one to find. Films have ids, and look after that.
bool CKLoadingManager::IsHiddenFromLevels(const CKBaseObject* a_pObject)
{
    return IsOfTheRenderer(a_pObject) && a_pObject->IsFileOwned() != 0 && !a_pObject->GetUid();
}

void CKLoadingManager::FinishObjects(const std::vector<CKBaseObject*>& a_rapObjects, CKLoadContext a_eContext)
{
    for (CKBaseObject* pObject : a_rapObjects)
        if (pObject)
            pObject->CheckLinks();
    for (CKBaseObject* pObject : a_rapObjects)
        if (pObject)
            pObject->AfterLoad(a_eContext);
}

bool CKLoadingManager::ReadDataFile(const std::string& a_sName, std::vector<u8>& a_raBytes)
{
    const bool bRead = Pages().m_pFileManager->ReadWholeFile(a_sName, a_raBytes);
    if (!bRead)
        ComplainOnce(a_sName, k_szMissing);
    return bRead;
}

// The game asks for the file again with every frame.
void CKLoadingManager::ComplainOnce(const std::string& a_sName, const char* a_szWhat)
{
    const std::scoped_lock lock(m_BadFileLock);
    if (m_BadFiles.insert(a_sName).second)
        std::fprintf(stderr, "%s %s\n", Pages().m_pFileManager->ResolvePath(a_sName).c_str(), a_szWhat);
}

i32 CKLoadingManager::Refuse(const std::string& a_sName, const char* a_szWhat)
{
    ComplainOnce(a_sName, a_szWhat);
    if (m_sRefusal.empty())
        m_sRefusal = Pages().m_pFileManager->ResolvePath(a_sName).string() + ' ' + a_szWhat;
    return k_i32FileNotOpened;
}

i32 CKLoadingManager::LoadGameFile()
{
    std::vector<u8> aBytes;
    if (!Pages().m_pFileManager->ReadWholeFile(GetGameFileName(), aBytes))
        return Refuse(GetGameFileName(), k_szMissing);
    CKBodyIo io = CKBodyIo::Read(aBytes, this, CKLoadContext::Game);
    CKGameFileHeader header;
    io.Fields(header);
    CKBodyIo bodies = io;
    for (u32 i = 0; i < header.m_ui32ObjectCount && !bodies.IsDamaged(); ++i)
        PassBody(bodies);
    if (bodies.IsDamaged())
        return Refuse(GetGameFileName(), k_szDamaged);
    InstallGameManager(header.m_ui32GameManager);

    for (const CKGameFileHeader::Class& rClass : header.m_aClasses)
        AddGameObjects(rClass);
    for (const GameClass& rClass : m_aGameClasses)
        for (u32 i = 0; i < rClass.m_ui32Count; ++i)
            TransferBodyOf(io, rClass.m_Objects.GetObject(i), rClass.m_FullId);
    ForEachObject(m_aGameClasses, [](CKBaseObject& a_rObject) { a_rObject.CheckLinks(); });
    ForEachObject(m_aGameClasses, [](CKBaseObject& a_rObject) { a_rObject.AfterLoad(CKLoadContext::Game); });
    if (Pages().m_pGameManager)
        return 1;
    Refuse(GetGameFileName(), "names no game manager");
    return 0;
}

void CKLoadingManager::InstallGameManager(u32 a_ui32ClassId)
{
    CKRegisteredBase* pObject = CreateObject(GetCategoryOf(CKGameManagerBase::k_FullClassId), a_ui32ClassId);
    if (auto* pGameManager = CastTo<CKGameManagerBase>(pObject))
    {
        pGameManager->Init();
        Pages().m_pGameLoop->SetGameManager(pGameManager);
        return;
    }
    std::fprintf(stderr, "the game file names a game manager that doesn't exist: class 12/%u\n", a_ui32ClassId);
    DestroyObject(pObject);
}

void CKLoadingManager::AddGameObjects(const CKGameFileHeader::Class& a_rClass)
{
    GameClass& rClass = m_aGameClasses.emplace_back();
    rClass.m_FullId = a_rClass.m_FullId;
    rClass.m_ui32Count = a_rClass.m_ui32Count;
    rClass.m_bCreated = a_rClass.m_bCreated;
    if (!rClass.m_bCreated)
    {
        rClass.m_Objects.Find(rClass.m_FullId, rClass.m_ui32Count);
        return;
    }
    rClass.m_Objects.Create(rClass.m_FullId, rClass.m_ui32Count);
    for (u32 i = 0; i < rClass.m_ui32Count; ++i)
        if (CKBaseObject* pObject = rClass.m_Objects.GetObject(i))
        {
            pObject->SetUid(a_rClass.m_aUids[i]);
            Pages().m_pCoreManager->AddUidObject(pObject);
        }
}

void CKLoadingManager::FreeGameObjects()
{
    if (CKGameManagerBase* pGame = Pages().m_pGameManager)
        pGame->ForgetGroups(); // who goes may still look for the heroes of the last level
    // The file may hold objects that are made for levels, and count on being unloaded before any of them goes.
    ForEachObject(m_aGameClasses,
                  [](CKBaseObject& a_rObject)
                  {
                      if (a_rObject.IsFileOwned() != 0)
                          a_rObject.Unload();
                  });
    ForEachObject(m_aGameClasses, [](CKBaseObject& a_rObject) { a_rObject.ReleaseLinks(); });
    for (GameClass& rClass : m_aGameClasses)
    {
        if (rClass.m_bCreated)
            for (u32 i = 0; i < rClass.m_ui32Count; ++i)
                if (CKBaseObject* pObject = rClass.m_Objects.GetObject(i))
                    Pages().m_pCoreManager->RemoveUidObject(pObject);
        rClass.m_Objects.Destroy();
    }
    m_aGameClasses.clear();
}

i32 CKLoadingManager::LoadLocalisation(u32 a_ui32Language, CKLoadContext a_eContext, i32 a_i32Level)
{
    std::vector<u8> aBytes;
    const std::string sName = a_eContext == CKLoadContext::LevelTexts ? GetTextFileName(a_ui32Language, a_i32Level)
                                                                      : GetTextFileName(a_ui32Language);
    if (!ReadDataFile(sName, aBytes))
        return k_i32FileNotOpened;
    if (!HoldsAllTexts(aBytes))
        return Refuse(sName, k_szDamaged);
    CKBodyIo io = CKBodyIo::Read(aBytes, this, a_eContext);
    u32 ui32Count = 0;
    io.Fields(ui32Count);
    std::vector<CKBaseObject*> apObjects;
    for (u32 i = 0; i < ui32Count; ++i)
    {
        u32 ui32Category = 0;
        u32 ui32ClassId = 0;
        io.Fields(ui32Category, ui32ClassId);
        CKRegisteredBase* pObject = FindGlobalObject(ui32Category, ui32ClassId, 0);
        // A node would take the bytes for those of a level's file.
        apObjects.push_back(IsA<CSGMovable>(pObject) ? nullptr : CastTo<CKBaseObject>(pObject));
        TransferBodyOf(io, apObjects.back(), MakeFullClassId(ui32Category, ui32ClassId));
    }
    FinishObjects(apObjects, a_eContext);
    return 1;
}

bool CKLoadingManager::AreTextsDamaged(const std::string& a_sName)
{
    std::vector<u8> aBytes;
    return Pages().m_pFileManager->ReadWholeFile(a_sName, aBytes) && !HoldsAllTexts(aBytes);
}

CKBaseObject* CKLoadingManager::FindGameObject(CKFullClassId a_ClassId, u32 a_ui32Index) const
{
    for (const GameClass& rClass : m_aGameClasses)
        if (rClass.m_FullId == a_ClassId && a_ui32Index < rClass.m_ui32Count)
            return rClass.m_Objects.GetObject(a_ui32Index);
    return nullptr;
}

CKBaseObject* CKLoadingManager::ResolveRef(u32 a_ui32Ref, CKLoadContext a_eContext)
{
    if (a_ui32Ref == k_ui32NullRef)
        return nullptr;
    const CKFullClassId classId = GetClassOfRef(a_ui32Ref);
    const u32 ui32Index = GetIndexOfRef(a_ui32Ref);
    if (a_eContext == CKLoadContext::Game)
        return FindGameObject(classId, ui32Index);
    const CKLoadClassRecord* pRecord = m_Level.Find(classId);
    if (!pRecord)
        return nullptr;
    if (pRecord->m_bCreated)
        return pRecord->m_Objects.GetObject(ui32Index);
    if (pRecord->m_Level.m_ui16Count == 1)
        return pRecord->m_Objects.GetObject(0);
    CKBaseObject* pObject = FindGameObject(classId, ui32Index);
    return pObject && !IsHiddenFromLevels(pObject) ? pObject : pRecord->m_Objects.GetObject(ui32Index);
}

CKBaseObject* CKLoadingManager::FindUidObject(const CKUniqueId& a_rUid)
{
    return Pages().m_pCoreManager->FindUidObject(a_rUid);
}

u32 CKLoadingManager::GetObjectRef(const CKBaseObject* a_pObject) const
{
    if (!a_pObject)
        return k_ui32NullRef;
    const CKFullClassId classId = a_pObject->GetFullClassId();
    const CKLoadClassRecord* pRecord = m_Level.Find(classId);
    if (pRecord && !pRecord->m_bHasUids)
    {
        const u32 ui32Index = pRecord->m_Objects.FindIndex(a_pObject);
        if (ui32Index < pRecord->m_Level.m_ui16Count)
            return MakeObjectRef(classId, ui32Index);
    }
    const CKUniqueId* pUid = a_pObject->GetUid();
    return pUid && !pUid->IsNull() ? k_ui32UidRef : k_ui32NullRef;
}

CKBaseObject* CKLoadingManager::GetObjectByIndex(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index) const
{
    const CKLoadClassRecord* pRecord = m_Level.Find(MakeFullClassId(a_ui32Category, a_ui32ClassId));
    return pRecord ? pRecord->m_Objects.GetObject(a_ui32Index) : nullptr;
}

std::vector<CKBaseObject*> CKLoadingManager::GetObjectsOfFile(CKFullClassId a_ClassId, CKLevelFile a_eFile) const
{
    std::vector<CKBaseObject*> apObjects;
    if (const CKLoadClassRecord* pRecord = m_Level.Find(a_ClassId))
    {
        const CKLoadClassRecord::Part& rPart = a_eFile == CKLevelFile::Level ? pRecord->m_Level : pRecord->m_Sector;
        for (u32 i = 0; i < rPart.m_ui16Read; ++i)
            if (CKBaseObject* pObject = pRecord->m_Objects.GetObject(rPart.m_ui16First + i))
                apObjects.push_back(pObject);
    }
    return apObjects;
}
