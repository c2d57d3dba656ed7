#include "fuzz/Seeds.h"

#include "core/CKClassRegistry.h"
#include "core/CKFileManager.h"
#include "core/CKGameModule.h"
#include "core/CKGameSekens.h"
#include "core/CKGameVideo.h"
#include "core/CKLoadingManager.h"
#include "fuzz/Play.h"
#include "fuzz/SeedLevel.h"
#include "render/CAnimationDictionary.h"
#include "render/CKLine.h"
#include "render/CSGRootNode.h"
#include "tests/support/EngineBox.h"

namespace
{
// One object of each class as it is born, also of those that are added after these lines were written.
class EveryClass
{
public:
    explicit EveryClass(SampleLevel& a_rLevel)
    {
        const CKYellowPages pages = Pages(); // managers announce themselves
        for (u32 ui32Category = 0; ui32Category < CKClassRegistry::k_ui32CategoryCount; ++ui32Category)
            for (u32 i = 0; i <= std::min(pages.m_pClassRegistry->GetLastClassId(ui32Category), k_ui32LastId); ++i)
                if (CKRegisteredBase* pObject = CreateObject(ui32Category, i))
                    Add(a_rLevel, pObject);
        Pages() = pages;
    }
    ~EveryClass() { std::ranges::for_each(m_apObjects, DestroyObject); }

private:
    static constexpr u32 k_ui32LastId = 999; // tests have the others

    void Add(SampleLevel& a_rLevel, CKRegisteredBase* a_pNew)
    {
        auto* pObject = CastTo<CKBaseObject>(a_pNew);
        if (!pObject || !pObject->IsFileOwned())
            return DestroyObject(a_pNew);
        m_apObjects.push_back(pObject);
        // These two can't be written empty.
        if (auto* pLine = CastTo<CKLine>(pObject))
            pLine->SetPoints({{0, 0, 0}, {1, 0, 0}});
        if (auto* pClips = CastTo<CAnimationDictionary>(pObject))
            pClips->m_aui32References = {0};
        a_rLevel.m_Contents.m_apObjects.push_back(pObject);
        if (auto* pNode = CastTo<CSGLeaf>(pObject))
            a_rLevel.m_pSceneRoot->AddChild(*pNode);
        else if (auto* pActor = CastTo<CKHkBase>(pObject))
            a_rLevel.m_pActors->AddMember(pActor);
    }

    std::vector<CKBaseObject*> m_apObjects;
};

void AddProgress(World& a_rWorld, SampleLevel& a_rLevel)
{
    a_rWorld.AddText({u"yes", u"oui"});
    a_rWorld.AddProgramText(203, {u"wait", u"attendez"});
    a_rWorld.m_Texts.m_NamedValues.push_back({1, 2});

    const auto add = [&](auto* a_pItem, auto& a_rapList)
    {
        a_pItem->m_pOwner = a_rLevel.m_pEntry;
        a_rapList.push_back(a_pItem);
        a_rLevel.m_Contents.m_apObjects.push_back(a_pItem);
        return a_pItem;
    };
    CKGameLevel& rEntry = *a_rLevel.m_pEntry;
    add(a_rWorld.NewGameData<CKGameModule>("task"), rEntry.m_Modules)->m_aChanges = {{a_rLevel.m_pActors, 1, 0, 1}};
    add(a_rLevel.New<CKGameModule>(), rEntry.m_Modules);
    add(a_rWorld.NewGameData<CKGameSekens>("speech"), rEntry.m_Sekens);
    add(a_rWorld.NewGameData<CKGameVideo>("film"), rEntry.m_Items)->m_pVideo = a_rWorld.AddFilm("NONE.MKV", {});
}

// Fills the level, and keeps what it answers until the world has been written.
template <class Function>
Archive MakeWorld(Function a_Fill)
{
    const TempFolder folder("Seed");
    World world(folder.m_Path);
    SampleLevel& rLevel = world.AddLevel(1, "seed");
    world.AddStart(rLevel, 0, "start");
    [[maybe_unused]] const auto kept = a_Fill(world, rLevel);
    world.Write();
    return Archive::ReadFolder(folder.m_Path);
}

Archive MakeScene(void (SeedLevel::*a_pAdd)())
{
    return MakeWorld(
        [=](World& a_rWorld, SampleLevel& a_rLevel)
        {
            SeedLevel level(a_rLevel, a_rWorld.m_Folder);
            (level.*a_pAdd)();
            return level;
        });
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
    rGame.RequestSave(false);
    engine.StepFrame();
    rGame.RequestOptionSave();
    engine.StepFrame();

    std::vector<u8> aBytes = ReadBytes(GetSavePath(engine));
    aBytes.resize(CKSaveFile::GetLevelStatesOffset(0) + 2 * CKSaveFile::k_i32LevelStateSize);
    a_rWorld.m_aFiles.push_back({Archive::k_szSaveName, aBytes});
}
} // namespace

std::map<std::string, Archive> MakeSeeds()
{
    std::map<std::string, Archive> seeds = {
        {"materials", MakeScene(&SeedLevel::AddMaterials)}, {"figure", MakeScene(&SeedLevel::AddFigure)},
        {"copies", MakeScene(&SeedLevel::AddCopies)},       {"particles", MakeScene(&SeedLevel::AddParticles)},
        {"effects", MakeScene(&SeedLevel::AddEffects)},     {"ground", MakeScene(&SeedLevel::AddGround)},
        {"cameras", MakeScene(&SeedLevel::AddCameras)},     {"sectors", MakeScene(&SeedLevel::AddSectors)},
        {"sounds", MakeScene(&SeedLevel::AddSounds)}};
    seeds["classes"] = MakeWorld([](World&, SampleLevel& a_rLevel) { return EveryClass(a_rLevel); });
    seeds["progress"] = MakeWorld(
        [](World& a_rWorld, SampleLevel& a_rLevel)
        {
            AddProgress(a_rWorld, a_rLevel);
            return true;
        });
    seeds["saved"] = seeds["progress"];
    AddSavedGame(seeds["saved"]);
    return seeds;
}
