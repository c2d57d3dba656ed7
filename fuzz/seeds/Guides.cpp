// A hero who is led from place to place, another one who is sent to his, and zones for both.

#include "authoring/Guides.h"
#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "fuzz/SeedLevel.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"

namespace
{
class GuideSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddBeacons();
    void AddZones();

private:
    void AddTeam()
    {
        for (u32 i = 0; i < 3; ++i)
            AddHero(*AddNode());
        PathMap(m_rLevel).AddArea({-4, 0, 2}, {4, 3, 10});
    }
};
const SeedScene s_aScenes[] = {{"guides", &GuideSeeds::AddBeacons}, {"places", &GuideSeeds::AddZones}};

void GuideSeeds::AddBeacons()
{
    using Beacon = CKHkLinkedBeacon;
    AddTeam();
    const std::vector<Beacon*> apPosts = AddTour(m_rLevel, {.m_aPosts = {{k_vInView}, {{1, 0, 8}}}, .m_fFar = 0.0f});
    apPosts[1]->m_pNextBeacon = apPosts[0];
    apPosts[0]->m_ui32Flags |= Beacon::k_ActsOnHisWay | Beacon::k_TurnsFirst | Beacon::k_ShowsIcon;
    apPosts[0]->m_pIconData = Add<CKInputIconFxData>();
    for (Beacon* pPost : apPosts)
    {
        CKLinkedBeaconSeq& rActing = AddActing(m_rLevel, nullptr, nullptr);
        rActing.m_aSteps = {{true, 0.01f}};
        pPost->m_pFirstSequence = &rActing;
        pPost->m_apSequences = {&rActing};
        pPost->m_aTriggers = {
            {.m_pZone = &Scripts(m_rLevel).AddZone(k_All), .m_ui8Action = Beacon::Trigger::k_TakeOver}};
    }
}

void GuideSeeds::AddZones()
{
    AddTeam();
    CKTrackerSituation& rSituation =
        AddTracker(m_rLevel, {k_All, {{k_vInView}, {{1, 0, 8}}}}, {k_All, {{k_vInView}}}).m_aSituations[0];
    rSituation.m_fRefreshPeriod = 0.01f;
    rSituation.m_aRules = {{CKTrackerRule::k_FromEye, CKTrackerRule::k_Farthest}, {CKTrackerRule::k_ByView}};
    AddSeparation(m_rLevel, {&k_All, 1}, {&k_All, 1});
    AddNoPassZones(m_rLevel, {&k_All, 1});
}
} // namespace
