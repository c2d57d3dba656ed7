#pragma once

// A ball that heroes dribble, kick at targets and pass to each other. It may grow, age and burst.
//
// The hero next to it dribbles it (its controller). If he is near enough to kick, he holds it: his strike button
// belongs to the ball until it has left him, whatever has taken it away. Others push it with AddImpulse, or carry it.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKHkMecaBase.h"
#include "world/CKGroundHit.h"

#include <algorithm>

class CKCameraBeacon;
class CKContactAccessorBase;
class CKDynamicBoundingSphere;
class CKHeroAccess;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKSekensLauncherCpnt;
class CKShadowCpnt;
class CKSoundList;
class CKTargetCursorFxData;
class CKTargetCursorNodeFx;
class CNode;
class CParticlesNodeFx;
class CTrailNodeFx;

class CKHkHeroBall : public CKClass<CKHkHeroBall, CKHkMecaBase, 2, 88>
{
public:
    enum BallFlag : u32 // in the object's flags
    {
        k_AgesOnceControlled = 1 << 3, // its life waits for the first hero
        k_FollowersDribble = 1 << 4,   // too
        k_WaitsForRelease = 1 << 5,    // else a kick goes off by itself when it can't grow any more
        k_Rolls = 1 << 6,              // its node turns
        k_PassesUntouched = 1 << 7,    // nothing is in the way of a pass
        k_PopsOnHarm = 1 << 8,
        k_HandsControlOver = 1 << 9, // to the hero who takes a pass
        k_InPlayAtFirst = 1 << 10,
        k_OnlyForTargets = 1 << 11, // nobody aims it at friends, or at what makes balls

        // What it is doing.
        k_InPlay = 1 << 12, // seen and moved
        k_OnGround = 1 << 13,
        k_Dribbled = 1 << 14,
        k_HeldByHero = 1 << 15, // he may kick
        k_Kicked = 1 << 16,     // until it lands
        k_Aimed = 1 << 17,      // the holder has a target
        k_Passed = 1 << 18,     // flies to its target
        k_Carried = 1 << 19,    // by another object, which moves it
        k_ForHero = 1 << 20,    // that target is a hero
        k_MayBeTaken = 1 << 21,
        k_NodePlacedByOther = 1 << 22, // until the next respawn, like the one below
        k_BouncesAlways = 1 << 23,     // however hard it hits a wall
        k_Growing = 1 << 24,
        k_SectorChanged = 1 << 25, // in this frame: it pops without a word
        k_Bursting = 1 << 27,
        k_Pushed = 1 << 28,
        k_TouchedWall = 1 << 29, // in this frame
    };
    enum Message : u16
    {
        k_MsgAppear = 0x996, // unless it is in play
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;

    virtual void SetLifeTime(f32 a_fSeconds) { m_fLifeTime = a_fSeconds; }
    virtual void Respawn(const CKVector3* a_pPosition = nullptr); // null: its spawn point
    virtual void SetHidden(bool a_bHidden);                       // out of play
    void Pop(bool a_bSilent = false);

    bool IsInPlay() const { return m_ui32Flags & k_InPlay; }
    bool IsDribbled() const { return m_ui32Flags & k_Dribbled; }
    bool IsCarried() const { return m_ui32Flags & k_Carried; }
    void SetMayBeTaken(bool a_bOn) { SetFlags(k_MayBeTaken, a_bOn); }
    bool IsOnGround() const { return m_ui32Flags & k_OnGround; }
    bool IsFlying() const { return m_ui32Flags & k_Kicked; } // nobody may take it
    CKHeroAccess* GetController() const { return IsDribbled() ? m_pController : nullptr; }
    CKHeroAccess* GetHolder() const { return m_pHolder; } // the controller, if he may kick it

    const CKVector3& GetPosition() const { return m_v3Position; }
    const CKVector3& GetLastPosition() const { return m_v3LastPosition; } // before this frame
    CKVector3 GetVelocity() const { return m_v3Direction * m_fSpeed; }
    f32 GetRadius() const { return m_fRadius; }
    bool GetContact(CKVector3& a_rvPoint, CKVector3& a_rvNormal) const; // with a wall, in this frame
    void SetAimPoint(const CKVector3& a_vPoint) { m_v3AimPoint = a_vPoint; }

    // If its holder let go now. A share of the longest charge.
    bool WouldGetOver(const CKVector3& a_vWallTop, const CKVector3& a_vAcross, f32 a_fCharge) const;
    f32 GetCharge() const { return m_fChargeTime > 0.0f ? std::min(m_fCharge / m_fChargeTime, 1.0f) : 1.0f; }

    // From its next frame on, like a kick.
    void AddImpulse(const CKVector3& a_vVelocity, f32 a_fFactor = 1.0f);
    void SetDirection(const CKVector3& a_vDirection) { m_v3Direction = a_vDirection; }
    void SetSpeed(f32 a_fSpeed) { m_fSpeed = a_fSpeed; }

    void SetCarried(bool a_bCarried);
    void SetCarriedPosition(const CKVector3& a_vPosition); // these two only while it is carried
    void SetCarriedMatrix(const CKMatrix& a_rMatrix);
    void SetNodePlacedByOther(bool a_bOn) { SetFlags(k_NodePlacedByOther, a_bOn); }
    void SetNodeHidden(bool a_bHidden);

    // --- From the level's file. Speeds are in metres per second, angles in degrees.
    CKTargetCursorFxData* m_pCursorFxData = nullptr;
    CKSoundList* m_pSounds = nullptr;
    CKDynamicBoundingSphere* m_pVolume = nullptr; // grows with it
    CParticlesNodeFx* m_pShellFx = nullptr;       // around it
    CParticlesNodeFx* m_pKickFx = nullptr;
    CParticlesNodeFx* m_pPopFx = nullptr; // without it, no wall makes it pop
    CNode* m_pBurstNode = nullptr;
    CTrailNodeFx* m_pTrailFx = nullptr;
    CKCameraBeacon* m_pCameraBeacon = nullptr; // while it flies
    CKSekensLauncherCpnt* m_pSekens = nullptr;
    CKColour m_ColorStart; // of the shell
    CKColour m_ColorEnd;
    f32 m_fShellSizeFactor = 1.0f;
    CKVector3 m_v3SpawnPoint; // it lies on it
    f32 m_fLifeTime = 0.0f;   // 0: for ever
    f32 m_fStartRadius = 0.45f;
    f32 m_fEndRadius = 0.45f;
    f32 m_fLiveRadius = 0.45f; // when it has grown
    f32 m_fGrowTime = 0.5f;
    f32 m_fHoldDistance = 1.6f;
    f32 m_fControlMargin = 0.97f; // between hero and ball
    f32 m_fControlAngle = 100.0f;
    f32 m_fDribbleBase = 0.25f; // how far ahead it runs
    f32 m_fDribblePerSpeed = 0.03f;
    f32 m_fDribbleConeAngle = 60.0f;
    f32 m_fAxisLockAngle = 20.0f; // it rolls down steeper slopes
    f32 m_fGravity = 12.0f;
    f32 m_fAirDrag = 0.1f;
    f32 m_fGroundFriction = 0.8f;
    f32 m_fFollowFactor = 6.0f;
    f32 m_fDribbleAccel = 30.0f;
    f32 m_fPopSpeed = 14.0f;
    f32 m_fStopSpeed = 0.3f;
    f32 m_fJumpSpeed = 5.0f;
    f32 m_fRestitution = 0.5f;
    f32 m_fDirBlend = 0.5f;
    f32 m_fPushFactor = 1.2f;
    f32 m_fKickAngleMin = 15.0f;
    f32 m_fKickAngleMax = 35.0f;
    f32 m_fKickSpeedMin = 6.0f;
    f32 m_fKickSpeedMax = 13.0f;
    f32 m_fChargeTime = 0.8f;
    f32 m_fQuickKickAngle = 0.0f; // for contests
    f32 m_fQuickKickSpeed = 0.0f;
    f32 m_fAimAngleH = 35.0f;
    f32 m_fAimAngleV = 30.0f;
    f32 m_fAimMinDist = 2.0f;
    f32 m_fAimMaxDist = 18.0f;
    f32 m_fPassLead = 0.3f;
    f32 m_fPassLeadFactor = 1.0f; // below 0: he waits for the ball
    f32 m_fPassTimeMin = 0.45f;   // how long a pass flies, near and far
    f32 m_fPassTimeMax = 1.2f;
    f32 m_fPassTimeMaxHero = 1.0f;
    f32 m_fCursorForward = -0.3f;
    f32 m_fCursorHeight = 1.2f;
    CKEventList m_evKicked;
    CKEventList m_evPopped;
    CKEventList m_evSunk;
    CKEventList m_evPoppedInPlay; // dribbled or kicked; after the others
    f32 m_fRideTimeScale = 1.0f;
    i32 m_i32TargetPeriod = 20; // sixtieths of a second; below 0: it is chosen in every frame
    CKShadowCpnt* m_pShadow = nullptr;
    f32 m_fShadowFar = 1.8f; // its size, in radii
    f32 m_fShadowNear = 2.8f;
    f32 m_fMaxStep = 1.0f / 60.0f;
    f32 m_fTrailWidth = 0.6f;
    f32 m_fBurstTime = 0.0f;
    f32 m_fDriftRate = 1.0f;
    f32 m_fDriftStrength = 0.0f;
    CKInputIconFxData* m_pIconFxData = nullptr;

protected:
    f32 GetTimer() const { return m_fTimer; } // of its growth, its life or its end
    void SetTimer(f32 a_fSeconds) { m_fTimer = a_fSeconds; }

private:
    enum Sound : u32
    {
        k_KickSound,
        k_ImpactSound,
        k_PopSound,
        k_BurstSound,
    };

    bool Is(u32 a_ui32Flags) const { return m_ui32Flags & a_ui32Flags; }
    void Reset();
    void PlaySoundAt(Sound a_eSound, f32 a_fVolume = 1.0f);
    void PlayImpact(f32 a_fSpeed);

    // Its life
    bool Age(f32 a_fSeconds); // false: it has ended
    void StartBurst();
    void UpdateRadius();
    void ColourShell(f32 a_fLeft); // share of its life
    void SetRadius(f32 a_fRadius);

    // Its way
    void Move(f32 a_fSeconds);
    void RollFreely(f32 a_fSeconds, bool a_bHops);
    void Travel(f32 a_fSeconds, const CKVector3* a_pWish, f32 a_fHop = 0.0f);
    void Step(f32 a_fSeconds, const CKVector3* a_pWish, f32 a_fHop);
    void EndFlight();
    CKVector3 GetGroundReaction(CKVector3& a_rvVelocity, f32 a_fSeconds);
    CKVector3 GetDrift(f32 a_fSeconds);
    void SetVelocity(const CKVector3& a_vVelocity);
    void FindGround(f32 a_fSeconds);
    void MeetGround(const CKVector3& a_vPoint);
    void FollowGround();
    void MeetWalls(const CKVector3& a_vFrom);
    void MeetOthers(f32 a_fSeconds);
    bool IsIgnored(const CKContactAccessorBase& a_rContact) const;
    void BounceOff(const CKContactAccessorBase& a_rContact, f32 a_fSeconds);
    void SetStrikes(bool a_bOn);

    // Heroes
    bool FindController();
    bool HasAnotherBall(const CKHeroAccess& a_rHero) const;
    bool CanControl(const CKHeroAccess& a_rHero) const;
    f32 GetControlRange(const CKHeroAccess& a_rHero) const;
    bool IsBehindWall(const CKHeroAccess& a_rHero) const; // a net, for example
    void SetHolder(CKHeroAccess* a_pHero);
    void LoseController();
    void ReleaseRider();
    void Dribble(f32 a_fSeconds);
    void TakePass();
    void SteerTowards(CKVector3& a_rvVelocity, const CKVector3& a_vWish, f32 a_fSeconds) const;
    void RunAhead(f32 a_fSeconds, f32 a_fDistance);
    bool DecideKick(f32 a_fSeconds);
    CKVector3 GetKickVelocity(f32 a_fCharge) const;
    CKVector3 GetPassVelocity();
    void Kick(f32 a_fSeconds);
    void MakeReceiverWait();

    // Targets
    void SelectTarget(f32 a_fSeconds);
    bool TestTarget(CKHkBase& a_rCandidate, f32& a_rfBest);
    bool IsWayClear(const CKVector3& a_vPoint) const;
    void ReleaseSigns();
    void UpdateSigns();

    // What is seen
    void PlaceNode();
    void Roll(const CKVector3& a_vWay, f32 a_fSeconds);
    void SetTrail(bool a_bOn);
    void PlaceTrail();
    void CastShadow(bool a_bOn, f32 a_fHeight = 0.0f);

    CKHeroAccess* m_pController = nullptr;
    CKHeroAccess* m_pHolder = nullptr;
    CKHeroAccess* m_pRider = nullptr; // who waits for it
    CKHkBase* m_pTarget = nullptr;
    u8 m_ui8Passer = 0; // the hero whose pass it is

    CKVector3 m_v3Position;
    CKVector3 m_v3LastPosition;
    CKVector3 m_v3Direction = {0.0f, 0.0f, 1.0f};
    f32 m_fSpeed = 0.0f;
    f32 m_fRadius = 0.45f;
    f32 m_fTimer = 0.0f;
    f32 m_fCharge = 0.0f;
    f32 m_fPickupDelay = 0.0f;
    f32 m_fTargetCountdown = 0.0f;
    f32 m_fFallTime = 0.0f; // above nothing at all
    CKVector3 m_v3Push;     // from other balls
    CKVector3 m_v3AimPoint;
    CKVector3 m_v3SpinAxis = {1.0f, 0.0f, 0.0f};
    f32 m_fSpinRate = 0.0f;
    CKVector3 m_v3Drift;
    f32 m_fDriftTimer = 0.0f;
    CKVector3 m_v3ContactPoint;
    CKVector3 m_v3ContactNormal;

    CKCollisionFilter m_GroundFilter = {.m_fTolerance1 = 0.1f, .m_ui32Exclude = 0};
    CKGroundHit m_GroundHit;
    CKVector3 m_vGroundPoint;
    CKVector3 m_vGroundNormal = k_vWorldUp;
    CKVector3 m_vGroundWay; // how far the ground has taken it in this frame

    CKShadowCasterInfo m_ShadowRecord;
    CKTargetCursorNodeFx* m_pCursor = nullptr;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
