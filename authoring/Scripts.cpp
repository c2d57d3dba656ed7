#include "authoring/Scripts.h"

#include "audio/CKSrvMusic.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "events/CKComparedData.h"
#include "events/CKDetectedMovable.h"
#include "events/CKSectorDetector.h"
#include "events/CKSrvCounter.h"
#include "events/CKSrvDetect.h"
#include "events/CKSrvTrigger.h"
#include "events/CKTriggerSynchro.h"
#include "render/CSGMovable.h"

// All comparisons, and one more condition that joins the events.
CKCombiner& ScriptTrigger::GetConditions()
{
    if (!m_rTrigger.m_pCondition)
    {
        m_rTrigger.m_pCondition = m_rLevel.New<CKCombiner>();
        m_rTrigger.m_bAlways = true;
    }
    return *static_cast<CKCombiner*>(m_rTrigger.m_pCondition);
}

void ScriptTrigger::Compare(CKCombiner& a_rParent, CKComparedData& a_rValue, CKComparator::Operator a_eOperator,
                            const CKScriptValue& a_rConstant)
{
    auto* pConstant = m_rLevel.New<CKComparedData>();
    pConstant->SetKind(CKComparedData::k_Constant, a_rConstant.m_eType);
    pConstant->m_Constant = a_rConstant;
    auto* pComparator = m_rLevel.New<CKComparator>();
    pComparator->m_apOperands = {&a_rValue, pConstant};
    pComparator->SetOperator(a_eOperator);
    a_rParent.m_apChildren.push_back(pComparator);
}

ScriptTrigger& ScriptTrigger::When(CKEventList& a_rEvents, bool a_bStaysFired)
{
    CKCombiner& rConditions = GetConditions();
    if (m_rTrigger.m_bAlways)
    {
        auto* pAny = m_rLevel.New<CKCombiner>();
        pAny->SetOperator(CKCombiner::k_Any);
        rConditions.m_apChildren.insert(rConditions.m_apChildren.begin(), pAny);
        m_rTrigger.m_bAlways = false;
    }
    auto* pEvent = m_rLevel.New<CKComparedData>();
    pEvent->m_pTrigger = &m_rTrigger;
    pEvent->m_bStaysFired = a_bStaysFired;
    a_rEvents.m_apEvents.push_back(pEvent);
    Compare(*static_cast<CKCombiner*>(rConditions.m_apChildren.front()), *pEvent, CKComparator::k_Equal, true);
    return *this;
}

ScriptTrigger& ScriptTrigger::If(CKBaseObject& a_rObject, u32 a_ui32Value, CKComparator::Operator a_eOperator,
                                 const CKScriptValue& a_rConstant, u32 a_ui32Argument)
{
    auto* pValue = m_rLevel.New<CKComparedData>();
    pValue->SetKind(CKComparedData::k_ObjectValue, a_rConstant.m_eType);
    pValue->m_pObject = &a_rObject;
    pValue->m_ui32ValueNumber = a_ui32Value;
    pValue->m_ui32Argument = a_ui32Argument;
    Compare(GetConditions(), *pValue, a_eOperator, a_rConstant);
    return *this;
}

ScriptTrigger& ScriptTrigger::Send(CKBaseObject& a_rTarget, u16 a_ui16Message, const CKScriptValue& a_rParameter)
{
    CKTriggerAction action;
    action.m_pTarget = &a_rTarget;
    action.m_ui16Message = a_ui16Message;
    action.m_Parameter = a_rParameter;
    m_rTrigger.m_aActions.push_back(action);
    return *this;
}

Scripts::Scripts(CKLevelDraft& a_rLevel) : m_rLevel(a_rLevel)
{
    CKTriggerDomain*& rpRoot = a_rLevel.GetService<CKSrvTrigger>()->m_pRootDomain;
    if (!rpRoot)
    {
        rpRoot = a_rLevel.New<CKTriggerDomain>();
        rpRoot->m_ui32Flags = CKTriggerDomain::k_ActiveAtStart;
    }
    m_pRoot = rpRoot;
}

CKTriggerDomain& Scripts::AddDomain()
{
    auto* pDomain = m_rLevel.New<CKTriggerDomain>();
    pDomain->m_ui32Flags = CKTriggerDomain::k_ActiveAtStart;
    m_pRoot->m_apSubDomains.push_back(pDomain);
    return *pDomain;
}

CKTriggerDomain& Scripts::AddDomain(CKTriggerSynchro& a_rSynchro, u32 a_ui32Key)
{
    if (!a_rSynchro.FindEntry(a_ui32Key))
        a_rSynchro.m_aEntries.emplace_back().m_ui32Key = a_ui32Key;
    CKTriggerDomain& rDomain = AddDomain();
    rDomain.m_ui32Flags = 0;
    a_rSynchro.FindEntry(a_ui32Key)->m_apDomains.push_back(&rDomain);
    return rDomain;
}

CKTriggerDomain& Scripts::AddDomain(const CKSector& a_rSector)
{
    CKTriggerSynchro*& rpSynchro = m_rLevel.m_pLevel->m_pTriggerSynchro;
    if (!rpSynchro)
        rpSynchro = m_rLevel.New<CKTriggerSynchro>();
    return AddDomain(*rpSynchro, a_rSector.m_ui16Index);
}

CKTriggerDomain& Scripts::AddDomain(CKGameStructureBase& a_rProgress, CKGameModule& a_rModule, bool a_bDone)
{
    std::vector<CKTriggerSynchro*>& rapSynchros = a_rProgress.m_Synchros;
    auto synchro = std::ranges::find(rapSynchros, &a_rModule, &CKTriggerSynchro::m_pSource);
    if (synchro == rapSynchros.end())
    {
        synchro = rapSynchros.insert(synchro, m_rLevel.New<CKTriggerSynchro>());
        (*synchro)->m_pSource = &a_rModule;
    }
    CKTriggerDomain& rDomain = AddDomain(**synchro, a_bDone);
    rDomain.m_pGovernor = &a_rModule;
    return rDomain;
}

ScriptTrigger Scripts::AddTrigger(CKTriggerDomain& a_rDomain)
{
    return {m_rLevel, *a_rDomain.m_apTriggers.emplace_back(m_rLevel.New<CKTrigger>())};
}

CKIntegerCounter& Scripts::AddCounter(i32 a_i32Low, i32 a_i32High, u32 a_ui32Loops)
{
    auto* pCounter = m_rLevel.New<CKIntegerCounter>();
    pCounter->m_i32Low = pCounter->m_i32Start = a_i32Low;
    pCounter->m_i32High = a_i32High;
    pCounter->m_ui32LoopLimit = a_ui32Loops;
    return *m_rLevel.GetService<CKSrvCounter>()->m_apIntegerCounters.emplace_back(pCounter);
}

CKTimeCounter& Scripts::AddTimer(f32 a_fPeriod, u32 a_ui32Loops)
{
    auto* pTimer = m_rLevel.New<CKTimeCounter>();
    pTimer->m_fPeriod = a_fPeriod;
    pTimer->m_ui32LoopLimit = a_ui32Loops;
    return *m_rLevel.GetService<CKSrvCounter>()->m_apTimeCounters.emplace_back(pTimer);
}

CKDetectedMovable& Scripts::GetFollowed()
{
    std::vector<CKDetectedMovable*>& rapFollowed = m_rLevel.GetService<CKSrvDetect>()->m_apFollowed;
    if (rapFollowed.empty())
        rapFollowed.push_back(m_rLevel.New<CKDetectedMovable>());
    return *rapFollowed.front();
}

void Scripts::Follow(CSGMovable& a_rNode, bool a_bFromStart)
{
    CKDetectedMovable::Entry& rEntry = GetFollowed().m_aEntries.emplace_back();
    rEntry.m_pNode = &a_rNode;
    rEntry.m_bLive = a_bFromStart;
}

void Scripts::WatchOnly(CKDetectorEvent& a_rZone, CSGMovable& a_rNode)
{
    a_rZone.m_pFollowed = m_rLevel.New<CKDetectedMovable>();
    a_rZone.m_pFollowed->m_aEntries.emplace_back().m_pNode = &a_rNode;
    m_rLevel.GetService<CKSrvDetect>()->m_apFollowed.push_back(a_rZone.m_pFollowed);
}

CMultiGeometry& Scripts::MakeShape(const CKBox& a_rBox)
{
    auto* pShape = m_rLevel.New<CMultiGeometry>();
    pShape->m_ui8ShapeVariant = CMultiGeometry::k_Box;
    pShape->m_Box = a_rBox;
    return *pShape;
}

CMultiGeometry& Scripts::MakeShape(const CKSphere& a_rSphere)
{
    auto* pShape = m_rLevel.New<CMultiGeometry>();
    pShape->m_ui8ShapeVariant = CMultiGeometry::k_Sphere;
    pShape->m_Sphere = a_rSphere;
    return *pShape;
}

CMultiGeometry& Scripts::MakeShape(const Crossing& a_rCrossing)
{
    auto* pShape = m_rLevel.New<CMultiGeometry>();
    pShape->m_ui8ShapeVariant = CMultiGeometry::k_Crossing;
    pShape->m_vCrossingCentre = a_rCrossing.m_vCentre;
    pShape->m_vCrossingHalfSizes = a_rCrossing.m_vHalfSizes;
    pShape->m_ui8CrossingDirection = a_rCrossing.m_eDirection;
    return *pShape;
}

void Scripts::AddDetector(CKDetectorBase& a_rDetector, CMultiGeometry& a_rShape, u32 a_ui32Sector)
{
    a_rDetector.m_pShape = &a_rShape;
    a_rDetector.m_pFollowed = &GetFollowed();
    a_rDetector.m_ui32Sector = a_ui32Sector;
    CKSectorDetector*& rpDetectors = m_rLevel.m_pLevel->m_apSectors[a_ui32Sector]->m_pDetectors;
    if (!rpDetectors)
        rpDetectors = m_rLevel.New<CKSectorDetector>();
    rpDetectors->m_apDetectors.push_back(&a_rDetector);
}

void Scripts::AddMusicZone(const CKSphere& a_rSphere, CKMusicPlayList& a_rList)
{
    CKSrvMusic& rMusic = *m_rLevel.GetService<CKSrvMusic>();
    const auto list = std::ranges::find(rMusic.m_apPlayLists, &a_rList);
    auto& rZone = AddDetector<CKDetectorMusic>(MakeShape(a_rSphere), 0);
    rZone.m_ui32Number = static_cast<u32>(list - rMusic.m_apPlayLists.begin());
    if (list == rMusic.m_apPlayLists.end())
        rMusic.m_apPlayLists.push_back(&a_rList);
    rMusic.m_apDetectors.push_back(&rZone);
}
