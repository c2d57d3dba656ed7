#pragma once

// What lies buried in a level. Whoever dives onto a spot brings it up for a while, and a blow opens it: bonuses fly
// out, or a trap jumps up and bursts where it started.
//
// What has become of a spot stands in its beacon's state. All are full again whenever their sector comes.

#include "events/CKEventList.h"
#include "levelobjects/collectibles/CKGrpQ4CollectibleBase.h"

#include <optional>

class CKBurriedBonusCpnt;
class CKCameraBeacon;
class CKExplosionFxData;
class CKHeroAccess;
class CKQuakeCameraLauncher;
class CKSekensLauncherCpnt;
class CNode;
class CParticlesNodeFx;

class CKGrpQ4BurriedBonus : public CKClass<CKGrpQ4BurriedBonus, CKGrpQ4CollectibleBase, 4, 16>
{
public:
    static constexpr u8 k_ui8BeaconKind = 46; // the beacon's own value is what it holds, by the list of kinds
    static constexpr u32 k_ui32BitsPerBeacon = 29;
    enum SpotState : u32 // the higher bits: when it was taken
    {
        k_Taken = 1 << 0,
        k_Buried = 1 << 1,
    };
    enum Speech : u32
    {
        k_NearbySpeech,
        k_RevealSpeech,
        k_OpenedSpeech, // by the first hero; by the second one
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetHit: of the trap
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // By what lies there.
    const CKBurriedBonusCpnt* FindKind(const CKBeaconRef& a_rSpot) const; // null: nothing
    f32 GetDigDistance(const CKVector3& a_vSpot) const;                   // of the nearest dive that lands just now
    f32 GetPopHeight(f32 a_fTime, f32 a_fDuration) const;                 // above the depth at which it rests
    void AddSpark(const CKVector3& a_vPoint) const;
    void AddDirtRing(const CKVector3& a_vSpot) const;
    void AddDigMark(const CKVector3& a_vSpot) const;
    void Speak(u32 a_ui32Speech) const;
    void OnRevealed(const CKVector3& a_vSpot);
    void OnSunk(const CKBeaconRef& a_rSpot, const CKVector3& a_vSpot);
    // Answers whether a trap jumps out of it.
    bool OnOpened(const CKBeaconRef& a_rSpot, const CKVector3& a_vSpot, const CKHeroAccess& a_rHero);

    // --- From the level's file
    f32 m_fPopHeight = 0.6f; // how deep they rest
    f32 m_fDigRadius = 1.5f;
    f32 m_fDigMissRadius = 5.0f; // a dive there shows that something is near
    f32 m_fRevealTime = 0.7f;
    f32 m_fRevealTimeSpread = 0.1f;
    f32 m_fBlockSize = 0.5f;   // half of what one of them takes up
    f32 m_fLaunchSpeed = 1.5f; // how far away bonuses land
    f32 m_fLaunchUp = 4.0f;
    f32 m_fLaunchSpread = 0.4f;
    CKExplosionFxData* m_pBreakFx = nullptr; // as far as it reaches, nobody finds a way below a trap
    CParticlesNodeFx* m_pSparkFx = nullptr;  // at the places of one frame, like the next ones
    CParticlesNodeFx* m_pDirtFx = nullptr;
    CParticlesNodeFx* m_pDigFx = nullptr;
    CNode* m_pTrapFx = nullptr; // goes with the trap
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    f32 m_fQuakeRadius = 3.0f; // around a dive
    std::vector<CKBurriedBonusCpnt*> m_apKinds;
    std::vector<CKVector2> m_avPopCurve; // share of the time, share of the height
    CNode* m_pTrapNode = nullptr;        // null: no traps
    CKExplosionFxData* m_pTrapExplosion = nullptr;
    CKCameraBeacon* m_pTrapCamera = nullptr;
    CKEventList m_RevealEvents;
    CKEventList m_TrapEvents;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr; // by Speech

protected:
    u8 GetBeaconKind() const override { return k_ui8BeaconKind; }
    bool CanPlaceAt(const CKBeaconRef& a_rBeacon) override;
    f32 GetViewHeight() const override { return 1.0f; }
    void RefreshBeacon(const CKBeaconRef& a_rBeacon) override;

private:
    struct Trap
    {
        CKVector3 m_vStart;
        f32 m_fSpeed = 0.0f;
        f32 m_fDecel = 0.0f;
        f32 m_fSpin = 0.0f;
    };

    void FillSector(u32 a_ui32Sector) const;
    void OpenWay(const CKVector3& a_vSpot, f32 a_fHalfSize);
    void FeelDives();
    bool StartTrap(const CKVector3& a_vSpot, const CKBurriedBonusCpnt& a_rKind);
    void MoveTrap(f32 a_fSeconds);
    void EndTrap();
    f32 GetTrapReach() const;
    void Burst(CKExplosionFxData* a_pBlast, const CKVector3& a_vPlace, bool a_bHurts);

    std::vector<CKVector3> m_avDigs; // of this frame
    f32 m_fDigCooldown = 0.0f;
    std::optional<Trap> m_Trap; // one at a time
};
