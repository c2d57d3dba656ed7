#include "authoring/Guides.h"

#include "authoring/Beacons.h"
#include "authoring/Scripts.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKHkQ4PassManager.h"
#include "levelobjects/guides/CKHkQ4SeparationManager.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "render/CAnimationDictionary.h"
#include "script/speech/CKSekensLauncherCpnt.h"

static CKDetectorBase* AddQuietZone(CKLevelDraft& a_rLevel, const CKBox& a_rBox)
{
    CKDetectorBase& rZone = Scripts(a_rLevel).AddZone(a_rBox);
    rZone.m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
    return &rZone;
}

static std::vector<CKDetectorBase*> AddQuietZones(CKLevelDraft& a_rLevel, std::span<const CKBox> a_aBoxes)
{
    std::vector<CKDetectorBase*> apZones;
    for (const CKBox& rBox : a_aBoxes)
        apZones.push_back(AddQuietZone(a_rLevel, rBox));
    return apZones;
}

// --- Guides

CKLinkedBeaconSeq& AddActing(CKLevelDraft& a_rLevel, CAnimationDictionary* a_pClips, CKSekens* a_pSpeech)
{
    auto& rActing = *a_rLevel.New<CKLinkedBeaconSeq>();
    rActing.m_pClips = a_pClips;
    rActing.m_aSteps.resize(a_pClips ? a_pClips->m_ui32Rows : 0);
    rActing.m_bDoesNotWait = true; // a line that was said lately isn't said again
    if (a_pSpeech)
    {
        rActing.m_pSpeech = a_rLevel.New<CKSekensLauncherCpnt>();
        rActing.m_pSpeech->m_apSekens = {a_pSpeech};
    }
    return rActing;
}

std::vector<CKHkLinkedBeacon*> AddTour(CKLevelDraft& a_rLevel, const TourDraft& a_rTour)
{
    using Beacon = CKHkLinkedBeacon;
    constexpr f32 k_fArrives = 0.5f;
    std::vector<Beacon*> apPosts;
    for (const Place& rPost : a_rTour.m_aPosts)
    {
        auto& rBeacon = *a_rLevel.AddMeca<Beacon>();
        rBeacon.m_ui32Flags |=
            Beacon::k_LeadsHim | Beacon::k_Repeats | Beacon::k_LooksAtPlayer | Beacon::k_ArmedByRestart;
        rBeacon.m_ui8HeroSlot = a_rTour.m_ui8Hero;
        rBeacon.m_vPosition = rPost.m_vPoint;
        rBeacon.m_vDirection = rPost.GetMatrix().at;
        rBeacon.m_fTriggerRadius = rBeacon.m_fNearDistance = a_rTour.m_fNear;
        rBeacon.m_fFarDistance = a_rTour.m_fFar;
        rBeacon.m_fArrivalRadius = k_fArrives;
        if (!apPosts.empty())
        {
            rBeacon.m_pPrevBeacon = apPosts.back();
            apPosts.back()->m_pNextBeacon = &rBeacon;
        }
        apPosts.push_back(&rBeacon);
    }
    return apPosts;
}

// --- Where friends go

CKHkTrackerManager& AddTracker(CKLevelDraft& a_rLevel, const TrackedZone& a_rA, const TrackedZone& a_rB)
{
    using Tracker = CKHkTrackerManager;
    constexpr f32 k_fRefresh = 2.0f;
    auto& rTracker = *a_rLevel.AddMeca<Tracker>();
    rTracker.m_ui32Flags |= Tracker::k_Tracks;
    const auto addSide = [&](const TrackedZone& a_rZone, std::vector<CKDetectorBase*>& a_rapDetectors, u8 a_ui8First)
    {
        a_rapDetectors.assign(rTracker.m_ui8HeroSlots, AddQuietZone(a_rLevel, a_rZone.m_Box));
        CKTrackerSituation situation = {.m_fRefreshPeriod = k_fRefresh, .m_aRules = {{}}};
        for (const Place& rPlace : a_rZone.m_aPlaces)
        {
            CKMarkerBeacon* pMark = AddMark(a_rLevel, rPlace);
            situation.m_aCandidates.push_back({pMark});
            rTracker.m_aTargets.push_back({pMark});
        }
        std::fill_n(rTracker.m_aSituations.begin() + a_ui8First, 3, situation);
    };
    addSide(a_rA, rTracker.m_apDetectorsA, Tracker::k_BothInA);
    addSide(a_rB, rTracker.m_apDetectorsB, Tracker::k_PlayerInBFollowerInA);
    return rTracker;
}

CKHkQ4SeparationManager& AddSeparation(CKLevelDraft& a_rLevel, std::span<const CKBox> a_aBoxesA,
                                       std::span<const CKBox> a_aBoxesB)
{
    auto& rSeparation = *a_rLevel.AddMeca<CKHkQ4SeparationManager>();
    rSeparation.m_apZonesA = AddQuietZones(a_rLevel, a_aBoxesA);
    rSeparation.m_apZonesB = AddQuietZones(a_rLevel, a_aBoxesB);
    return rSeparation;
}

CKHkQ4PassManager& AddNoPassZones(CKLevelDraft& a_rLevel, std::span<const CKBox> a_aBoxes)
{
    auto& rZones = *a_rLevel.AddMeca<CKHkQ4PassManager>();
    rZones.m_apZones = AddQuietZones(a_rLevel, a_aBoxes);
    return rZones;
}
