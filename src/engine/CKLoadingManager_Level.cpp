// The level that is played, and the one sector of it that is loaded beside its own part.

#include "core/CKFileManager.h"
#include "core/CKMemoryManager.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSaveSeal.h"
#include "engine/CKSector.h"
#include "engine/CKServiceManager.h"
#include "engine/CKWorldFiles.h"
#include "engine/CLocManager.h"
#include "engine/app/CKMainWindow.h"
#include "render/CKGraphic.h"
#include "render/CSGSectorRoot.h"
#include "world/CKBeaconKluster.h"
#include "world/CKMeshKluster.h"

namespace
{
bool ReadToTheEnd()
{
    KeepWindowAlive();
    return true;
}

// A hero may have hung something on a node whose sector was away. The body would write over the list.
void ReleaseChildren(const CSGBranch& a_rBranch)
{
    while (a_rBranch.m_pFirstChild && a_rBranch.m_pFirstChild->m_pParent)
        a_rBranch.m_pFirstChild->m_pParent->RemoveChild(*a_rBranch.m_pFirstChild);
}

// Reads the references of a level's file, and notes those that lead into its sectors.
class LevelRefReader final : public CKRefReader
{
public:
    LevelRefReader(CKRefReader& a_rReader, const CKLoadTables& a_rLevel) : m_rReader(a_rReader), m_rLevel(a_rLevel) {}

    CKBaseObject* ResolveRef(CKObjectRef a_Ref, CKLoadContext a_eContext) override
    {
        CKBaseObject* pObject = m_rReader.ResolveRef(a_Ref, a_eContext);
        const CKLoadClassRecord* pRecord = m_rLevel.Find(GetClassOfRef(a_Ref));
        if (pObject && pRecord && GetIndexOfRef(a_Ref) >= pRecord->m_Level.m_ui16Count)
            m_Named.insert(pObject);
        return pObject;
    }
    CKBaseObject* FindUidObject(const CKUniqueId& a_rUid) override { return m_rReader.FindUidObject(a_rUid); }

    // A sector's own references don't count: nobody follows them before it is loaded.
    std::unordered_set<const CKBaseObject*> TakeObjectsOfSectors(const CKLevel* a_pLevel)
    {
        for (std::size_t i = 1; a_pLevel && i < a_pLevel->m_apSectors.size(); ++i)
            if (const CKSector* pSector = a_pLevel->m_apSectors[i])
            {
                ForgetOnce(pSector->m_pSceneRoot);
                ForgetOnce(pSector->m_pMeshKlusters);
                ForgetOnce(pSector->m_pBeaconKlusters);
            }
        return {m_Named.begin(), m_Named.end()};
    }

private:
    void ForgetOnce(const CKBaseObject* a_pObject)
    {
        if (const auto found = m_Named.find(a_pObject); found != m_Named.end())
            m_Named.erase(found);
    }

    CKRefReader& m_rReader;
    const CKLoadTables& m_rLevel;
    std::unordered_multiset<const CKBaseObject*> m_Named;
};

// The level's objects make themselves known to services and to the renderer, also to those without a body in its file.
void UnloadUnlisted(const CKLoadTables& a_rLevel)
{
    const auto unload = [&](CKBaseObject* a_pObject)
    {
        const CKLoadClassRecord* pRecord = a_pObject ? a_rLevel.Find(a_pObject->GetFullClassId()) : nullptr;
        if (a_pObject && (!pRecord || pRecord->m_bCreated || pRecord->m_Level.m_ui16Read == 0))
            a_pObject->Unload();
    };
    unload(Pages().m_pGraphic);
    unload(Pages().m_pCoreManager);
    if (const CKServiceManager* pServices = Pages().m_pServiceManager)
        for (u32 i = 0; i <= Pages().m_pClassRegistry->GetLastClassId(GetCategoryOf(CKSrvBase::k_FullClassId)); ++i)
            unload(pServices->FindService(i));
}
} // namespace

// False: there is no such file.
bool CKLoadingManager::OpenLevel(i32 a_i32Level)
{
    if (m_pNextLevel && m_pNextLevel->m_i32Level == a_i32Level)
        return true;
    auto pFile = std::make_unique<LevelFile>();
    if (!Pages().m_pFileManager->ReadWholeFile(GetLevelFileName(a_i32Level), pFile->m_aBytes))
        return false;
    CKBodyIo io = CKBodyIo::Read(pFile->m_aBytes, nullptr, CKLoadContext::Level);
    pFile->m_i32Level = a_i32Level;
    pFile->m_Tables.TransferHeader(io);
    pFile->m_ui32Bodies = io.Tell();
    pFile->m_bWhole = !io.IsDamaged() && pFile->m_Tables.HoldsAllBodies(io);
    m_pNextLevel = std::move(pFile);
    return true;
}

bool CKLoadingManager::IsLevelDamaged(i32 a_i32Level)
{
    return (OpenLevel(a_i32Level) && !m_pNextLevel->m_bWhole) ||
           AreTextsDamaged(GetTextFileName(Pages().m_pLocManager->m_ui16Language, a_i32Level));
}

i32 CKLoadingManager::ImportKLevel(i32 a_i32Level)
{
    const bool bThere = OpenLevel(a_i32Level);
    const std::unique_ptr<LevelFile> pFile = std::move(m_pNextLevel);
    if (!bThere || !pFile->m_bWhole)
        return Refuse(GetLevelFileName(a_i32Level), bThere ? k_szDamaged : k_szMissing);
    UnloadAll();
    m_Level = std::move(pFile->m_Tables);
    m_i32Level = a_i32Level;
    m_ui32LevelChecksum = GetChecksum(pFile->m_aBytes);
    m_bLevelLoaded = true;

    LevelRefReader references(*this, m_Level);
    CKBodyIo io = CKBodyIo::Read(pFile->m_aBytes, &references, CKLoadContext::Level);
    io.Seek(pFile->m_ui32Bodies);
    GetMemoryManager().ReserveLevelBlock(m_Level.m_ui32ReserveSize);
    m_Level.CreateObjects();
    m_Level.TransferBodies(io, CKLevelFile::Level, ReadToTheEnd);
    m_Level.CheckLinks(CKLevelFile::Level);
    m_KnownToLevel = references.TakeObjectsOfSectors(Pages().m_pLevel);
    m_SectorMembers.Find(m_Level);
    m_Level.AfterLoad(CKLevelFile::Level, ReadToTheEnd);
    GetMemoryManager().EndLevelLoad();
    return 1;
}

void CKLoadingManager::UnloadAll()
{
    if (!m_bLevelLoaded)
        return;
    CancelStreaming();
    WaitForStreaming();
    UnloadSector(m_i32StreamedSector);
    UnloadUnlisted(m_Level);
    m_Level.Unload(CKLevelFile::Level);
    GetMemoryManager().ReleaseLevelBlock();
    m_SectorMembers = {};
    m_KnownToLevel.clear();
    m_Level.DestroyObjects();
    m_bLevelLoaded = false;
    if (Pages().m_pGraphic)
        Pages().m_pGraphic->PurgeRendererCaches();
}

bool CKLoadingManager::StreamSector(i32 a_i32SectorFile, bool a_bSynchronous, SectorCallback a_OnDone)
{
    if (!m_bLevelLoaded || a_i32SectorFile < 0 || a_i32SectorFile >= k_i32SectorFileCount ||
        m_i32StreamedSector != k_i32NoSector)
        return false;
    WaitForStreaming(); // the last job may have reported and not ended yet
    m_bCancelled = false;
    m_i32StreamedSector = a_i32SectorFile;
    m_aSectorStates[a_i32SectorFile] = SectorState::Loading;
    m_OnSectorDone = std::move(a_OnDone);
    if (a_bSynchronous || !StartThread(m_StreamingJob))
    {
        m_bMainThreadStands = true;
        RunStreamingJob();
        WaitForStreaming();
    }
    return true;
}

void CKLoadingManager::ServeStreaming()
{
    if (m_bNeedsMainThread)
        WaitForStreaming();
}

void CKLoadingManager::WaitForStreaming()
{
    m_bMainThreadStands = true;
    m_bMainThreadStands.notify_all();
    m_StreamingJob.Wait();
    m_bMainThreadStands = false;
    if (m_bNeedsMainThread.exchange(false) && m_i32StreamedSector != k_i32NoSector)
        m_SectorMembers.Join(m_Level);
}

// Until the job ends.
void CKLoadingManager::HoldMainThread()
{
    if (m_bNeedsMainThread.exchange(true))
        return;
    m_bMainThreadStands.wait(false);
    m_SectorMembers.UnlinkAbsent(); // their links are about to be overwritten
}

void CKLoadingManager::RunStreamingJob()
{
    const i32 i32SectorFile = m_i32StreamedSector;
    const bool bRead = ReadSector(i32SectorFile);
    HoldMainThread(); // also if the file is missing

    std::unique_lock<CKMutex> lock;
    if (CKLevel* pLevel = Pages().m_pLevel)
        lock = std::unique_lock(pLevel->m_StreamingLock);
    const bool bLoaded = bRead && !m_bCancelled;
    if (bLoaded)
        m_aSectorStates[i32SectorFile] = SectorState::Loaded;
    else
        DropSector();
    if (m_OnSectorDone)
        m_OnSectorDone(i32SectorFile, bLoaded);
}

bool CKLoadingManager::ReadSector(i32 a_i32SectorFile)
{
    std::vector<u8> aBytes;
    const std::string sName = GetSectorFileName(m_i32Level, a_i32SectorFile);
    if (m_bCancelled || !ReadDataFile(sName, aBytes))
        return false;
    CKBodyIo io = CKBodyIo::Read(aBytes, this, CKLoadContext::Level);
    const auto goOn = [this]
    {
        KeepWindowAlive(); // a level's first sector is read on the main thread
        return !m_bCancelled;
    };
    m_Level.TransferSectorHeader(io);
    const auto beforeBody = [this](CKBaseObject& a_rObject)
    {
        if (!a_rObject.IsScenery() || m_KnownToLevel.contains(&a_rObject))
            HoldMainThread();
        if (auto* pNode = CastTo<CSGLeaf>(&a_rObject); pNode && pNode->m_pParent) // an effect has shown it meanwhile
        {
            HoldMainThread();
            pNode->m_pParent->RemoveChild(*pNode);
        }
        if (const auto* pBranch = CastTo<CSGBranch>(&a_rObject); pBranch && pBranch->m_pFirstChild)
        {
            HoldMainThread();
            ReleaseChildren(*pBranch);
        }
    };
    const bool bWhole = !io.IsDamaged() && m_Level.TransferBodies(io, CKLevelFile::Sector, goOn, beforeBody);
    HoldMainThread(); // from here on references are followed, also into the level
    m_Level.CheckLinks(CKLevelFile::Sector);
    if (m_bCancelled)
        return false;
    if (!bWhole)
    {
        ComplainOnce(sName, k_szDamaged);
        return false;
    }
    m_Level.AfterLoad(CKLevelFile::Sector, goOn);
    return true;
}

void CKLoadingManager::CancelStreaming()
{
    m_bCancelled = true;
}

void CKLoadingManager::UnloadSector(i32 a_i32SectorFile)
{
    if (a_i32SectorFile != k_i32NoSector && m_aSectorStates[a_i32SectorFile] == SectorState::Loaded)
        DropSector();
}

// Also one that was read in part.
void CKLoadingManager::DropSector()
{
    std::atomic<SectorState>& reState = m_aSectorStates[m_i32StreamedSector];
    reState = SectorState::Unloading;
    m_SectorMembers.Leave();
    m_Level.Unload(CKLevelFile::Sector);
    reState = SectorState::Unloaded;
    m_i32StreamedSector = k_i32NoSector;
}
