// Heroes on ground that they can climb and run off, with a way that they are led along.

#include "authoring/GroundMap.h"
#include "authoring/HeroTeam.h"
#include "authoring/PathMap.h"
#include "engine/CKSector.h"
#include "fuzz/SeedLevel.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKSpline4.h"
#include "showcase/CKHkShowTour.h"
#include "world/CKMeshKluster.h"

namespace
{
class HeroSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddTeam();
};
const SeedScene s_aScenes[] = {
    {"heroes", &HeroSeeds::AddTeam},
};

void HeroSeeds::AddTeam()
{
    GroundMap(1, 1, 8.0f, {-4, 0, 2}).Build(*m_rLevel.NewGround(m_rSector));
    CCollisionMeshBase& rLedge = *m_rLevel.NewGround(m_rSector);
    GroundMap(1, 1, 1.0f, {0, 2, 7}, GroundMap::Cell::Open).Build(rLedge);
    rLedge.m_ui16StateFlags = CCollisionMeshBase::k_MarkedLedge;
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});

    HeroTeam team(m_rLevel);
    m_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    auto& rClips = *Add<CAnimationDictionary>();
    rClips.m_ui32Rows = rClips.m_ui32Columns = 1;
    rClips.m_aui32References = {0xFFFFFFFF};
    for (u32 i = 0; i < 3; ++i)
    {
        auto& rFigure = *AddSkinnedNode<CAnimatedNode>();
        team.GiveClips(team.AddHero(rFigure), rFigure, rClips);
    }
    auto* pTour = m_rLevel.AddActor<CKHkShowTour>();
    pTour->m_pWay = AddCurve();
    pTour->m_fPause = 0.0f;
}
} // namespace
