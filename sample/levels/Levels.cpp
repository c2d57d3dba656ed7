// The game's levels.

#include "sample/levels/Levels.h"

#include "game/progress/CKQ4GameModule.h"
#include "sample/ui/Screens.h"

#include <algorithm>

namespace
{
struct Row
{
    i32 m_i32Number; // of its files, and for saved games: it never changes
    const char* m_szName;
    void (*m_pFill)(World& a_rWorld, SampleLevel& a_rLevel);
    void (*m_pAddScreens)(World& a_rWorld, SampleLevel& a_rLevel) = AddScreensOfPlay;
};
// The program begins at the first start of the first one, and every story at the first start of the second.
constexpr Row k_aLevels[] = {
    {0, "clock loft", FillLoft, AddScreensOfMenus},
    {1, "valleys", FillValleys},
    {2, "haystack leap", FillLeap},
    {3, "lantern dash", FillDash},
    {4, "ferrymen's tug", FillTug},
    {5, "frog swap", FillFrogs},
    {6, "proving grounds", FillProvingGrounds},
    {7, "threshing floor", FillThreshing},
    {8, "clapper throw", FillThrow},
    {9, "barge pole", FillBargePole},
    {11, "night ride", FillRide},
    {12, "brawl in tune", FillTune},
    {10, "castle hill", FillHill},
};

void AddLevels(World& a_rWorld)
{
    for (const Row& rRow : k_aLevels)
    {
        SampleLevel& rLevel = a_rWorld.AddLevel(rRow.m_i32Number, rRow.m_szName);
        rLevel.m_pEntry->m_pLoadingVideo = a_rWorld.m_GameManager.m_pDefaultLoadingVideo;
        rRow.m_pFill(a_rWorld, rLevel);
    }
    for (const Row& rRow : k_aLevels) // their pages lead to places of all levels, and show pictures of them
        rRow.m_pAddScreens(a_rWorld, a_rWorld.GetLevel(rRow.m_i32Number));
    a_rWorld.m_GameManager.m_pStartLevel = a_rWorld.GetLevel(k_aLevels[0].m_i32Number).m_pEntry;
}
const Topic s_Topic(Topic::Places, AddLevels);
} // namespace

CKQ4GameModule& GetTask(const SampleLevel& a_rLevel, std::string_view a_sName)
{
    return static_cast<CKQ4GameModule&>(
        **std::ranges::find(a_rLevel.m_pEntry->m_Modules, a_sName, &CKGameModule::m_sName));
}
