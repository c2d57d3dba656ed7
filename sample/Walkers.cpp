// Villagers who go their rounds about the pond and the wall, and meet on the road.

#include "sample/Walkers.h"

#include "render/CSGRootNode.h"
#include "sample/Figure.h"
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

    FigureMaker figures(rLevel);
    std::vector<CKVector3> avPlaces = {{6, 0, 5}, {-15, 0, 14}, {0, 0, 4}, {13, 0, 15}, {-3, 0, 16}};
    for (u32 i = 0; i < avPlaces.size(); ++i)
    {
        CNode* pFigure = figures.Add(*rLevel.m_pSceneRoot, avPlaces.back(), FigureMaker::GetLook(i + 1));
        CKHkShowWalker* pWalker = AddWalker(rLevel, pFigure, avPlaces);
        pWalker->m_fSpeed = 1.0f + 0.1f * f32(i);
        pWalker->m_fRestTime = 3.5f + 0.7f * f32(i); // long enough to wave
        std::ranges::rotate(avPlaces, avPlaces.begin() + 1);
    }
}
static const Topic s_Topic(Topic::Life, AddVillagers);
