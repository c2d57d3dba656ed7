#pragma once

// Marks where things belong in a level, and what the level remembers of each. They lie together in small groups, which
// come and go with their sector.

#include "authoring/stage/Place.h"
#include "world/CKBeaconRef.h"

#include <span>
#include <vector>

class CKBaseObject;
class CKLevelDraft;
class CKMarkerBeacon;

// What the beacons of a kind have in common.
struct BeaconKind
{
    u8 m_ui8Code = 0;                 // by which it is asked for
    u8 m_ui8Bits = 0;                 // that are remembered of each
    bool m_bKept = false;             // also while the sector is away, and in saved games
    CKBaseObject* m_pOwner = nullptr; // hears of sectors that come and go. Once set, it stays
};
constexpr BeaconKind k_StartBeacons = {};
constexpr BeaconKind GetBonusBeacons(u8 a_ui8Bonus)
{
    return {.m_ui8Code = a_ui8Bonus, .m_ui8Bits = 1, .m_bKept = true};
}

struct BeaconPlace
{
    CKVector3 m_vPoint; // to the next tenth of a metre
    f32 m_fHeading = 0.0f;
    u8 m_ui8Value = 0;   // for the kind's owner
    u32 m_ui32State = 0; // that is remembered at first
};

// Of sector 0 they are always there.
std::vector<CKBeaconRef> AddBeacons(CKLevelDraft& a_rLevel, u32 a_ui32Sector, const BeaconKind& a_rKind,
                                    std::span<const BeaconPlace> a_aPlaces);
// A place where heroes may be put.
CKBeaconRef AddBeacon(CKLevelDraft& a_rLevel, const CKVector3& a_vPlace, f32 a_fHeading);

// A place of its own, for objects and scripts that refer to it.
CKMarkerBeacon* AddMark(CKLevelDraft& a_rLevel, const Place& a_rPlace);
