#include "fuzz/Seeds.h"

#include "core/CKBodyIo.h"
#include "core/CKClassRegistry.h"
#include "core/CKFileManager.h"
#include "engine/CKLoadingManager.h"
#include "fuzz/Play.h"
#include "fuzz/SeedLevel.h"
#include "fuzz/SeedLinks.h"
#include "render/CAnimationDictionary.h"
#include "render/CKLine.h"
#include "render/CKVideoPlayerBase.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SaveSlots.h"
#include "ui/menu/CKMenuInterfaceBase.h"

namespace
{
using Objects = CKWorldWriter::Objects;

// One object of each class, also of those that are added after these lines were written: as it is born, or with the
// others all around it.
class EveryClass
{
public:
    EveryClass(SampleLevel& a_rLevel, CKSector& a_rSector, bool a_bLinked)
    {
        const CKClassRegistry& rRegistry = *Pages().m_pClassRegistry;
        for (u32 ui32Category = 0; ui32Category < CKClassRegistry::k_ui32CategoryCount; ++ui32Category)
            for (u32 i = 0; i <= std::min(rRegistry.GetLastClassId(ui32Category), k_ui32LastId); ++i)
                if (rRegistry.IsFileOwned(ui32Category, i))
                    m_apObjects.push_back(static_cast<CKBaseObject*>(CreateObject(ui32Category, i)));
        if (a_bLinked)
            Link(*a_rLevel.m_pGameManager);
        for (CKBaseObject* pObject : m_apObjects)
            Add(a_rLevel, a_rSector, pObject);
    }
    ~EveryClass() { std::ranges::for_each(m_apObjects, DestroyObject); }

private:
    static constexpr u32 k_ui32LastId = 999; // tests have the others

    void Add(SampleLevel& a_rLevel, CKSector& a_rSector, CKBaseObject* a_pObject)
    {
        // These two can't be written empty.
        if (auto* pLine = CastTo<CKLine>(a_pObject))
            pLine->SetPoints({{0, 0, 0}, {1, 0, 0}});
        if (auto* pClips = CastTo<CAnimationDictionary>(a_pObject))
            pClips->m_aui32References = {0};
        a_rLevel.m_Contents.m_apObjects.push_back(a_pObject);
        if (auto* pNode = CastTo<CSGLeaf>(a_pObject))
            a_rSector.m_pSceneRoot->AddChild(*pNode);
        else if (auto* pActor = CastTo<CKHkBase>(a_pObject))
            a_rLevel.m_pActors->AddMember(pActor);
    }

    // All but the scene, which has its place.
    void Link(CKQ4GameManager& a_rGame)
    {
        std::vector<CKBaseObject*> apObjects;
        std::ranges::copy_if(m_apObjects, std::back_inserter(apObjects),
                             [](CKBaseObject* a_pObject) { return !IsA<CSGLeaf>(a_pObject); });
        LinkToEachOther(apObjects);
        u32 ui32Displays = 0;
        for (CKBaseObject* pObject : apObjects)
            if (auto* pScreen = CastTo<CKMenuInterfaceBase>(pObject))
            {
                const bool bPage = pScreen->GetScreenId() != 0; // displays have no number
                (bPage ? a_rGame.m_Screens.m_apMenus[pScreen->GetScreenId()]
                       : a_rGame.m_Screens.m_apDisplays[ui32Displays++ % Display::k_Count]) = pScreen;
                pScreen->SetActive(!bPage);
            }
    }

    std::vector<CKBaseObject*> m_apObjects;
};

// What a level's objects refer to, and so on.
class Reach : private CKRefCollector
{
public:
    explicit Reach(const SampleLevel& a_rLevel) : m_apObjects(a_rLevel.m_Contents.m_apObjects)
    {
        for (std::size_t i = 0; i < m_apObjects.size(); ++i)
            CKBodyIo::Collect(*this, CKLoadContext::Level).Body(*m_apObjects[i]);
    }
    bool Has(const CKBaseObject* a_pObject) const { return std::ranges::count(m_apObjects, a_pObject) != 0; }

    Objects m_apObjects;

private:
    void CollectRef(CKBaseObject& a_rObject) override
    {
        if (!Has(&a_rObject))
            m_apObjects.push_back(&a_rObject);
    }
};

// What has joined the level since, but for the game's data.
Objects ListNewObjects(const SampleLevel& a_rLevel, const Reach& a_rBefore)
{
    Objects apObjects = Reach(a_rLevel).m_apObjects;
    std::erase_if(
        apObjects, [&](const CKBaseObject* p)
        { return a_rBefore.Has(p) || !p->IsFileOwned() || IsA<CKGameDataBase>(p) || IsA<CKVideoPlayerBase>(p); });
    return apObjects;
}

// Fills the level, and keeps what it answers until the world has been written.
template <class Function>
Archive MakeWorld(Home a_eHome, Function a_Fill)
{
    const TempFolder folder("Seed");
    World world(folder.m_Path);
    SampleLevel& rLevel = world.AddLevel(1, "seed");
    const bool bStreamed = a_eHome == Home::Sector || a_eHome == Home::WholeSector;
    CKSector& rSector = bStreamed ? *rLevel.NewSector() : *rLevel.m_pLevel->GetSector(0);
    rLevel.m_pLevel->m_i32StartSector = rSector.m_ui16Index;
    world.AddStart(rLevel, rSector.m_ui16Index, "start");

    const Reach before(rLevel);
    [[maybe_unused]] const auto kept = a_Fill(world, rLevel, rSector);
    const Objects apNew = ListNewObjects(rLevel, before);
    for (CKBaseObject* pObject : apNew)
        if (bStreamed && !IsA<CKUpdatableBase>(pObject) &&
            (std::erase(rLevel.m_Contents.m_apObjects, pObject) != 0 || a_eHome == Home::WholeSector))
            rLevel.AddToSector(rSector, pObject);
    world.Write();
    world.WriteFilms();
    if (a_eHome == Home::Game)
    {
        world.m_apGameObjects.insert(world.m_apGameObjects.end(), apNew.begin(), apNew.end());
        CKWorldWriter(folder.m_Path).WriteGame(CKQ4GameManager::k_FullClassId, world.m_apGameObjects);
    }
    return Archive::ReadFolder(folder.m_Path);
}

void AddSavedGame(Archive& a_rWorld)
{
    const TempFolder folder("Seed");
    a_rWorld.WriteFolder(folder.m_Path);
    EngineBox engine(0);
    Pages().m_pFileManager->SetDataRoot(folder.m_Path.string());
    Pages().m_pLoadingManager->LoadGameFile();
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    rGame.StartGame();
    engine.StepFrame();
    RunSaveSlot(CKSaveSlotJob::k_Save, 0);

    std::vector<u8> aBytes = ReadBytes(GetSavePath(engine));
    aBytes.resize(CKSaveFile::GetLevelStatesOffset(0) + 2 * CKSaveFile::k_i32LevelStateSize);
    a_rWorld.m_aFiles.push_back({Archive::k_szSaveName, aBytes});
}
} // namespace

std::map<std::string, Archive> MakeSeeds(Home a_eHome)
{
    constexpr const char* k_aszSuffixes[] = {"", "-sector", "-whole-sector", "-game"};
    const std::string sSuffix = k_aszSuffixes[u32(a_eHome)];
    std::map<std::string, Archive> seeds;
    for (const SeedScene& rScene : SeedScene::GetAll())
        if (rScene.m_bAnywhere || a_eHome == Home::Level)
            seeds[rScene.m_szName + sSuffix] = MakeWorld(a_eHome, rScene.m_Add);
    for (const bool bLinked : {false, true})
        seeds[(bLinked ? "linked-classes" : "classes") + sSuffix] =
            MakeWorld(a_eHome, [=](World&, SampleLevel& a_rLevel, CKSector& a_rSector)
                      { return std::make_unique<EveryClass>(a_rLevel, a_rSector, bLinked); });
    if (a_eHome == Home::Level)
    {
        seeds["saved"] = seeds["progress"];
        AddSavedGame(seeds["saved"]);
    }
    return seeds;
}
