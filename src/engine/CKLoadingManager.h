#pragma once

// Turns the game's files into objects, and back into nothing: the game file once, one level at a time, one sector of it
// beside the play, texts, and saved data. Knows what the references in all of them mean.

#include "core/CKBodyIo.h"
#include "core/CKThread.h"
#include "engine/CKLoadTables.h"
#include "engine/CKSavedOrder.h"
#include "engine/CKSectorMembers.h"
#include "engine/CKWorldFiles.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <set>
#include <unordered_set>

class CKStream;

enum class CKSaveFit : u8
{
    Good,
    Damaged,
    OtherVersion, // made with other data of the game
};

class CKLoadingManager : public CKClass<CKLoadingManager, CKRegisteredBase, 12, 7>, public CKRefReader
{
public:
    enum class SectorState : u8
    {
        Loading,
        Loaded,
        Unloading,
        Unloaded,
    };
    // Told on the thread that has read the sector, while that thread holds the level's lock.
    using SectorCallback = std::function<void(i32 a_i32SectorFile, bool a_bLoaded)>;

    static constexpr i32 k_i32FileNotOpened = 0x20000;
    static constexpr i32 k_i32NoSector = -1;
    static constexpr i32 k_i32SectorFileCount = 127;

    CKLoadingManager();
    ~CKLoadingManager() override;
    bool IsKindOf(CKFullClassId a_FullId) const override;

    // These answer 1, or k_i32FileNotOpened for a file that is missing or not whole: then all is as it was. What can't
    // be read is said once on standard error.

    // Creates the game manager and all objects that live as long as the game. 0: there is no game manager.
    i32 LoadGameFile();
    void FreeGameObjects();
    i32 ImportKLevel(i32 a_i32Level);
    // The context tells whether the texts are the level's or those of the whole game.
    i32 LoadLocalisation(u32 a_ui32Language, CKLoadContext a_eContext, i32 a_i32Level);

    // Whether there is a file that isn't whole: asked before the old level or the old texts go.
    bool IsLevelDamaged(i32 a_i32Level); // its own texts in the current language included
    bool AreTextsDamaged(const std::string& a_sName);
    const std::string& GetRefusal() const { return m_sRefusal; } // of the first file that the game can't do without

    // Reads what the saving manager has written, from the stream's position on. 1, or 0: then all is as it was. Of
    // options, only the damaged part is left out.
    i32 LoadFromStream(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit);
    bool HasLostOptions() const { return m_bLostOptions; } // when it read them last
    // Whether its records follow each other properly and are for the right objects; none of them reads anything. The
    // origin is the position of the first byte in its stream.
    CKSaveFit CheckSaveData(std::span<const u8> a_aBytes, CKLoadContext a_eSave, u32 a_ui32Origin = 0);

    // Reads a sector, by default on a worker. False while another one is loaded or being read: only one can be.
    // The game goes on beside the worker while that fills scenery which nobody else knows of. For the rest the worker
    // needs the main thread to stand still, in ServeStreaming or WaitForStreaming.
    bool StreamSector(i32 a_i32SectorFile, bool a_bSynchronous, SectorCallback a_OnDone);
    void CancelStreaming(); // the callback still comes
    void UnloadSector(i32 a_i32SectorFile);
    SectorState GetSectorState(i32 a_i32SectorFile) const { return m_aSectorStates[a_i32SectorFile]; }
    bool IsStreaming() const { return m_StreamingJob.IsRunning(); }
    void ServeStreaming(); // between frames; returns at once unless the worker is waiting
    // Until no sector is being read. Whoever waits holds none of the level's locks while the callback is to come.
    void WaitForStreaming();

    // The level with its sector; cancels and waits if need be.
    void UnloadAll();

    CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext a_eContext) override;
    CKBaseObject* FindUidObject(const CKUniqueId& a_rUid) override;
    u32 GetLevelChecksum() const { return m_ui32LevelChecksum; } // of the loaded level's file
    // What a save writes for an object: ResolveRef or FindUidObject finds it again in the same level.
    u32 GetObjectRef(const CKBaseObject* a_pObject) const;
    // Of the loaded level.
    CKBaseObject* GetObjectByIndex(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index) const;
    // Those with a body in the level's own file, or in that of its loaded sector.
    std::vector<CKBaseObject*> GetObjectsOfFile(CKFullClassId a_ClassId, CKLevelFile a_eFile) const;
    // Of exactly this class, those of absent sectors too.
    template <class T>
    std::vector<T*> GetObjectsOfClass() const
    {
        std::vector<T*> apObjects;
        while (T* pObject = CastTo<T>(GetObjectByIndex(GetCategoryOf(T::k_FullClassId), GetClassIdOf(T::k_FullClassId),
                                                       u32(apObjects.size()))))
            apObjects.push_back(pObject);
        return apObjects;
    }

    CKSavedOrder m_SavedOrder; // of the saved data being read

private:
    bool m_bLostOptions = false;

    static constexpr const char* k_szMissing = "can't be read";
    static constexpr const char* k_szDamaged = "is damaged";

    struct SavedData;
    struct LevelFile
    {
        i32 m_i32Level = 0;
        std::vector<u8> m_aBytes;
        CKLoadTables m_Tables;
        u32 m_ui32Bodies = 0; // where they begin
        bool m_bWhole = false;
    };
    struct GameClass
    {
        CKFullClassId m_FullId;
        u32 m_ui32Count;
        bool m_bCreated;
        CKFileObjects m_Objects;
    };

    bool ReadDataFile(const std::string& a_sName, std::vector<u8>& a_raBytes);
    void ComplainOnce(const std::string& a_sName, const char* a_szWhat);
    i32 Refuse(const std::string& a_sName, const char* a_szWhat);
    bool OpenLevel(i32 a_i32Level);
    // The scene and what draws it: they keep no state, and would take its bytes for those of a level's file.
    static bool IsOfTheRenderer(const CKBaseObject* a_pObject);
    static bool IsHiddenFromLevels(const CKBaseObject* a_pObject);
    static void FinishObjects(const std::vector<CKBaseObject*>& a_rapObjects, CKLoadContext a_eContext);
    CKSaveFit FindSavedObjects(SavedData& a_rData, CKLoadContext a_eSave);
    CKSaveFit FindSavedObjectsOnce(SavedData& a_rData, CKLoadContext a_eSave);
    bool ReadSavedObjects(const SavedData& a_rData, CKLoadContext a_eSave);
    bool ReadSavedObject(const SavedData& a_rData, std::size_t a_Index, CKLoadContext a_eSave);
    void InstallGameManager(u32 a_ui32ClassId);
    void AddGameObjects(const CKGameFileHeader::Class& a_rClass);
    CKBaseObject* FindGameObject(CKFullClassId a_ClassId, u32 a_ui32Index) const;
    bool ReadSector(i32 a_i32SectorFile);
    void RunStreamingJob();
    void HoldMainThread();
    void DropSector();

    std::vector<GameClass> m_aGameClasses;

    std::unique_ptr<LevelFile> m_pNextLevel; // from a look at its file until it is imported
    CKLoadTables m_Level;
    bool m_bLevelLoaded = false;
    i32 m_i32Level = 0;
    u32 m_ui32LevelChecksum = 0;
    CKSectorMembers m_SectorMembers;
    std::unordered_set<const CKBaseObject*> m_KnownToLevel; // objects of sectors that the level's own may use

    std::array<std::atomic<SectorState>, k_i32SectorFileCount> m_aSectorStates;
    std::atomic<i32> m_i32StreamedSector = k_i32NoSector; // loaded or being read
    std::atomic<bool> m_bCancelled = false;
    std::atomic<bool> m_bNeedsMainThread = false; // from the worker's asking until the main thread has seen it end
    std::atomic<bool> m_bMainThreadStands = false;
    SectorCallback m_OnSectorDone;
    CKThreadJob m_StreamingJob;

    std::mutex m_BadFileLock;
    std::set<std::string> m_BadFiles; // those that were complained about
    std::string m_sRefusal;
};
