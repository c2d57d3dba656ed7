#include "authoring/CKLevelDraft.h"

#include "core/CKClassRegistry.h"
#include "engine/CKBundle.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGroupRoot.h"
#include "engine/CKLevel.h"
#include "engine/CKSas.h"
#include "engine/CKSector.h"
#include "engine/CKServiceLife.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkMecaBase.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashManager.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKMeshKluster.h"

#include <algorithm>

// Services announce themselves when they are made, and others find them there. Those of a draft mustn't take the place
// of the ones that run.
class CKLevelDraft::Scope
{
public:
    explicit Scope(CKLevelDraft& a_rDraft) : m_rDraft(a_rDraft) { std::swap(Pages(), m_rDraft.m_Pages); }
    ~Scope() { std::swap(Pages(), m_rDraft.m_Pages); }

private:
    CKLevelDraft& m_rDraft;
};

CKLevelDraft::CKLevelDraft() : m_Pages(Pages())
{
    m_pServiceManager = New<CKServiceManager>();
    m_pGraphic = New<CKGraphic>();
    m_pManager2d = static_cast<CManager2d*>(m_pGraphic->m_pRenderer->m_pManager2d);
    m_pFlashManager = static_cast<CKFlashManager*>(m_pGraphic->m_pRenderer->m_pFlashManager);
    m_pCoreManager = New<CKCoreManager>();
    m_pLevel = New<CKLevel>();
    m_pRootGroup = New<CKGroupRoot>();
    m_pSceneRoot = New<CSGRootNode>();
    m_Contents.m_apObjects = {m_pServiceManager, m_pGraphic, m_pCoreManager, m_pLevel};

    const u32 ui32Category = GetCategoryOf(CKSrvBase::k_FullClassId);
    std::vector<CKSrvBase*>& rapServices = m_pServiceManager->m_aActive;
    for (u32 i = 1; i <= Pages().m_pClassRegistry->GetLastClassId(ui32Category); ++i)
        if (CKBaseObject* pService = New(MakeFullClassId(ui32Category, i)))
            rapServices.push_back(static_cast<CKSrvBase*>(pService));
    std::stable_sort(rapServices.begin(), rapServices.end(),
                     [](const CKSrvBase* a_pA, const CKSrvBase* a_pB)
                     { return a_pA->m_ui32Priority > a_pB->m_ui32Priority; });

    m_pCoreManager->m_pRootGroup = m_pRootGroup;
    m_pCoreManager->m_pServiceLife = GetService<CKServiceLife>();
    LinkGroup(m_pRootGroup, nullptr);
    m_pMecas = NewGroup<CKGrpQ4Meca>();
    m_pGraphic->m_pRenderer->m_pSceneRoot = m_pSceneRoot;
    m_pLevel->m_ui8SectorFileBase = 1;
    m_pSceneRoot->AddChild(*NewSector()->m_pSceneRoot);
}

CKLevelDraft::~CKLevelDraft()
{
    const Scope scope(*this);
    while (!m_apOwned.empty())
    {
        DestroyObject(m_apOwned.back());
        m_apOwned.pop_back();
    }
}

CKBaseObject* CKLevelDraft::New(CKFullClassId a_ClassId)
{
    const Scope scope(*this);
    auto* pObject = static_cast<CKBaseObject*>(CreateObjectById(a_ClassId));
    if (pObject)
        m_apOwned.push_back(pObject);
    return pObject;
}

void CKLevelDraft::LinkGroup(CKGrpBase* a_pGroup, CKGrpBase* a_pParent)
{
    CKBundle* pBundle = New<CKBundle>();
    pBundle->SetOwner(a_pGroup);
    GetService<CKServiceLife>()->AddBundle(pBundle);
    if (a_pGroup != m_pRootGroup)
        (a_pParent ? a_pParent : m_pRootGroup)->AddChildGroup(a_pGroup);
}

void CKLevelDraft::JoinMecas(CKHkMecaBase* a_pMeca)
{
    m_pMecas->AddMember(a_pMeca);
}

CKSector* CKLevelDraft::NewSector()
{
    CKSector* pSector = New<CKSector>();
    pSector->m_ui16Index = static_cast<u16>(m_pLevel->m_apSectors.size());
    pSector->m_pSceneRoot = New<CSGSectorRoot>();
    pSector->m_pSceneRoot->m_i32SectorNumber = pSector->m_ui16Index;
    pSector->m_pMeshKlusters = New<CKMeshKluster>();
    if (const CKSector* pFirst = m_pLevel->GetSector(0))
    {
        pSector->m_apAirlocks = pFirst->m_apAirlocks;
        AddToSector(*pSector, pSector->m_pSceneRoot);
        AddToSector(*pSector, pSector->m_pMeshKlusters);
    }
    m_pLevel->m_apSectors.push_back(pSector);
    return pSector;
}

void CKLevelDraft::AddAirlock(const CKSector& a_rSector, const CKBox& a_rBox)
{
    CKSas* pAirlock = New<CKSas>();
    pAirlock->m_i32SectorA = pAirlock->m_i32SectorB = a_rSector.m_ui16Index;
    pAirlock->m_BoxA = pAirlock->m_BoxB = a_rBox;
    for (CKSector* pSector : m_pLevel->m_apSectors)
        pSector->m_apAirlocks.push_back(pAirlock);
}

CCollisionMeshBase* CKLevelDraft::NewGround(CKSector& a_rSector)
{
    return a_rSector.m_pMeshKlusters->m_apMeshes.emplace_back(New<CCollisionMeshBase>());
}

void CKLevelDraft::AddToSector(const CKSector& a_rSector, CKBaseObject* a_pObject)
{
    if (a_rSector.m_ui16Index == 0)
        m_Contents.m_apObjects.push_back(a_pObject);
    else
        m_Contents.m_aapSectors[m_pLevel->GetSectorFile(a_rSector.m_ui16Index)].push_back(a_pObject);
}

bool CKLevelDraft::Write(CKWorldWriter& a_rWriter, i32 a_i32Level)
{
    const Scope scope(*this);
    return a_rWriter.WriteLevel(a_i32Level, m_Contents);
}
