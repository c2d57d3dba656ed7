// Sectors; and the game's progress, with texts and triggers.

#include "authoring/GroundMap.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameVideo.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKSas.h"
#include "engine/CKSector.h"
#include "events/CKComparedData.h"
#include "events/CKTrigger.h"
#include "events/CKTriggerDomain.h"
#include "events/CKTriggerSynchro.h"
#include "fuzz/SeedLevel.h"
#include "game/progress/CKGameSekens.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CKBoundingSphere.h"
#include "render/CMaterial.h"
#include "showcase/CKHkShowWalker.h"
#include "world/CKBeaconKluster.h"
#include "world/CKMeshKluster.h"

namespace
{
class EngineSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddSectors();
    void AddProgress();
};
const SeedScene s_aScenes[] = {
    {"sectors", &EngineSeeds::AddSectors, false},
    {"progress", &EngineSeeds::AddProgress},
};

void EngineSeeds::AddSectors()
{
    auto* pAirlock = Add<CKSas>();
    pAirlock->m_i32SectorA = 1;
    pAirlock->m_i32SectorB = 2;
    pAirlock->m_BoxA = k_All;
    for (u32 i = 0; i < 2; ++i)
    {
        CKSector& rSector = *m_rLevel.NewSector();
        rSector.m_apAirlocks = {pAirlock};
        CNode* pNode = AddNode(rSector.m_pSceneRoot);
        CGeometry* pGeometry = AddGeometry(*AddNode(pNode));
        (pGeometry->m_pMaterial = m_rLevel.New<CMaterial>())->SetGeometry(pGeometry);
        AddNode<CKBoundingSphere>(pNode)->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled;
        rSector.m_pMeshKlusters->m_apMeshes = {m_rLevel.New<CCollisionMeshBase>()};
        GroundMap(1, 1, 8.0f, {-4, 0, 2}).Build(*rSector.m_pMeshKlusters->m_apMeshes[0]);

        CKBeaconKluster& rBeacons = *(rSector.m_pBeaconKlusters = m_rLevel.New<CKBeaconKluster>());
        rBeacons.m_aKindIndex = {0};
        CKBeaconSet& rSet = rBeacons.m_aSets.emplace_back();
        rSet.m_ui32Count = 1;
        rSet.m_aBeacons.resize(rSet.m_ui8ElementSize);

        auto* pWalker = m_rLevel.AddActor<CKHkShowWalker>();
        pWalker->m_ui32Sector = rSector.m_ui16Index;
        pWalker->m_pNode = pNode;
    }
    AddGeometry(*AddNode());
    m_rLevel.NewGroup<CKGrpStorage>(m_rLevel.m_pActors)->AddMember(m_rLevel.New<CKHkDynamicObject>());
}

void EngineSeeds::AddProgress()
{
    Add<CKLocTextAccessor>()->m_apTexts = {m_rWorld.AddText({u"yes", u"oui"})};
    m_rWorld.AddProgramText(203, {u"wait", u"attendez"});
    m_rWorld.m_Texts.m_NamedValues.push_back({1, 2});

    const auto add = [&](auto* a_pItem, auto& a_rapList)
    {
        a_pItem->m_pOwner = m_rLevel.m_pEntry;
        a_rapList.push_back(a_pItem);
        m_rLevel.m_Contents.m_apObjects.push_back(a_pItem);
        return a_pItem;
    };
    CKGameLevel& rEntry = *m_rLevel.m_pEntry;
    CKGameModule* pTask = add(m_rWorld.NewGameData<CKGameModule>("task"), rEntry.m_Modules);
    pTask->m_aChanges = {{m_rLevel.m_pActors, 1, 0, 1}};
    add(m_rLevel.New<CKGameModule>(), rEntry.m_Modules);
    add(m_rWorld.NewGameData<CKGameSekens>("speech"), rEntry.m_Sekens);
    add(m_rWorld.NewGameData<CKGameVideo>("film"), rEntry.m_Items);

    auto* pEvent = Add<CKComparedData>();
    pEvent->m_pTrigger = Add<CKTrigger>();
    m_rSector.m_CurrentEvents.m_apEvents.push_back(pEvent);
    m_rLevel.m_pGameManager->m_StartEvents.m_apEvents.push_back(pEvent);
    auto* pDomain = Add<CKTriggerDomain>();
    const auto addSynchro = [&](CKBaseObject* a_pSource)
    {
        auto* pSynchro = Add<CKTriggerSynchro>();
        pSynchro->m_aEntries = {{{pDomain}, 0}, {{pDomain}, 1}};
        pSynchro->m_pSource = a_pSource;
        return pSynchro;
    };
    m_rLevel.m_pLevel->m_pTriggerSynchro = addSynchro(nullptr);
    m_rLevel.m_pGameStructure->m_Synchros = {addSynchro(pTask)};
}
} // namespace
