// The game's levels.

#include "sample/levels/Levels.h"

#include "sample/ui/Screens.h"

namespace
{
struct Row
{
    i32 m_i32Number; // of its files, and for saved games: it never changes
    const char* m_szName;
    void (*m_pFill)(World& a_rWorld, SampleLevel& a_rLevel);
};
// The game begins at the first start of the first one.
constexpr Row k_aLevels[] = {
    {1, "valleys", FillValleys},
    {6, "proving grounds", FillProvingGrounds},
};

void AddLevels(World& a_rWorld)
{
    for (const Row& rRow : k_aLevels)
    {
        SampleLevel& rLevel = a_rWorld.AddLevel(rRow.m_i32Number, rRow.m_szName);
        rRow.m_pFill(a_rWorld, rLevel);
        AddScreensOfPlay(a_rWorld, rLevel);
    }
}
const Topic s_Topic(Topic::Places, AddLevels);
} // namespace
