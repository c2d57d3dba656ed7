#include "sample/levels/valleys/Chapters.h"

#include "authoring/Scripts.h"
#include "enemies/CKGrpFightZone.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"

namespace
{
constexpr i32 k_i32Valleys = 1;
constexpr u32 k_ui32FirstStart = 10; // for saved games: it never changes
constexpr u8 k_ui8HollowWay = 1;     // in the rows below

// What a player has at its beginning grows from place to place.
struct Row
{
    Words m_aTitle;
    const char* m_szName = nullptr; // of its start; null: where the story begins
    Valley m_eValley = k_Village;
    f32 m_fX = 0.0f; // along the valley
    CKQ4ProgressRecord m_Progress = {};
    StoryTask m_eNext = k_StoryTaskCount; // all before it is done, and so is what doesn't belong to the story
};

CKQ4ProgressRecord MakeProgress(u8 a_ui8Part, u8 a_ui8Gauge, u8 a_ui8Grip, u16 a_ui16Moves, u16 a_ui16Events,
                                u16 a_ui16Won = 0)
{
    return {.m_ui8FightGaugeLevel = a_ui8Gauge,
            .m_ui8SpecialGaugeLevel = a_ui8Grip,
            .m_ui8StoryProgress = a_ui8Part,
            .m_ui16EventsUnlocked = a_ui16Events,
            .m_ui16SeriesEventsOpen = a_ui16Events,
            .m_ui16EventsDone = a_ui16Won,
            .m_ui16MovesOffered = a_ui16Moves};
}

const std::vector<Row>& GetRows()
{
    constexpr u16 k_ui16OpenHill = (1 << k_i32TrialsToHill) - 1; // won by whoever is there
    static const std::vector<Row> s_aRows = {
        {{u"The square", u"La place"}},
        {{u"The hollow way", u"Le chemin creux"},
         "hollow way",
         k_Village,
         27.0f,
         MakeProgress(1, 0, 0, 0x001, 0),
         k_HammerHead},
        {{u"The mill", u"Le moulin"}, "mill", k_Fields, -18.0f, MakeProgress(2, 1, 0, 0x007, 0), k_HammerHead},
        {{u"The gorge", u"La gorge"}, "gorge", k_Fields, 27.0f, MakeProgress(3, 1, 1, 0x00F, 0), k_HammerShaft},
        {{u"The lakeside", u"Le bord du lac"},
         "lakeside",
         k_Lakeside,
         -27.0f,
         MakeProgress(4, 2, 1, 0x03F, 0),
         k_HammerRibbon},
        {{u"The bell", u"La cloche"}, "bell", k_Village, -27.0f, MakeProgress(5, 2, 2, 0x07F, 0), k_EveningBell},
        {{u"The festival", u"La fête"}, "festival", k_Lakeside, -28.0f, MakeProgress(6, 3, 2, 0x0FF, 0x0FF)},
        {{u"The last trial", u"La dernière épreuve"},
         "last trial",
         k_Lakeside,
         27.0f,
         MakeProgress(7, 4, 3, 0x1FF, 0x1FF, k_ui16OpenHill)},
    };
    return s_aRows;
}

Place GetPlace(const Row& a_rRow)
{
    return GetRoad().At(GetRoad().FindAlong(a_rRow.m_eValley, a_rRow.m_fX));
}

CKQ4GameState& GetState(World& a_rWorld, const CKGameSpawnPoint& a_rStart)
{
    const auto& rapStates = a_rWorld.m_GameManager.m_pGameStructure->m_GameStates;
    return static_cast<CKQ4GameState&>(**std::ranges::find(rapStates, &a_rStart, &CKGameState::m_pSpawnPoint));
}

// Whoever begins there has done all that the valleys ask for before.
void GiveProgress(World& a_rWorld, const CKGameSpawnPoint& a_rStart, const SampleLevel& a_rValleys, const Row& a_rRow)
{
    auto& rState = GetState(a_rWorld, a_rStart);
    rState.m_Progress = a_rRow.m_Progress;
    const auto& rapTasks = a_rValleys.m_pEntry->m_Modules;
    const auto isToDo = [&](const CKGameModule* a_pTask)
    {
        if (a_pTask == rapTasks[k_Brawl])
            return a_rRow.m_Progress.m_ui8StoryProgress <= k_ui8HollowWay;
        for (u32 i = a_rRow.m_eNext; i < k_StoryTaskCount; ++i)
            if (a_pTask->m_sName.starts_with(rapTasks[i]->m_sName))
                return true;
        return false;
    };
    for (CKGameModule* pTask : rapTasks)
        if (!isToDo(pTask))
            rState.m_aLists[CKGameState::k_Modules].push_back({pTask, 1});
}

// Whom the scarecrows beat, he begins again just before them.
void StartBeforeFight(SampleLevel& a_rLevel, CKQ4GameSpawnPoint& a_rStart)
{
    Scripts scripts(a_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(GetBrawlZone(a_rLevel).m_StartEvents)
        .Send(a_rStart, CKGameSpawnPoint::k_MakeCurrent);
}

// Nobody walks from valley to valley again because he was knocked out, or asked to start again.
void StartWhereHeHasCome(Workshop& a_rShop, const Row& a_rRow, CKQ4GameSpawnPoint& a_rStart)
{
    constexpr f32 k_fNear = 6.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const CKVector3 vHere = a_rShop.m_Stage.m_Land.Drop(GetPlace(a_rRow)).m_vPoint;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain(*rLevel.m_pGameStructure, GetStoryTask(rLevel, a_rRow.m_eNext));
    scripts.AddTrigger(rDomain)
        .When(scripts.AddZone(CKSphere{vHere, k_fNear}).m_EnteredEvents)
        .Send(a_rStart, CKGameSpawnPoint::k_MakeCurrent);
}
} // namespace

void AddChapters(World& a_rWorld, Workshop& a_rShop)
{
    for (u32 i = 0; i < GetRows().size(); ++i)
        if (GetRows()[i].m_szName)
        {
            const Row& rRow = GetRows()[i]; // the heroes begin there as they do in the village
            CKQ4GameSpawnPoint& rStart =
                a_rShop.AddStart(rRow.m_szName, k_ui32FirstStart + i, rRow.m_aTitle, GetPlace(rRow));
            GiveProgress(a_rWorld, rStart, a_rShop.m_rLevel, rRow);
            if (i == k_ui8HollowWay)
                StartBeforeFight(a_rShop.m_rLevel, rStart);
            else if (rRow.m_eNext != k_StoryTaskCount)
                StartWhereHeHasCome(a_rShop, rRow, rStart);
        }
}

void GiveProgressOfValleys(World& a_rWorld, const CKGameSpawnPoint& a_rStart, std::span<CKGameModule* const> a_apAlso)
{
    GiveProgress(a_rWorld, a_rStart, a_rWorld.GetLevel(k_i32Valleys), GetRows().back());
    for (CKGameModule* pTask : a_apAlso)
        GetState(a_rWorld, a_rStart).m_aLists[CKGameState::k_Modules].push_back({pTask, 1});
}

std::vector<Chapter> GetChapters(World& a_rWorld)
{
    constexpr i32 k_i32ProvingGrounds = 6, k_i32Hill = 10;
    const auto findStart = [&](i32 a_i32Level, const char* a_szName) // or the first one
    {
        const auto& rapStarts = a_rWorld.GetLevel(a_i32Level).m_pEntry->m_SpawnPoints;
        const auto start = std::ranges::find_if(rapStarts, [&](const CKGameSpawnPoint* a_pStart)
                                                { return a_szName && a_pStart->m_sName == a_szName; });
        return start != rapStarts.end() ? *start : rapStarts.front();
    };
    std::vector<Chapter> aChapters;
    for (const Row& rRow : GetRows())
        aChapters.push_back({rRow.m_aTitle, findStart(k_i32Valleys, rRow.m_szName)});
    // The last trial lies there; its start in the valleys is the way home.
    aChapters.back() = {{u"The castle hill", u"La colline du château"}, findStart(k_i32Hill, nullptr)};
    aChapters.push_back({k_aBehindCastle, findStart(k_i32Hill, k_szBehindCastle)});
    aChapters.push_back({k_aCastleCourt, findStart(k_i32Hill, k_szBeforeCourt)});
    aChapters.push_back({{u"The practice green", u"Le pré d'essai"}, findStart(k_i32ProvingGrounds, nullptr)});
    return aChapters;
}
