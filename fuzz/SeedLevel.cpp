#include "fuzz/SeedLevel.h"

#include "authoring/Curves.h"
#include "authoring/HeroTeam.h"
#include "authoring/Shapes.h"
#include "render/CKSpline4.h"
#include "render/CSGSectorRoot.h"

const std::vector<gfx::Hierarchy::Node> SeedLevel::k_aBones = {{0, false, false}, {1, true, true}, {2, true, false}};

std::vector<SeedScene>& SeedScene::GetAll()
{
    static std::vector<SeedScene> s_aAll;
    return s_aAll;
}

SeedLevel::SeedLevel(World& a_rWorld, SampleLevel& a_rLevel, CKSector& a_rSector)
    : m_rWorld(a_rWorld)
    , m_rLevel(a_rLevel)
    , m_rSector(a_rSector)
    , m_rRoot(*a_rSector.m_pSceneRoot)
    , m_pTexture(a_rLevel.AddTexture("dot", gfx::Image(2, 2)))
{
}

gfx::Ref<gfx::Mesh> SeedLevel::MakeMesh(bool a_bSkinned) const
{
    ShapeBuilder shape(m_pTexture);
    shape.AddPicture({}, 2.0f, 2.0f);
    gfx::Ref<gfx::Mesh> pMesh = shape.GetMesh();
    if (a_bSkinned)
    {
        pMesh->m_pSkin = std::make_unique<gfx::Skin>();
        pMesh->m_pSkin->m_aInverseBind.resize(k_aBones.size());
        pMesh->m_pSkin->m_aVertices.assign(pMesh->m_aPositions.size(), {{1, 2, 0, 0}, {0.5f, 0.5f, 0, 0}});
    }
    return pMesh;
}

CKSpline4* SeedLevel::AddCurve()
{
    constexpr CKVector3 k_avPoints[] = {{0, 0, 0}, {0, 0, 0.5f}, {0.5f, 0, 1}, {1, 0, 1},
                                        {1, 0, 1}, {2, 0, 1},    {2, 1, 2},    {3, 0, 3}};
    auto* pCurve = Add<CKSpline4>();
    MakeCurve(*pCurve, k_avPoints, 4);
    return pCurve;
}

CKHkQ4Hero& SeedLevel::AddHero(CNode& a_rNode)
{
    HeroTeam team(m_rLevel);
    m_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    return team.AddHero(a_rNode);
}
