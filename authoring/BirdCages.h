#pragma once

// Birds in cages. The same birds stand in the level's beacons and in what the game remembers of them, and all must
// agree: whoever adds some writes all of it here.

#include "authoring/World.h"

class CKGrpQ4BirdCage;
class CKHkQ4BirdZone;
class CKQ4GameBirdCluster;

struct BirdCage
{
    CKVector3 m_vPoint;
    f32 m_fHeading = 0.0f;
    u32 m_ui32Birds = 1; // up to 7
    u32 m_ui32Sector = 0;
};

struct BirdZone
{
    // Saved games know the zone by its name, and each cage by its place in the list: neither they nor the birds in them
    // may ever change. Without a name nobody remembers it, and the cages fill again.
    const char* m_szName = nullptr;
    CKQ4GameBirdCluster* m_pCluster = nullptr;
    std::vector<BirdCage> m_aCages = {};
    std::vector<CKVector3> m_avFlight = {}; // a way past the cages, and on until nobody sees them any more
    u32 m_ui32Look = 0;                     // of the group's two
    CKVector3 m_vEarshot = {};              // how far around the cages a friend speaks of them. These zones come first
};

// Counted together. Saved games know them by the name.
CKQ4GameBirdCluster& AddBirdCluster(World& a_rWorld, SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup,
                                    const char* a_szName);
CKHkQ4BirdZone& AddBirdZone(World& a_rWorld, SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup, const BirdZone& a_rZone);
