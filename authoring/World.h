#pragma once

// The sample world while it is made: the game file, its levels and its texts. A topic of the world has a .cpp file of
// its own in sample/, with a function that adds it, and a static object that has the function called:
//
//     static const Topic s_Topic(Topic::Life, AddSheep);
//
// A level is laid out in a folder of levels/, from the models of props/, on the stage of authoring/stage/.
//
// What hangs from the level's m_pSceneRoot is always there. What hangs from a sector's comes and goes with it:
//
//     CKSector& rFarm = *rLevel.NewSector();
//     rLevel.AddAirlock(rFarm, {{90, 50, 40}, {30, -10, -40}}); // highest corner first
//     AddFountain(rLevel, *rFarm.m_pSceneRoot, {70, 0, 0});
//     GroundMap(30, 40, 2.0f, {30, 0, -40}).Build(*rLevel.NewGround(rFarm));
//     rLevel.AddActor<CKHkSheep>()->m_pNode = rLevel.m_Scenery.AddNode(*rFarm.m_pSceneRoot, {60, 0, 0});
//
// - One sector at a time is loaded. When the view enters another one's airlock, the old sector
//   goes at once and the new one comes some frames later. So leave a gap between airlocks, and put them where
//   neither sector is in sight. What is seen from afar, and the ground between sectors, belongs to the level.
// - Geometries and textures find their file by themselves: the sector's if nothing else uses them. Clone models, clips,
//   light sets, cameras and game objects always stay with the level.
// - A sector's nodes exist all the time, but are empty while it is away, and as their file has them on every visit.
//   An actor whose node hangs there sleeps meanwhile, and takes the node up in Activate.

#include "authoring/CKLevelDraft.h"
#include "authoring/FilmWriter.h"
#include "authoring/Scenery.h"
#include "authoring/Speech.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKSector.h"
#include "engine/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameModule.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "game/progress/CKQ4GameState.h"
#include "game/progress/CKQ4GameStructure.h"
#include "platform/audio/Output.h"
#include "render/CSGSectorRoot.h"
#include "render/CVideoManager.h"
#include "script/speech/CKSrvSekensor.h"

#include <list>
#include <map>

class CKLocSpeaker;
class CKLocTextAccessor;
class MenuFonts;
class World;

// Everything that other objects don't refer to goes into m_Contents.
class SampleLevel : public CKLevelDraft
{
public:
    SampleLevel(World& a_rWorld, i32 a_i32Number, CKQ4GameLevel* a_pEntry);

    // A game object that is updated in every frame while the level runs.
    template <class T>
    T* AddActor()
    {
        T* pActor = New<T>();
        m_pActors->AddMember(pActor);
        return pActor;
    }
    // Each goes to the sector that its node hangs in, and sleeps while that is away.
    void SettleActors();
    // It is written where it is needed, and not at all unless something shows it. A name that is taken keeps its
    // picture.
    gfx::Ref<gfx::Texture> AddTexture(const char* a_szName, const gfx::Image& a_rImage);

    const i32 m_i32Number;
    CKQ4GameLevel* const m_pEntry;         // what the game knows of the level
    CKQ4GameManager* const m_pGameManager; // what the game's managers know of its objects
    CKQ4GameStructure* const m_pGameStructure;
    CKGrpStorage* const m_pActors;
    Scenery m_Scenery;
    Speech m_Speech;

private:
    std::map<std::string, gfx::Ref<gfx::Texture>> m_Textures;
};

class World
{
public:
    enum class Detail : u8
    {
        Sketch, // the same world without shadows, and with a blurred ground and sky: quick to make
        Fine,
    };

    explicit World(std::filesystem::path a_Folder, Detail a_eDetail = Detail::Sketch);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    // An object of the game file. List it in m_apGameObjects if no other one refers to it.
    template <class T>
    T* New()
    {
        T* pObject = CreateObject<T>();
        m_apOwned.push_back(pObject);
        return pObject;
    }
    // Saved games name it by an id that comes from its name: both last as long as the game does.
    template <class T>
    T* NewGameData(const char* a_szName)
    {
        T* pObject = New<T>();
        pObject->m_sName = a_szName;
        pObject->SetUid(MakeDataId(T::k_FullClassId, a_szName));
        pObject->m_ui32Flags |= CKGameDataBase::k_Resident;
        return pObject;
    }

    CKStdText* AddText(const Words& a_raWords);
    CKLocTextAccessor* AddTexts(SampleLevel& a_rLevel, std::initializer_list<Words> a_aTexts); // of an object there
    void AddProgramText(u32 a_ui32Id, const Words& a_raWords); // which the program shows under this number

    // Its player keeps the shape of its pictures. A file of that name is written once, as it was drafted first.
    CKVideoPlayerBase* AddFilm(const char* a_szFileName, video::FilmDraft a_Draft);
    CKVideoPlayerBase* AddPlayer(const CKVideoPlayerBase& a_rFilm); // another one of the same film

    SampleLevel& AddLevel(i32 a_i32Number, const char* a_szName);
    SampleLevel& GetLevel(i32 a_i32Number); // that a topic before this one has added
    // The game can begin here: the first one added is the usual place. The number is for saved games, and for the
    // game's option `-GameState`: no other start of the level ever gets it.
    CKQ4GameSpawnPoint* AddStart(SampleLevel& a_rLevel, i32 a_i32Sector, const char* a_szName, u32 a_ui32Number = 1);

    // Something to do in the level, which lists what it changes there for good. Saved games know it by its name.
    CKQ4GameModule* AddTask(SampleLevel& a_rLevel, const char* a_szName);

    CKLocSpeaker* GetSpeaker(const char* a_szName); // the same one whenever he is asked for
    u32 GetSpeechTime(f32 a_fSeconds);              // its index among those that sequences choose from

    // A file of one clip. It answers the name of the file that holds it: what sounds the same is stored once.
    std::string AddStream(std::string a_sFileName, audio::Wave a_Wave);

    const MenuFonts& GetFonts(); // drawn when they are first needed

    bool Write(); // once
    // They take the longest. A world without them is played all the same, and begins at once.
    bool WriteFilms() const;

    const std::filesystem::path m_Folder; // for files of other kinds
    const Detail m_eDetail;
    CKWorldWriter::Objects m_apGameObjects;
    CKQ4GameManager m_GameManager;
    CLocManager m_Texts;

private:
    void AddText(CKLocText* a_pText, const Words& a_raWords);
    CKUniqueId MakeDataId(CKFullClassId a_ClassId, std::string_view a_sName) const;
    void ListProgress(CKQ4GameState& a_rState) const;
    bool HasDoubleIds() const;
    void SetLanguage(std::size_t a_Language);
    bool WriteStreams() const;

    std::vector<std::pair<CKLocText*, Words>> m_aWords;
    CVideoManager m_Films;
    CKSrvSekensor m_SpeechTimes;
    std::map<std::string, CKLocSpeaker*> m_Speakers;
    std::unique_ptr<MenuFonts> m_pFonts;
    std::vector<std::pair<std::string, video::FilmDraft>> m_aFilmFiles;
    std::vector<std::pair<std::string, audio::Wave>> m_aStreamFiles;
    std::list<SampleLevel> m_Levels;
    std::vector<CKRegisteredBase*> m_apOwned;
};

class Topic
{
public:
    enum Order : u8
    {
        Game,   // what all levels share
        Places, // levels and what they look like
        Life,   // who and what is in them
    };
    using Function = void (*)(World& a_rWorld);

    Topic(Order a_eOrder, Function a_pAdd);
    static void AddAll(World& a_rWorld);
};
