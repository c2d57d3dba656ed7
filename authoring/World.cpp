#include "authoring/World.h"

#include "authoring/MenuFonts.h"
#include "engine/CKGameModule.h"
#include "engine/CKLevel.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSaveSeal.h"
#include "game/progress/CKGameSekens.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GamePickup.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStackType1.h"
#include "mechanisms/push/CKHkPushStackType2.h"
#include "platform/File.h"
#include "platform/audio/StreamFile.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CTextureDictionary.h"
#include "render/TextureIo.h"
#include "render/WIN32_CKVideo.h"
#include "script/CKSrvCinematic.h"
#include "ui/CManager2d.h"

#include <algorithm>
#include <cstdio>
#include <future>

// The third word of an id that begins with the number of a level, and of a place in it.
enum class IdOf : u32
{
    Level = 1,
    SpawnPoint,
    GameState,
};

static CKUniqueId MakeId(IdOf a_eKind, i32 a_i32Level, u32 a_ui32Start = 0)
{
    return {u32(a_i32Level), a_ui32Start, u32(a_eKind), 0};
}

SampleLevel::SampleLevel(World& a_rWorld, i32 a_i32Number, CKQ4GameLevel* a_pEntry)
    : m_i32Number(a_i32Number)
    , m_pEntry(a_pEntry)
    , m_pGameManager(New<CKQ4GameManager>())
    , m_pGameStructure(New<CKQ4GameStructure>())
    , m_pActors(NewGroup<CKGrpStorage>())
    , m_Speech(a_rWorld, *this)
{
    m_pLevel->m_Uid = a_pEntry->m_LevelUid;
    m_pGameManager->m_pMecaGroup = m_pMecas;
    m_Contents.m_apObjects.insert(m_Contents.m_apObjects.end(), {a_pEntry, m_pGameManager, m_pGameStructure});
    GetService<CKSrvCinematic>()->m_apListeners.push_back(m_pGameManager);
}

void SampleLevel::SettleActors()
{
    for (const CKGrpBase* pGroup : {static_cast<CKGrpBase*>(m_pActors), static_cast<CKGrpBase*>(m_pMecas)})
        for (CKHkBase* pActor : pGroup->GetMemberList())
            if (pActor->m_pNode)
                pActor->m_ui32Sector = u32(std::max(pActor->m_pNode->GetSectorNumber(), 0));
}

gfx::Ref<gfx::Texture> SampleLevel::AddTexture(const char* a_szName, const gfx::Image& a_rImage)
{
    gfx::Ref<gfx::Texture>& rpTexture = m_Textures[a_szName];
    if (!rpTexture)
    {
        New<CTextureDictionary>()->AddTexture(a_szName, a_rImage); // one each, so that each finds its own file
        rpTexture = FindTextureByName(a_szName);
    }
    return rpTexture;
}

World::World(std::filesystem::path a_Folder, Detail a_eDetail) : m_Folder(std::move(a_Folder)), m_eDetail(a_eDetail)
{
    m_GameManager.Init();
    // What a hero is offered first, when several things are near.
    m_GameManager.m_Claims.m_ClassPriorityList = {
        CKHkOrientableMirror::k_FullClassId, CKHkBar::k_FullClassId,
        CKHkTelepherTowed::k_FullClassId,    CKHkPushObstacle::k_FullClassId,
        CKHkPushStack::k_FullClassId,        CKHkPushStackType1::k_FullClassId,
        CKHkPushStackType2::k_FullClassId,   CKHkHeroBallSpawner::k_FullClassId};
    m_Texts.m_ai32LanguageCodes.assign(std::begin(k_ai32LanguageCodes), std::end(k_ai32LanguageCodes));
    m_apGameObjects = {&m_GameManager, m_GameManager.m_pGameStructure, &m_Texts, &m_Films, &m_SpeechTimes};
    m_SpeechTimes.m_fPatience = 3.0f;
    m_SpeechTimes.m_fLongPatience = 10.0f;
    for (CKPlayerBase* pPlayer : m_GameManager.m_apPlayers)
    {
        pPlayer->m_pProfileData = NewGameData<CKQ4GameState>("Profile");
        pPlayer->m_pProfileData->m_pOwner = m_GameManager.m_pGameStructure;
    }
}

World::~World()
{
    m_Levels.clear();
    for (; !m_apOwned.empty(); m_apOwned.pop_back())
        DestroyObject(m_apOwned.back());
    m_GameManager.Shutdown();
}

// Of several with one name, each has its own. The order in which others are made doesn't matter.
CKUniqueId World::MakeDataId(CKFullClassId a_ClassId, std::string_view a_sName) const
{
    constexpr u32 k_ui32Data = 0x41544144; // "DATA"
    CKUniqueId id(GetChecksum(std::span(reinterpret_cast<const u8*>(a_sName.data()), a_sName.size())), a_ClassId, 0,
                  k_ui32Data);
    const auto isTaken = [&](const CKRegisteredBase* a_pObject)
    {
        const auto* pData = CastTo<CKGameDataBase>(static_cast<const CKBaseObject*>(a_pObject));
        return pData && *pData->GetUid() == id;
    };
    while (std::ranges::any_of(m_apOwned, isTaken))
        ++id.m_aWords[2];
    return id;
}

// As French has it: no line begins with these signs.
static std::u16string KeepSigns(std::u16string a_sText)
{
    constexpr std::u16string_view k_sAfterSpace = u"!?:;\u00BB";
    constexpr char16_t k_cKept = u'\u00A0';
    for (std::size_t i = 1; i < a_sText.size(); ++i)
        if (a_sText[i - 1] == u' ' && k_sAfterSpace.find(a_sText[i]) != k_sAfterSpace.npos)
            a_sText[i - 1] = k_cKept;
        else if (a_sText[i - 1] == u'\u00AB' && a_sText[i] == u' ')
            a_sText[i] = k_cKept;
    return a_sText;
}

void World::AddText(CKLocText* a_pText, const Words& a_raWords)
{
    Words& raWords = m_aWords.emplace_back(a_pText, a_raWords).second;
    std::ranges::transform(raWords, raWords.begin(), KeepSigns);
}

CKStdText* World::AddText(const Words& a_raWords)
{
    CKStdText* pText = New<CKStdText>();
    AddText(pText, a_raWords);
    m_Texts.m_Texts.push_back(pText);
    return pText;
}

CKLocTextAccessor* World::AddTexts(SampleLevel& a_rLevel, std::initializer_list<Words> a_aTexts)
{
    auto* pTexts = a_rLevel.New<CKLocTextAccessor>();
    for (const Words& raWords : a_aTexts)
        pTexts->m_apTexts.push_back(AddText(raWords));
    return pTexts;
}

void World::AddProgramText(u32 a_ui32Id, const Words& a_raWords)
{
    CKTrcText* pText = New<CKTrcText>();
    AddText(pText, a_raWords);
    m_Texts.m_TextMap[a_ui32Id] = pText;
}

CKLocSpeaker* World::GetSpeaker(const char* a_szName)
{
    CKLocSpeaker*& rpSpeaker = m_Speakers[a_szName];
    if (!rpSpeaker)
        rpSpeaker = NewGameData<CKLocSpeaker>(a_szName);
    return rpSpeaker;
}

u32 World::GetSpeechTime(f32 a_fSeconds)
{
    std::vector<f32>& rafTimes = m_SpeechTimes.m_afTimes;
    const auto found = std::ranges::find(rafTimes, a_fSeconds);
    const u32 ui32Index = u32(found - rafTimes.begin());
    if (found == rafTimes.end())
        rafTimes.push_back(a_fSeconds);
    return ui32Index;
}

CKVideoPlayerBase* World::AddFilm(const char* a_szFileName, video::FilmDraft a_Draft)
{
    auto* pPlayer = New<WIN32_CKVideo>();
    pPlayer->m_sFileName = a_szFileName;
    pPlayer->m_ui32Flags = CKVideoPlayerBase::k_KeepAspect;
    pPlayer->m_fAspectRatio = f32(a_Draft.m_i32Height) / f32(a_Draft.m_i32Width);
    m_Films.m_apPlayList.push_back(pPlayer);
    if (std::ranges::find(m_aFilmFiles, a_szFileName, [](const auto& a_rFile) { return a_rFile.first; }) ==
        m_aFilmFiles.end())
        m_aFilmFiles.emplace_back(a_szFileName, std::move(a_Draft));
    return pPlayer;
}

CKVideoPlayerBase* World::AddPlayer(const CKVideoPlayerBase& a_rFilm)
{
    auto* pPlayer = New<WIN32_CKVideo>();
    pPlayer->m_sFileName = a_rFilm.m_sFileName;
    pPlayer->m_ui32Flags = a_rFilm.m_ui32Flags.load();
    pPlayer->m_fAspectRatio = a_rFilm.m_fAspectRatio;
    m_Films.m_apPlayList.push_back(pPlayer);
    return pPlayer;
}

SampleLevel& World::AddLevel(i32 a_i32Number, const char* a_szName)
{
    constexpr u32 k_ui32SampleLevel = 0x4C564C;
    auto* pEntry = NewGameData<CKQ4GameLevel>(a_szName);
    pEntry->SetUid(MakeId(IdOf::Level, a_i32Number));
    pEntry->m_i32LevelNumber = a_i32Number;
    pEntry->m_LevelUid = {static_cast<u32>(a_i32Number), 0, 0, k_ui32SampleLevel};
    pEntry->m_pOwner = m_GameManager.m_pGameStructure;
    m_GameManager.m_pGameStructure->m_Levels.push_back(pEntry);
    return m_Levels.emplace_back(*this, a_i32Number, pEntry);
}

SampleLevel& World::GetLevel(i32 a_i32Number)
{
    return *std::ranges::find(m_Levels, a_i32Number, &SampleLevel::m_i32Number);
}

CKQ4GameSpawnPoint* World::AddStart(SampleLevel& a_rLevel, i32 a_i32Sector, const char* a_szName, u32 a_ui32Number)
{
    auto* pSpawnPoint = NewGameData<CKQ4GameSpawnPoint>(a_szName);
    pSpawnPoint->SetUid(MakeId(IdOf::SpawnPoint, a_rLevel.m_i32Number, a_ui32Number));
    pSpawnPoint->m_pOwner = a_rLevel.m_pEntry;
    pSpawnPoint->m_i32Sector = a_i32Sector;
    pSpawnPoint->m_bMarkedStart = true;
    pSpawnPoint->m_ui32Flags |= CKGameSpawnPoint::k_KeepsProgress | CKGameSpawnPoint::k_SavesQuietly;
    a_rLevel.m_pEntry->m_SpawnPoints.push_back(pSpawnPoint);
    a_rLevel.m_Contents.m_apObjects.push_back(pSpawnPoint);

    auto& rStructure = static_cast<CKQ4GameStructure&>(*m_GameManager.m_pGameStructure);
    rStructure.m_Starts.push_back(pSpawnPoint);
    auto* pState = NewGameData<CKQ4GameState>(a_szName);
    pState->SetUid(MakeId(IdOf::GameState, a_rLevel.m_i32Number, a_ui32Number));
    pState->m_pOwner = &rStructure;
    pState->m_pSpawnPoint = pSpawnPoint;
    rStructure.m_GameStates.push_back(pState);
    if (!rStructure.m_pDefaultGameState)
        rStructure.m_pDefaultGameState = pState;
    return pSpawnPoint;
}

CKQ4GameModule* World::AddTask(SampleLevel& a_rLevel, const char* a_szName)
{
    auto* pTask = NewGameData<CKQ4GameModule>(a_szName);
    pTask->m_pOwner = a_rLevel.m_pEntry;
    a_rLevel.m_pEntry->m_Modules.push_back(pTask);
    a_rLevel.m_Contents.m_apObjects.push_back(pTask);
    return pTask;
}

const MenuFonts& World::GetFonts()
{
    if (!m_pFonts)
        m_pFonts = std::make_unique<MenuFonts>();
    return *m_pFonts;
}

void World::SetLanguage(std::size_t a_Language)
{
    for (auto& [pText, aWords] : m_aWords)
        pText->m_sText = aWords[a_Language];
}

static void ListFinds(const CKQ4GameLevel& a_rLevel, CKQ4GameState& a_rState)
{
    for (CKQ4GameBirdZone* pZone : a_rLevel.m_BirdZones)
        a_rState.m_CageStates.push_back({pZone});
    const auto listPickups = [&](CKQ4GameState::Pickups a_eList, const CKQ4GameLevel::Pickups& a_rapPickups)
    {
        for (CKQ4GamePickup* pPickup : a_rapPickups)
            a_rState.m_aPickupStates[a_eList].push_back({pPickup});
    };
    listPickups(CKQ4GameState::k_GaugeUpgrades, a_rLevel.m_GaugeUpgradePickups);
    listPickups(CKQ4GameState::k_HealthMaxima, a_rLevel.m_HealthMaxPickups);
    listPickups(CKQ4GameState::k_SpecialItems, a_rLevel.m_SpecialItemPickups);
}

// A state remembers only what it lists. What its maker has listed already is done there.
void World::ListProgress(CKQ4GameState& a_rState) const
{
    for (CKGameLevel* pLevel : m_GameManager.m_pGameStructure->m_Levels)
    {
        a_rState.m_aLists[CKGameState::k_Levels].push_back({pLevel});
        auto& raModules = a_rState.m_aLists[CKGameState::k_Modules];
        for (CKGameModule* pModule : pLevel->m_Modules)
            if (std::ranges::count(raModules, pModule, &CKGameState::Entry::m_pObject) == 0)
                raModules.push_back({pModule});
        for (CKGameDataItemBase* pItem : pLevel->m_Items)
            a_rState.m_aLists[CKGameState::k_Items].push_back({pItem});
        for (CKGameDataItemBase* pSpeech : pLevel->m_Sekens)
            a_rState.m_aLists[CKGameState::k_Sekens].push_back({pSpeech});
        if (const auto* pOwnLevel = CastTo<CKQ4GameLevel>(pLevel))
            ListFinds(*pOwnLevel, a_rState);
    }
}

// Saved games would take the one for the other.
bool World::HasDoubleIds() const
{
    std::map<std::array<u32, 4>, const CKGameDataBase*> known;
    bool bDouble = false;
    for (const CKRegisteredBase* pObject : m_apOwned)
        if (const auto* pData = CastTo<CKGameDataBase>(static_cast<const CKBaseObject*>(pObject)))
            if (const auto [entry, bNew] = known.emplace(pData->GetUid()->m_aWords, pData);
                !bNew && !pData->GetUid()->IsNull())
            {
                std::fprintf(stderr, "\"%s\" and \"%s\" have one number\n", entry->second->m_sName.c_str(),
                             pData->m_sName.c_str());
                bDouble = true;
            }
    return bDouble;
}

bool World::Write()
{
    if (HasDoubleIds())
        return false;
    auto& rStructure = static_cast<CKQ4GameStructure&>(*m_GameManager.m_pGameStructure);
    for (CKGameState* pState : rStructure.m_GameStates)
        ListProgress(static_cast<CKQ4GameState&>(*pState));
    for (CKPlayerBase* pPlayer : m_GameManager.m_apPlayers)
    {
        ListProgress(static_cast<CKQ4GameState&>(*pPlayer->m_pProfileData));
        static_cast<CKQ4Player*>(pPlayer)->m_ReachedStarts.resize(rStructure.CountMarkedStarts());
    }

    CKWorldWriter writer(m_Folder);
    bool bGood = writer.WriteGame(CKQ4GameManager::k_FullClassId, m_apGameObjects);
    for (SampleLevel& rLevel : m_Levels)
    {
        rLevel.SettleActors();
        // They store something of every level that is left.
        CKWorldWriter::Objects& rapObjects = rLevel.m_Contents.m_apObjects;
        rapObjects.insert(rapObjects.end(), m_GameManager.m_apPlayers.begin(), m_GameManager.m_apPlayers.end());
        bGood = rLevel.Write(writer, rLevel.m_i32Number) && bGood;
    }
    for (u32 i = 0; i < std::size(k_ai32LanguageCodes); ++i)
    {
        SetLanguage(i);
        bGood = writer.WriteTexts(i, {&m_Texts}) && bGood;
        for (SampleLevel& rLevel : m_Levels)
        {
            rLevel.m_Speech.SetLanguage(i);
            bGood = writer.WriteTexts(i, rLevel.m_i32Number,
                                      {rLevel.m_pGraphic, rLevel.m_pManager2d, rLevel.GetService<CKSrvSekensor>()}) &&
                    bGood;
        }
    }
    if (m_pFonts)
        MenuFonts::WriteLicence(m_Folder);
    return WriteStreams() && bGood;
}

std::string World::AddStream(std::string a_sFileName, audio::Wave a_Wave)
{
    const auto found = std::ranges::find(m_aStreamFiles, a_Wave, &std::pair<std::string, audio::Wave>::second);
    if (found != m_aStreamFiles.end())
        return found->first;
    return m_aStreamFiles.emplace_back(std::move(a_sFileName), std::move(a_Wave)).first;
}

bool World::WriteStreams() const
{
    for (const auto& [sName, wave] : m_aStreamFiles)
        if (!audio::StreamFile::Write(platform::ResolveName(m_Folder.string(), sName), wave.m_ui32Rate,
                                      u16(wave.m_ui32Channels), {&wave.m_aSamples, 1}))
            return false;
    return std::ranges::all_of(m_Levels, [](const SampleLevel& a_rLevel) { return a_rLevel.m_Speech.WriteClips(); });
}

bool World::WriteFilms() const
{
    std::vector<std::future<bool>> aFilms;
    for (const auto& [sName, draft] : m_aFilmFiles)
        aFilms.push_back(std::async(std::launch::async, video::WriteFilm,
                                    platform::ResolveName(m_Folder.string(), sName), std::cref(draft)));
    bool bGood = true;
    for (std::size_t i = 0; i < aFilms.size(); ++i)
        if (!aFilms[i].get())
        {
            std::fprintf(stderr, "the film %s can't be written\n", m_aFilmFiles[i].first.c_str());
            bGood = false;
        }
    return bGood;
}

namespace
{
using Topics = std::multimap<Topic::Order, Topic::Function>;

Topics& GetTopics()
{
    static Topics s_Topics;
    return s_Topics;
}
} // namespace

Topic::Topic(Order a_eOrder, Function a_pAdd)
{
    GetTopics().emplace(a_eOrder, a_pAdd);
}

void Topic::AddAll(World& a_rWorld)
{
    for (const auto& [eOrder, pAdd] : GetTopics())
        pAdd(a_rWorld);
}
