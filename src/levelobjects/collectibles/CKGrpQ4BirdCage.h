#pragma once

// The bird cages of a level. It stacks cages where the player sees them, seats birds in them, lets a bird out when a
// blow breaks its cage, and keeps count.
//
// Who still sits in a cage stands in the beacon's state and in the record of its zone, which saved games hold.

#include "events/CKEventList.h"
#include "levelobjects/collectibles/CKGrpQ4CollectibleBase.h"

#include <array>

class CAnimatedNode;
class CAnimationDictionary;
class CKBoundingVolumeBase;
class CKCameraBeacon;
class CKHkQ4Bird;
class CKHkQ4BirdZone;
class CKSekensLauncherCpnt;
class CKSoundList;
class CNode;
class CParticlesNodeFx;

// What birds do, in metres and seconds.
struct CKBirdTuning
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fCalmSpeed = 5.0f; // between the marks of their path these two take turns
    f32 m_fFastSpeed = 9.0f;
    f32 m_fAcceleration = 8.0f;
    f32 m_fShortestSilence = 2.0f; // of a caged one, between two chirps
    f32 m_fLongestSilence = 5.0f;
    f32 m_fChirpDistance = 12.0f; // it sees a hero
    f32 m_fChirpPitchSpread = 0.1f;
    f32 m_fSwirlSpeed = 240.0f; // degrees; a free bird winds about its path
    f32 m_fSwirlAcceleration = 300.0f;
    f32 m_fRadiusSpeed = 0.005f; // of the swirl's, like the radius
    f32 m_fRadiusAcceleration = 1.2f;
    f32 m_fLiveliness = 1.0f;
    f32 m_fRadius = 0.004f;
};

class CKGrpQ4BirdCage : public CKClass<CKGrpQ4BirdCage, CKGrpQ4CollectibleBase, 4, 34>
{
public:
    static constexpr u8 k_ui8BeaconKind = 73;
    static constexpr u32 k_ui32BitsPerBeacon = 3;
    // The beacon's own value: how many birds there are at first, and their zone.
    static constexpr u8 MakeBeaconValue(u32 a_ui32Birds, u32 a_ui32Zone) { return u8(a_ui32Birds | a_ui32Zone << 3); }
    static constexpr u32 GetBirdsOf(u8 a_ui8BeaconValue) { return a_ui8BeaconValue & 7; }
    static constexpr u32 GetZoneOf(u8 a_ui8BeaconValue) { return a_ui8BeaconValue >> 3; }

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // The nearest one with birds in it. False: none is loaded.
    bool FindNearestCage(const CKVector3& a_vPoint, CKVector3& a_rvCage) const;
    bool HasCagedBirds() const;              // anywhere in the level
    void ApplyFreedCages(u32 a_ui32Cluster); // its birds are all free

    // By the cages and birds.
    CKHkQ4BirdZone* GetZone(u32 a_ui32Zone) const;     // null past the last one
    u32 CountBirds(u32 a_ui32Zone, bool a_bAll) const; // or those still caged
    void ReleaseBird(u32 a_ui32Zone, const CKVector3& a_vPlace);
    void ReturnFreedBird(CKHkQ4Bird& a_rBird);
    void PlayBreakSound(const CKVector3& a_vPlace) const;
    void PlayChirp(const CKVector3& a_vPlace) const;
    void ScatterStraw(const CKVector3& a_vPlace, const CKVector3& a_vDirection) const;
    void AddGlint(const CKVector3& a_vPlace) const;
    void AddFlightTrail(const CKVector3& a_vPlace) const;

    // --- From the level's file. Cages have one of two looks.
    CKBirdTuning m_Tuning;
    std::array<f32, 2> m_afPieceHeights = {0.55f, 0.55f};
    std::array<f32, 2> m_afBirdHeights = {0.3f, 0.3f}; // above their piece
    f32 m_fPieceFallSpeed = 1.4f;
    f32 m_fBreakSoundSpread = 0.1f; // of its pitch
    u32 m_ui32ClusterMask = 0;      // clusters whose cages may make them the current one
    f32 m_fBurstForce = 1.0f;       // how fast the straw flies, in speeds of its particles
    u8 m_ui8BurstCount = 6;
    CNode* m_pSharedFxNode = nullptr; // goes with the bird that was freed last
    CParticlesNodeFx* m_pBurstFx = nullptr;
    CKSoundList* m_pSoundList = nullptr;    // a cage breaks; three chirps
    CParticlesNodeFx* m_pBreakFx = nullptr; // at the places of one frame, like the next ones
    CParticlesNodeFx* m_pFlightFx = nullptr;
    std::array<CParticlesNodeFx*, 2> m_apGlints = {}; // the second one is used first
    CAnimationDictionary* m_pBirdAnims = nullptr;     // perched, in flight
    u8 m_ui8HintZoneCount = 0;                        // those with a box come first
    std::vector<CKHkQ4BirdZone*> m_apZones;
    std::array<CKPartitionedList<CNode>, 2> m_aPieces; // by look
    CKPartitionedList<CAnimatedNode> m_BirdNodes;
    CKPartitionedList<CKBoundingVolumeBase> m_Volumes;
    CKPartitionedList<CKHkQ4Bird> m_FreedBirds;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr; // tells of cages nearby
    CKCameraBeacon* m_pCameraBeacon = nullptr;         // shows that all are free
    CKEventList m_Events;                              // a while after a bird was freed

protected:
    u8 GetBeaconKind() const override { return k_ui8BeaconKind; }
    bool CanPlaceAt(const CKBeaconRef& a_rBeacon) override;
    f32 GetViewRadius() const override { return 7.0f; }
    void RefreshBeacon(const CKBeaconRef& a_rBeacon) override;

private:
    struct Seat // of a bird that can be seen
    {
        CNode* m_pNode = nullptr;
        f32 m_fHeight = 0.0f;
        u32 m_ui32Clip = 0;
        f32 m_fDistanceSq = 0.0f; // from the eye
    };

    void ReturnAll();
    void SyncCages(u32 a_ui32Sector);
    void UpdateZoneHints() const;
    void UpdateBirdNodes(f32 a_fFrameTime);
    void CollectSeats();
    void TakeBirdNode(CAnimatedNode& a_rBird);

    f32 m_fEventTimer = 0.0f;
    std::vector<Seat> m_aSeats;
    std::vector<CAnimatedNode*> m_apLeaving;
};
