#pragma once

// Writes a level's scripts: what happens when. Make one wherever a level needs it.
//
//     Scripts scripts(rLevel);
//     CKDetectorEvent& rDoorstep = scripts.AddZone(box);
//     scripts.AddTrigger(scripts.AddDomain())
//         .When(rDoorstep.m_EnteredEvents)
//         .If(rKeys, CKIntegerCounter::k_Value, CKComparator::k_Greater, 0)
//         .Send(rDoor, k_MsgSwitchOn)
//         .Send(rDoorstep, CKDetectorBase::k_MsgSwitchOff);

#include "authoring/CKLevelDraft.h"
#include "events/CKCombiner.h"
#include "events/CKComparator.h"
#include "events/CKDetectorEvent.h"
#include "events/CKDetectorMusic.h"
#include "events/CKIntegerCounter.h"
#include "events/CKTimeCounter.h"
#include "events/CKTrigger.h"
#include "events/CKTriggerDomain.h"
#include "render/CMultiGeometry.h"

class CKGameModule;
class CKGameStructureBase;
class CKMusicPlayList;
class CKTriggerSynchro;
class CSGMovable;

// It acts when any of its events has been fired and all of its comparisons hold. Without events, it acts in every frame
// in which they do.
class ScriptTrigger
{
public:
    ScriptTrigger(CKLevelDraft& a_rLevel, CKTrigger& a_rTrigger) : m_rTrigger(a_rTrigger), m_rLevel(a_rLevel) {}

    ScriptTrigger& When(CKEventList& a_rEvents) { return When(a_rEvents, false); }
    // For what other triggers cause, such as a counter's events: they may do so when this one has been asked already.
    ScriptTrigger& WhenScripted(CKEventList& a_rEvents) { return When(a_rEvents, true); }
    // The value has a number in its object's class.
    ScriptTrigger& If(CKBaseObject& a_rObject, u32 a_ui32Value, CKComparator::Operator a_eOperator,
                      const CKScriptValue& a_rConstant, u32 a_ui32Argument = 0);
    ScriptTrigger& If(CKBaseObject& a_rObject, u32 a_ui32Value, bool a_bExpected = true)
    {
        return If(a_rObject, a_ui32Value, CKComparator::k_Equal, a_bExpected);
    }
    ScriptTrigger& Send(CKBaseObject& a_rTarget, u16 a_ui16Message, const CKScriptValue& a_rParameter = {});

    CKTrigger& m_rTrigger;

private:
    ScriptTrigger& When(CKEventList& a_rEvents, bool a_bStaysFired);
    CKCombiner& GetConditions();
    void Compare(CKCombiner& a_rParent, CKComparedData& a_rValue, CKComparator::Operator a_eOperator,
                 const CKScriptValue& a_rConstant);

    CKLevelDraft& m_rLevel;
};

class Scripts
{
public:
    // A zone that reports who passes through it: this way as entering, the other way as leaving.
    struct Crossing
    {
        CKVector3 m_vCentre;
        CKVector2 m_vHalfSizes;
        CMultiGeometry::Direction m_eDirection;
    };

    explicit Scripts(CKLevelDraft& a_rLevel);

    // Triggers that are asked while the level runs, while a sector is there, or until (or once) something is done.
    CKTriggerDomain& AddDomain();
    CKTriggerDomain& AddDomain(const CKSector& a_rSector);
    CKTriggerDomain& AddDomain(CKGameStructureBase& a_rProgress, CKGameModule& a_rModule, bool a_bDone = false);
    ScriptTrigger AddTrigger(CKTriggerDomain& a_rDomain);

    CKIntegerCounter& AddCounter(i32 a_i32Low, i32 a_i32High, u32 a_ui32Loops = 1);
    CKTimeCounter& AddTimer(f32 a_fPeriod, u32 a_ui32Loops = 1);

    // Zones see this node. The others see it from the start, this one only once somebody follows it.
    void Follow(CSGMovable& a_rNode, bool a_bFromStart = true);
    template <class Shape>
    CKDetectorEvent& AddZone(const Shape& a_rShape, u32 a_ui32Sector = 0)
    {
        return AddDetector<CKDetectorEvent>(MakeShape(a_rShape), a_ui32Sector);
    }
    void WatchOnly(CKDetectorEvent& a_rZone, CSGMovable& a_rNode); // instead of the heroes
    // Where zones overlap, the first one counts.
    void AddMusicZone(const CKSphere& a_rSphere, CKMusicPlayList& a_rList);

private:
    CKTriggerDomain& AddDomain(CKTriggerSynchro& a_rSynchro, u32 a_ui32Key);
    template <class T>
    T& AddDetector(CMultiGeometry& a_rShape, u32 a_ui32Sector)
    {
        T* pDetector = m_rLevel.New<T>();
        AddDetector(*pDetector, a_rShape, a_ui32Sector);
        return *pDetector;
    }
    CMultiGeometry& MakeShape(const CKBox& a_rBox);
    CMultiGeometry& MakeShape(const CKSphere& a_rSphere);
    CMultiGeometry& MakeShape(const Crossing& a_rCrossing);
    void AddDetector(CKDetectorBase& a_rDetector, CMultiGeometry& a_rShape, u32 a_ui32Sector);
    CKDetectedMovable& GetFollowed();

    CKLevelDraft& m_rLevel;
    CKTriggerDomain* m_pRoot;
};
