// Villagers who go their rounds about the pond and the wall, and meet on the road.

#include "sample/Walkers.h"

#include "render/CSGRootNode.h"
#include "sample/PathMap.h"

static void AddVillagePaths(SampleLevel& a_rLevel)
{
    PathMap map(a_rLevel);
    const u16 west = map.AddArea({-18, 0, 2}, {0, 4, 18});
    const u16 east = map.AddArea({0, 0, 2}, {15, 4, 21});
    map.Join(west, east);
    map.AddBlock({-9, 0, 12}, 9, 7);             // pond
    map.AddBlock({6.5f, 0, 7.25f}, 7, 0.5f);     // wall
    map.AddBlock({8, 0, 14}, 7.4f, 6.0f, 72.0f); // house
}

static void AddVillagers(World& a_rWorld)
{
    SampleLevel& rLevel = a_rWorld.GetLevel(1);
    AddVillagePaths(rLevel);

    std::vector<CKVector3> avPlaces = {{6, 0, 5}, {-15, 0, 14}, {0, 0, 4}, {13, 0, 15}, {-3, 0, 16}};
    for (u32 i = 0; i < avPlaces.size(); ++i)
    {
        CNode* pFigure = rLevel.m_Scenery.AddFigure(*rLevel.m_pSceneRoot, avPlaces.back());
        AddWalker(rLevel, pFigure, avPlaces)->m_fSpeed = 1.3f + 0.15f * f32(i);
        std::ranges::rotate(avPlaces, avPlaces.begin() + 1);
    }
}
static const Topic s_Topic(Topic::Life, AddVillagers);
