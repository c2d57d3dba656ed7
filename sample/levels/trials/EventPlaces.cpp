// Where each event begins, and how its players get there from the story, and back.

#include "authoring/Scripts.h"
#include "game/CKGameMessages.h"
#include "sample/figures/HeroLooks.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Shore.h"

#include <algorithm>

namespace
{
constexpr i32 k_i32Menus = 0, k_i32Valleys = 1;
constexpr u32 k_ui32EventCount = CKQ4GameManager::k_ui32EventCount;
constexpr u32 k_ui32IsEventGame = 1204; // asked of the game manager
constexpr u16 k_ui16TellWithButton = k_MsgFirstQuestion + 1;

// Whoever was best at an event joins those who can be chosen in the menus, once a story's player has won it. With the
// last one comes Orla as she was on the way.
constexpr std::array<i32, k_ui32EventCount> k_ai32Beaten = {1, 2, 3, 5, 6, 7, 9, 10, 8};
constexpr i32 k_i32Orla = 11;

constexpr i32 k_i32LastOne = CKHkVarnithGameBase::k_Chariots; // which has one round

// Event n gets level n + 2, from the fifth one on n + 3; the one in tune gets 12. 0: it has none yet.
constexpr std::array<i32, k_ui32EventCount> k_ai32Levels = {2, 3, 4, 5, 7, 8, 9, 12, 11};

CKGameSpawnPoint* FindPlace(const World& a_rWorld, std::string_view a_sName)
{
    const auto& rapStarts = static_cast<CKQ4GameStructure&>(*a_rWorld.m_GameManager.m_pGameStructure).m_Starts;
    const auto start = std::ranges::find(rapStarts, a_sName, &CKGameSpawnPoint::m_sName);
    return start != rapStarts.end() ? *start : nullptr;
}

Words PraiseWinner(i32 a_i32Event)
{
    constexpr std::u16string_view k_asWon[] = {u"All three rounds are won!", u"Les trois manches sont gagnées !"};
    constexpr std::u16string_view k_asLastWon[] = {u"The last trial is won!", u"La dernière épreuve est gagnée !"};
    constexpr std::u16string_view k_asInMenu[] = {
        u"\\nUnder \"Sports events\" in the main menu,\\nyou may now also play as ",
        u"\\nSous \u00AB Épreuves sportives \u00BB au menu,\\non peut maintenant aussi jouer "};
    constexpr std::u16string_view k_asAnd[] = {u" and ", u" et "};
    Words aPraise;
    const Words& raBeaten = figure::GetEntrantName(k_ai32Beaten[a_i32Event]);
    const bool bLast = a_i32Event == k_i32LastOne;
    for (std::size_t i = 0; i < aPraise.size(); ++i)
    {
        aPraise[i] = std::u16string((bLast ? k_asLastWon : k_asWon)[i]) + std::u16string(k_asInMenu[i]) + raBeaten[i];
        if (bLast)
            aPraise[i] += std::u16string(k_asAnd[i]) + figure::GetEntrantName(k_i32Orla)[i];
        aPraise[i] += u".";
    }
    return aPraise;
}

std::string GetPlaceName(u32 a_ui32Event)
{
    return "event " + std::to_string(a_ui32Event);
}
} // namespace

CKGameSpawnPoint* GetEventPlace(World& a_rWorld, u32 a_ui32Event)
{
    return FindPlace(a_rWorld, GetPlaceName(a_ui32Event));
}

std::optional<u32> FindEventToWin(u32 a_ui32Entrant)
{
    const auto event = std::ranges::find(k_ai32Beaten, i32(a_ui32Entrant));
    if (a_ui32Entrant == k_i32Orla)
        return k_i32LastOne;
    return event != k_ai32Beaten.end() ? std::optional(u32(event - k_ai32Beaten.begin())) : std::nullopt;
}

void AddEventPlaces(World& a_rWorld, SampleLevel& a_rLevel)
{
    for (u32 event = 0; event < k_ui32EventCount; ++event)
        if (k_ai32Levels[event] == a_rLevel.m_i32Number)
            a_rWorld.AddStart(a_rLevel, 0, GetPlaceName(event).c_str(), 1)->m_bMarkedStart = false;
}

// From the story, a contest begins with the level. Whoever leaves it gets back to the lakeside, or to the menus.
void AddEventScripts(World& a_rWorld, SampleLevel& a_rLevel)
{
    SampleLevel& rValleys = a_rWorld.GetLevel(k_i32Valleys);
    const i32 i32Event = static_cast<i32>(std::ranges::find(k_ai32Levels, a_rLevel.m_i32Number) - k_ai32Levels.begin());
    Scripts toEvent(rValleys);
    toEvent.AddTrigger(toEvent.AddDomain())
        .When(rValleys.m_pGameManager->m_Contests.m_aEventTriggerLists[i32Event])
        .Send(*GetEventPlace(a_rWorld, i32Event), CKGameSpawnPoint::k_GoThere);
    // Everybody may play it in the menus, until those are there that are meant to be open from the start.
    SampleLevel& rMenus = a_rWorld.GetLevel(k_i32Menus);
    Scripts inMenus(rMenus);
    inMenus.AddTrigger(inMenus.AddDomain())
        .When(rMenus.m_pGameManager->m_StartEvents)
        .Send(*rMenus.m_pGameManager, k_MsgUnlockEvent, i32Event);

    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKQ4GameManager& rGame = *a_rLevel.m_pGameManager;
    scripts.AddTrigger(rDomain)
        .When(rGame.m_StartEvents)
        .If(rGame, k_ui32IsEventGame, false)
        .Send(rGame, k_MsgBeginEvent);
    auto& raLists = rGame.m_Contests.m_aGameEventLists;
    scripts.AddTrigger(rDomain)
        .When(raLists[CKContestData::k_ContestOver])
        .If(rGame, k_ui32IsEventGame, false)
        .Send(rGame, k_ui16TellWithButton, a_rWorld.AddText(PraiseWinner(i32Event)))
        .Send(rGame, k_MsgUnlockEvent, i32Event)
        .Send(rGame, k_MsgUnlockCharacter, k_ai32Beaten[i32Event]);
    if (i32Event == k_i32LastOne)
        scripts.AddTrigger(rDomain)
            .When(raLists[CKContestData::k_ContestOver])
            .If(rGame, k_ui32IsEventGame, false)
            .Send(rGame, k_MsgUnlockCharacter, k_i32Orla);
    else // the last one has a way of its own
    {
        CKGameSpawnPoint& rLakeside = *FindPlace(a_rWorld, "lakeside bench");
        scripts.AddTrigger(rDomain)
            .When(raLists[CKContestData::k_ContestOver])
            .If(rGame, k_ui32IsEventGame, false)
            .Send(rLakeside, CKGameSpawnPoint::k_MakeCurrentAndSave);
        for (const auto eList : {CKContestData::k_FirstRequest, CKContestData::k_ContestOver})
            scripts.AddTrigger(rDomain)
                .When(raLists[eList])
                .If(rGame, k_ui32IsEventGame, false)
                .Send(rLakeside, CKGameSpawnPoint::k_GoThere);
    }
}
