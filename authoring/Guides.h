#pragma once

// Guides and what tells friends where to go.

#include "authoring/CKLevelDraft.h"
#include "authoring/stage/Place.h"

#include <span>

class CAnimationDictionary;
class CKHkLinkedBeacon;
class CKHkQ4PassManager;
class CKHkQ4SeparationManager;
class CKHkTrackerManager;
class CKLinkedBeaconSeq;
class CKSekens;

// What somebody says while he plays these clips, one after the other. Either may be missing.
CKLinkedBeaconSeq& AddActing(CKLevelDraft& a_rLevel, CAnimationDictionary* a_pClips, CKSekens* a_pSpeech);

// A follower leads the player from post to post, as soon as he comes by one. At each of them he acts until the player
// is near, and he goes back for whoever stays behind; so the next post has to be nearer than the difference.
struct TourDraft
{
    u8 m_ui8Hero = 2;
    std::vector<Place> m_aPosts = {}; // on the ground
    f32 m_fNear = 3.0f;
    f32 m_fFar = 12.0f;
};
// Give the posts what he does there. From the last one he only follows again once the player is near, or his time is
// up if it doesn't repeat.
std::vector<CKHkLinkedBeacon*> AddTour(CKLevelDraft& a_rLevel, const TourDraft& a_rTour);

// While a player's hero is in one of the boxes, his friends go to the places that belong to it. The second one may have
// none.
struct TrackedZone
{
    CKBox m_Box = {};
    std::vector<Place> m_aPlaces = {}; // one for each friend
};
CKHkTrackerManager& AddTracker(CKLevelDraft& a_rLevel, const TrackedZone& a_rA, const TrackedZone& a_rB);

// Two players may go as far apart as they like while each is in a box of his own.
CKHkQ4SeparationManager& AddSeparation(CKLevelDraft& a_rLevel, std::span<const CKBox> a_aBoxesA,
                                       std::span<const CKBox> a_aBoxesB);
// Nobody throws a caught enemy to a partner who stands there. One call a level.
CKHkQ4PassManager& AddNoPassZones(CKLevelDraft& a_rLevel, std::span<const CKBox> a_aBoxes);
