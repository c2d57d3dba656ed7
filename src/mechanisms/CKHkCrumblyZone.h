#pragma once

// A piece of scenery that is whole or crumbled, with a look and meshes for each: a wall that breaks under blows, a
// floor that gives way. What touches or presses it wears it down. Feet only shake it; scripts hear that and do the
// rest.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "world/CKTimedContacts.h"

#include <array>
#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CCollisionMeshBase;
class CKBonusData;
class CKBoundingVolumeBase;
class CKCrumblyZoneCpnt;
class CKExplosionFxData;
class CKProjectileTypeBase;
class CKQuakeCpntUpdater;
class CKSoundList;
class CMaterial;
class CParticlesNodeFx;
class CSGHotSpot;

struct CKZoneStrength
{
    u32 m_ui32Left = 0;
    u32 m_ui32Full = 0;
};

struct CKZoneGround
{
    const CCollisionMeshBase* m_pMesh = nullptr; // that heroes stand on, if it is there
};

class CKHkCrumblyZone : public CKClass<CKHkCrumblyZone, CKHkMecaBase, 2, 102>
{
public:
    // In the object's flags.
    enum ZoneFlag : u32
    {
        k_HitTaken = 1 << 10,        // in this frame: no other one counts
        k_AimedDust = 1 << 11,       // flies away from the blow
        k_PressedByOthers = 1 << 13, // volumes of kind 5
        k_TouchedByOthers = 1 << 14,
        k_StartPressedByOthers = 1 << 15,
        k_StartTouchedByOthers = 1 << 16,
        k_DebrisFliesAway = 1 << 17, // from the blow
        k_RearmThrowsDebris = 1 << 19,
        k_RearmMakesDust = 1 << 20,
        k_RearmSounds = 1 << 21,
        k_CrumbleSounds = 1 << 26,
        k_ShakeSounds = 1 << 27,
        k_Unbreakable = 1 << 30, // blows only shake it
        k_EffectFliesAway = 1u << 31,
    };
    static constexpr u32 k_ui32DebrisShift = 3; // how many pieces, up to 63
    static constexpr u32 k_ui32MostDebris = 63;
    // Where dust comes from: a DustSource each.
    static constexpr u32 k_ui32ShakeDustShift = 22;
    static constexpr u32 k_ui32CrumbleDustShift = 24;
    enum DustSource : u32
    {
        k_NoDust,
        k_OwnDust, // its own node, or the pool without one
        k_PooledDust,
    };
    enum Option : u32
    {
        k_PressedByThings = 1 << 0,
        k_TouchedByThings = 1 << 1,
        k_ShakesUnderSteps = 1 << 2, // whenever somebody gets on or off
        k_Shaking = 1 << 3,
        k_BlocksPaths = 1 << 17,
        k_BlocksPathsCrumbled = 1 << 18,
        k_PressedByEnemies = 1 << 19,
        k_TouchedByEnemies = 1 << 20,
        k_ShakeShines = 1 << 21, // its reflection wanders
        k_StartPressedByEnemies = 1 << 22,
        k_StartTouchedByEnemies = 1 << 23,
        k_StartPressedByThings = 1 << 24,
        k_StartTouchedByThings = 1 << 25,
        k_ShakePlaysClip = 1 << 26,
        k_ShakesWhileStoodOn = 1 << 27,
        k_Quaking = 1 << 28, // it shakes under a blow
        k_LinksRearm = 1 << 29,
        k_LinksShake = 1u << 31,
    };
    static constexpr u32 k_ui32JitterShift = 4; // a Jitter
    enum class Jitter : u32                     // the coordinates of its place that shake
    {
        XY,
        XZ,
        YZ,
        XYZ,
        X,
        Y,
        Z,
        None,
    };
    enum State : u32
    {
        k_WholeOnReturn = 1 << 10, // of its sector
        k_StartsAsTarget = 1 << 11,
        k_IsTarget = 1 << 12,
        k_ShakeRewindsClip = 1 << 13,
        k_RewindPending = 1 << 14,
        k_ShakenNow = 1 << 15,
    };
    enum Message : u16
    {
        k_MsgGetGround = 0x401,        // CKZoneGround
        k_MsgRearm = 0x900,            // whole again, for all to see
        k_MsgCrumble = 0x901,          // likewise
        k_MsgRestore = 0x902,          // whole again, without a show
        k_MsgPressedByEnemies = 0x996, // these with a bool
        k_MsgTouchedByEnemies = 0x997,
        k_MsgPressedByThings = 0x998,
        k_MsgTouchedByThings = 0x999,
        k_MsgPressedByHero = 0x99A, // these with a slot
        k_MsgTouchedByHero = 0x99B,
        k_MsgNotPressedByHero = 0x99C,
        k_MsgNotTouchedByHero = 0x99D,
        k_MsgCollapse = 0x99E, // without a show
        k_MsgSetTarget = 0x99F,
        k_MsgGetStrength = 0x2668, // CKZoneStrength
    };
    enum Condition : u32
    {
        k_IsWhole = 78,
        k_IsCrumbled = 79,
        k_HitsLeft = 80,
    };
    enum SoundIndex : u32
    {
        k_CrumbleSound,
        k_ShakeSound,
        k_AmbientSound,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void Notify(u32 a_ui32Kind) override;
    i32 ApplyState(const CKStateRecord& a_rState) override; // 1: crumbled; what is seen follows later
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    // The point is where the blow came from; the origin stands for none. Zones linked to this one go with it.
    void CrumbleFrom(const CKVector3& a_vPoint, bool a_bChained);
    void Rearm();
    void Collapse(); // without a show
    void Restore();
    void Shake(bool a_bHit, const CKVector3& a_vPoint, bool a_bChained);

    bool IsWhole() const { return m_ui16HitsLeft != 0; }
    bool IsCrumbled() const { return m_ui16HitsLeft == 0; }
    i32 GetHitsLeft() const { return m_ui16HitsLeft; }

    struct HotSpotLaunch
    {
        u32 m_ui32Type = 0;
        CSGHotSpot* m_pHotSpot = nullptr;
    };
    struct TargetVolume
    {
        CKBoundingVolumeBase* m_pVolume = nullptr;
        CKVector3 m_vUnused = {};
    };

    // --- From the level's file
    CKSoundList* m_pSounds = nullptr;            // SoundIndex
    CCollisionMeshBase* m_pIntactMesh = nullptr; // that heroes stand on
    CNode* m_pIntactNode = nullptr;              // shakes
    CNode* m_pCrumbledNode = nullptr;            // beside it, below the same parent
    CKProjectileTypeBase* m_pDebrisType = nullptr;
    CParticlesNodeFx* m_pCrumbleDust = nullptr;
    CParticlesNodeFx* m_pShakeDust = nullptr;
    f32 m_fDebrisSpeed = 4.0f;
    CKVector3 m_vDebrisExtents = {0.5f, 0.5f, 0.5f}; // half the box in which debris and dust begin
    CKVector3 m_vCentre;                             // seen from the intact node
    u16 m_ui16PathNode = 0;
    CKEventList m_evCrumbled;
    CKEventList m_evShaken;
    f32 m_fShakeAmplitude = 0.06f;
    f32 m_fShakeDuration = 0.6f;
    f32 m_fShakeSpeed = 1.5f;
    u32 m_ui32Options = 0;          // Option
    u32 m_ui32State = 0;            // State
    u32 m_ui32PressHeroesStart = 0; // a bit for each slot
    u32 m_ui32TouchHeroesStart = 0;
    CCollisionMeshBase* m_pCrumbledMesh = nullptr;
    f32 m_fDustSpeed = 0.0f;
    std::array<f32, 3> m_afHitValues = {}; // what it does to heroes: speed, up, how it is braked
    u8 m_ui8HitFlag = 0;                   // and damage
    std::vector<CCollisionMeshBase*> m_lIntactMeshes;
    std::vector<CCollisionMeshBase*> m_lCrumbledMeshes;
    CKCrumblyZoneCpnt* m_pDustPool = nullptr;
    u32 m_ui32CrumbleDustEntry = 0;
    u32 m_ui32ShakeDustEntry = 0;
    u16 m_ui16RaceUse = 0;                    // in chariot races: scenery, an obstacle, something to take
    CAnimationDictionary* m_pClips = nullptr; // of its own node: at rest, shaking
    f32 m_fClipSpeed = 1.0f;
    f32 m_fPathScaleX = 1.0f; // of a mesh's box, that is marked for whoever finds his way
    f32 m_fPathScaleZ = 1.0f;
    u16 m_ui16HitPoints = 1;
    u16 m_ui16TouchCost = 1;
    u16 m_ui16PressCost = 1;
    // It crumbles only when a sphere around it is in the picture. Below 0: always.
    f32 m_fFarRadius = 0.0f;
    f32 m_fFarDistance = 0.0f;
    f32 m_fNearRadius = -1.0f;
    f32 m_fNearDistance = 0.0f;
    std::vector<CKBaseObject*> m_aTargetPoints;
    CKVector3 m_vDebrisDirection = k_vWorldUp;
    CKVector3 m_vDebrisSpread = {1.0f, 0.5f, 1.0f};
    CKBonusData* m_pBonusData = nullptr;
    std::vector<CKHkCrumblyZone*> m_ppLinkedZones;
    CKBaseObject* m_pSpareObject = nullptr; // nobody has a use for it
    CKQuakeCpntUpdater* m_pQuake = nullptr; // how a blow shakes it
    std::vector<CKProjectileTypeBase*> m_aLaunchTypes;
    std::vector<HotSpotLaunch> m_aHotSpotLaunches;
    std::vector<TargetVolume> m_aTargetVolumes; // without one, nothing hits it
    CKExplosionFxData* m_pCrumbleFxData = nullptr;

protected:
    CAnimatedNode* GetFigure() const;

private:
    i32 SetWhoHurts(u16 a_ui16Message, u32 a_ui32Value);
    i32 AnswerAim(u16 a_ui16Message, const CKMessagePayload& a_rPayload);
    i32 AnswerHit(const CKMessagePayload& a_rPayload);

    void SetOption(u32 a_ui32Option, bool a_bOn);
    void BecomeWhole();
    void Show(); // as the hits left say
    void ShowNode(CNode* a_pNode);
    void SetMeshesEnabled(bool a_bIntact);
    void AttachTargetVolumes();
    void DisableTargetVolumes();
    void UpdatePathMarks(bool a_bFlaggedOnly);
    void MarkPaths(CCollisionMeshBase* a_pMain, const std::vector<CCollisionMeshBase*>& a_raMore, bool a_bBlocked);
    void PlayClip(f32 a_fTime);

    void OnTouched(const CKBoundingVolumeBase& a_rVolume);
    bool IsHurtBy(const CKBoundingVolumeBase& a_rVolume, bool a_bPress) const;
    bool IsHurtByHero(const CKBaseObject* a_pHero, u32 a_ui32Heroes) const;
    void TakeHit(const CKBoundingVolumeBase& a_rVolume, u16 a_ui16Cost);
    bool IsInView() const;

    CKMatrix GetPlace() const; // of the intact node
    CKVector3 GetAway(const CKVector3& a_vFrom, const CKVector3& a_vPoint, bool a_bRandom) const;
    void ThrowDebris(const CKMatrix& a_rPlace, const CKVector3& a_vPoint);
    void ThrowRearmDebris(const CKMatrix& a_rPlace);
    CKVector3 PickDebrisStart(const CKMatrix& a_rPlace) const;
    void StartCrumbleEffect(const CKMatrix& a_rPlace, const CKVector3& a_vPoint);
    void LaunchFromHotSpots(const CKMatrix& a_rPlace, const CKVector3& a_vPoint);
    void MakeCrumbleDust(const CKMatrix& a_rPlace, const CKVector3& a_vPoint);
    void LaunchDust(u32 a_ui32Shift, CParticlesNodeFx* a_pOwn, u32 a_ui32Entry, const CKVector3& a_vPoint,
                    const CKVector3& a_vVelocity);
    void StopDust();
    void PlaySoundAt(SoundIndex a_eSound, const CKVector3& a_vPoint) const;
    void SoundAmbience() const;
    void StopAmbience() const;

    u8 CountHeroesOn() const;
    void UpdateStanding();
    void UpdateShake(f32 a_fTime);
    void StopShake();
    bool BeginQuake(const CKVector3& a_vPoint);
    void Jitter(f32 a_fTime);
    CKVector3 PickShakeTarget() const;
    CMaterial* GetShiningMaterial() const;

    u16 m_ui16HitsLeft = 1; // 0: crumbled
    u32 m_ui32PressHeroes = 0;
    u32 m_ui32TouchHeroes = 0;
    u8 m_ui8HeroesOn = 0;
    CKMatrix m_RestMatrix; // of the intact node
    CKMatrix m_QuakeFrame;
    CKVector3 m_vShakeTarget;
    CKVector3 m_vShakePosition;
    f32 m_fShakeTime = 0.0f;
    f32 m_fSavedEnvMap = 0.0f;
    CKTimedContacts m_lContacts;
    u8 m_ui8Clip = 0;
    u8 m_ui8WantedClip = 0;
    bool m_bSpreading = false; // to linked zones, which may lead back here
};
