// Mechanisms, each with all that it can know, and a hero who stands on them.

#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "engine/CKSector.h"
#include "fuzz/SeedLevel.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/CKHkPressionStoneGroup.h"
#include "render/CAnimatedNode.h"
#include "render/CKSpline4.h"
#include "render/CSGHotSpot.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"

namespace
{
class MecaSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddDoor();
    void AddPlatform();
    void AddPlates();

private:
    CDynamicGround* AddTop(CNode& a_rNode)
    {
        auto* pTop = m_rLevel.New<CDynamicGround>();
        pTop->m_aVertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}};
        pTop->m_aTriangles = {{0, 1, 2}};
        pTop->BuildIndex();
        pTop->Follow(&a_rNode);
        m_rSector.m_pMeshKlusters->m_apMeshes.push_back(pTop);
        return pTop;
    }
};
const SeedScene s_aScenes[] = {
    {"door", &MecaSeeds::AddDoor},
    {"platform", &MecaSeeds::AddPlatform},
    {"plates", &MecaSeeds::AddPlates},
};

void MecaSeeds::AddDoor()
{
    AddHero(*AddNode());
    PathMap paths(m_rLevel);
    paths.AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rDoor = *m_rLevel.AddMeca<CKHkDoor>();
    rDoor.m_pNode = AddNode();
    rDoor.m_pLeaf2 = AddNode();
    rDoor.m_pMesh = AddTop(*AddNode());
    rDoor.m_pPathNodeA = m_rLevel.GetService<CKSrvPathFinding>()->m_apNodes[0];
    rDoor.m_pMoveFxData = Add<CKParticlesEffectFxData>();
    rDoor.m_ui32Flags |= CKHkDoor::k_Automatic;
    Scripts scripts(m_rLevel);
    rDoor.m_apZonesA = {&scripts.AddZone(k_All)};
    rDoor.m_apZonesB = {&scripts.AddZone(CKSphere{k_vInView, 2.0f})};
    scripts.AddTrigger(scripts.AddDomain()).When(rDoor.m_evOpened).Send(rDoor, CKHkDoor::k_MsgClose);
}

void MecaSeeds::AddPlatform()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rPlatform = *m_rLevel.AddMeca<CKHkPlatform>();
    rPlatform.m_pNode = AddNode();
    rPlatform.m_apMeshes = {AddTop(*rPlatform.m_pNode)};
    rPlatform.m_pPath = AddCurve();
    rPlatform.m_fLength = rPlatform.m_pPath->GetLength();
    rPlatform.m_fEndPause = 0.0f;
    rPlatform.m_ui32Flags |= CKHkPlatform::k_FollowsGround | CKHkPlatform::k_TurnsAlongPath |
                             CKHkPlatform::k_TiltsAboutA | CKHkPlatform::k_TiltsAboutB |
                             CKHkPlatform::k_HoldsFollowers | CKHkPlatform::k_HasPath | CKHkPlatform::k_BlocksAtFirst;
    rPlatform.SetModes(CKHkPlatform::Mode::BackAndForth, CKHkPlatform::Mode::Loop);
}

void MecaSeeds::AddPlates()
{
    AddHero(*AddNode());
    PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    auto& rGroup = *m_rLevel.AddMeca<CKHkPressionStoneGroup>();
    rGroup.m_eMode = CKHkPressionStoneGroup::Mode::SendsFollowers;
    rGroup.m_bRepeats = rGroup.m_bFreesWhenDone = true;
    rGroup.m_ui8Options = CKHkPressionStoneGroup::k_SendsToSleep;
    for (u32 i = 0; i < 2; ++i)
    {
        auto& rStone = *m_rLevel.AddMeca<CKHkPressionStone>();
        rStone.m_pNode = AddNode();
        rStone.m_pButtonNode = AddNode(rStone.m_pNode);
        rStone.m_apKeyObjects[0] = AddTop(*rStone.m_pButtonNode);
        rStone.m_pFxNode = AddNode<CParticlesNodeFx>();
        rStone.m_apHotSpots = {Add<CSGHotSpot>()};
        rStone.m_fEffectInterval = 0.05f;
        rStone.m_ui32Flags |= CKHkPressionStone::k_SpringsBack | CKHkPressionStone::k_FeelsHeroes |
                              CKHkPressionStone::k_FeelsThings | CKHkPressionStone::k_BlocksCells |
                              CKHkPressionStone::k_HandsControlOver;
        rGroup.m_apStones.push_back(&rStone);
    }
}
} // namespace
