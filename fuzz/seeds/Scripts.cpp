// Triggers with all that they can ask, counters and zones.

#include "authoring/Scripts.h"
#include "audio/CKMusicPlayList.h"
#include "engine/CKGameModule.h"
#include "fuzz/SeedLevel.h"

namespace
{
class ScriptSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddTriggers();
};
const SeedScene s_aScenes[] = {
    {"triggers", &ScriptSeeds::AddTriggers},
};

void ScriptSeeds::AddTriggers()
{
    Scripts scripts(m_rLevel);
    CNode* pHero = AddNode();
    AddHero(*pHero);
    scripts.Follow(*pHero);
    scripts.AddMusicZone({k_vInView, 20.0f}, *m_rLevel.New<CKMusicPlayList>());
    CKDetectorEvent& rZone = scripts.AddZone(k_All);
    CKDetectorEvent& rGate =
        scripts.AddZone(Scripts::Crossing{k_vInView, {5, 5}, CMultiGeometry::k_ToPlusX}, m_rSector.m_ui16Index);

    CKIntegerCounter& rCount = scripts.AddCounter(0, 3, 0);
    CKTimeCounter& rTime = scripts.AddTimer(0.05f, 0);
    CKTriggerDomain& rDomain = scripts.AddDomain(m_rSector);
    scripts.AddTrigger(rDomain)
        .When(rZone.m_InsideEvents)
        .When(rGate.m_EnteredEvents)
        .If(rTime, CKTimeCounter::k_Value, CKComparator::k_Less, 0.04f)
        .Send(rCount, CKCounterBase::k_MsgAdd, 2)
        .Send(rTime, CKCounterBase::k_MsgRun)
        .Send(rZone, CKDetectorBase::k_MsgSwitchOn, &rGate);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rCount.m_HighEvents)
        .When(rTime.m_PeriodEvents)
        .If(rZone, CKDetectorBase::k_ui32IsActive)
        .Send(rTime, CKCounterBase::k_MsgSubtract, 0.5f)
        .Send(rDomain, CKTriggerDomain::k_MsgToggle, true);

    CKGameModule* pTask = m_rWorld.AddTask(m_rLevel, "puzzle");
    scripts.AddTrigger(scripts.AddDomain(*m_rLevel.m_pGameStructure, *pTask))
        .If(rCount, CKIntegerCounter::k_HasLoops, CKComparator::k_Equal, true, 2)
        .Send(*pTask, CKGameModule::k_SetDone, true);
}
} // namespace
