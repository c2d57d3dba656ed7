// Where each event begins, and how its players get there from the story, and back.

#include "authoring/Scripts.h"
#include "game/CKGameMessages.h"
#include "sample/levels/Levels.h"
#include "sample/levels/arena/Arena.h"
#include "sample/sound/People.h"
#include "script/speech/CKSekens.h"
#include "showcase/CKHkShowArena.h"

#include <algorithm>

namespace
{
constexpr i32 k_i32Arena = 2, k_i32Valleys = 1;
constexpr u32 k_ui32EventCount = CKQ4GameManager::k_ui32EventCount;
constexpr u32 k_ui32IsEventGame = 1204; // asked of the game manager
} // namespace

CKGameSpawnPoint* GetEventPlace(World& a_rWorld, u32 a_ui32Event)
{
    return a_rWorld.GetLevel(k_i32Arena).m_pEntry->m_SpawnPoints[a_ui32Event];
}

// Side by side behind the line. Whoever doesn't take part sleeps.
void AddEventPlaces(World& a_rWorld, Workshop& a_rShop)
{
    for (u32 event = 0; event < k_ui32EventCount; ++event)
    {
        const std::string sName = "event " + std::to_string(event);
        a_rWorld.AddStart(a_rShop.m_rLevel, 0, sName.c_str(), event + 1)->m_bMarkedStart = false;
    }
    a_rShop.AddEntrants({{16.4f, 0, 0}, -90.0f});
    a_rShop.m_rLevel.AddActor<CKHkShowArena>();
}

// From the story, a contest begins with the level. Whoever leaves it gets back to the lakeside, or to the menus.
void AddArenaScripts(World& a_rWorld, SampleLevel& a_rLevel)
{
    SampleLevel& rValleys = a_rWorld.GetLevel(k_i32Valleys);
    Scripts toArena(rValleys);
    CKTriggerDomain& rWay = toArena.AddDomain();
    for (u32 event = 0; event < k_ui32EventCount; ++event)
        toArena.AddTrigger(rWay)
            .When(rValleys.m_pGameManager->m_Contests.m_aEventTriggerLists[event])
            .Send(*GetEventPlace(a_rWorld, event), CKGameSpawnPoint::k_GoThere);

    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKQ4GameManager& rGame = *a_rLevel.m_pGameManager;
    scripts.AddTrigger(rDomain)
        .When(rGame.m_StartEvents)
        .If(rGame, k_ui32IsEventGame, false)
        .Send(rGame, k_MsgBeginEvent);
    // Until there are contests.
    CKSekens* pWait =
        a_rLevel.m_Speech.Add({{{k_Ansa,
                                 {u"The straw is still being carried in!\\nHave a run, and pause to leave.",
                                  u"On apporte encore la paille !\\nCourez un peu ; la pause m\u00E8ne dehors."}}}});
    scripts.AddTrigger(rDomain).When(rGame.m_StartEvents).Send(*pWait, CKSekens::k_MessagePlay);
    auto& raLists = rGame.m_Contests.m_aGameEventLists;
    const auto& rapPlaces = rValleys.m_pEntry->m_SpawnPoints;
    CKGameSpawnPoint& rLakeside =
        **std::ranges::find(rapPlaces, std::string_view("lakeside bench"), &CKGameSpawnPoint::m_sName);
    for (const auto eList : {CKContestData::k_FirstRequest, CKContestData::k_ContestOver})
        scripts.AddTrigger(rDomain)
            .When(raLists[eList])
            .If(rGame, k_ui32IsEventGame, false)
            .Send(rLakeside, CKGameSpawnPoint::k_GoThere);
    for (const auto eList : {CKContestData::k_ContestOver, CKContestData::k_SeriesOver})
        scripts.AddTrigger(rDomain).When(raLists[eList]).If(rGame, k_ui32IsEventGame).Send(rGame, k_MsgLeaveLevel);
}
