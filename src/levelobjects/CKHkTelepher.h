#pragma once

// A cable car for one hero. Whoever it waits for walks aboard, rides to the far end of the cable and jumps off there;
// then it comes back empty.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKHkZoneBase.h"
#include "mechanisms/HeldHeroes.h"

#include <array>
#include <vector>

class CAnimationDictionary;
class CCollisionMeshBase;
class CKBoundingVolumeBase;
class CKCameraBeacon;
class CKCameraSector;
class CKFlaggedPath;
class CKHeroAccess;
class CKMarkerBeacon;
class CKShadowCpnt;
class CKSoundList;
class CNode;
class CSGHotSpot;
struct CKCollisionFilter;
struct CKGroundHit;

class CKHkTelepher : public CKClass<CKHkTelepher, CKHkZoneBase, 2, 158>
{
public:
    enum TelepherFlag : u32
    {
        k_FreesSwitching = 1 << 3, // players may change heroes on the way
    };
    enum Message : u16
    {
        k_MsgSetInService = 0x996, // 1 or 0: then it brings back whoever rides, and its gate stands open
    };
    enum Condition : u32
    {
        k_IsDoing = 150, // its argument is one of these
    };
    enum Doing : u32
    {
        k_Nothing, // it is out of service, at its station
        k_RunsEmpty,
        k_CarriesHero,
    };
    enum State : u8
    {
        k_Waiting,
        k_Boarding,
        k_Returning, // with its rider, if it has one
        k_Travelling,
        k_Arrived, // he jumps off, and it goes home
        k_StateCount
    };
    enum Sound : u32
    {
        k_TravelSound, // a loop
        k_SeatSound,
        k_GateSound, // it opens, or the car comes home
        k_ArrivalSound,
    };
    enum HeroClip : u32
    {
        k_RideClip,
        k_GetOffClip,
    };
    enum View : u32
    {
        k_BoardingView,
        k_DepartureView, // once the gate is open
        k_TravelView,
        k_ViewCount
    };
    static constexpr std::size_t k_CarFloor = 1, k_MeshCount = 5;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelRestart() override;
    void OnHold() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bDone) override; // done: out of service

    u8 GetState() const { return m_States.m_ui8Current; }
    bool IsInService() const { return m_bInService; }
    bool IsDoing(u32 a_ui32Doing) const;
    f32 GetDistance() const { return m_fDistance; }
    CKHeroAccess* GetRider() const { return m_pRider; }

    // --- From the level's file. Metres and seconds; the car's node is on the cable.
    u8 m_ui8HeroIndex = 0; // who may ride
    f32 m_fTravelSpeed = 4.0f;
    f32 m_fTravelAccel = 2.0f;
    f32 m_fBrakeDistance = 4.0f; // before the end it goes at the arrival speed
    f32 m_fArrivalSpeed = 1.2f;
    f32 m_fRiderStiffness = -4.0f; // added to the sway's
    f32 m_fSwayDamping = 1.5f;
    f32 m_fSwayStiffness = -12.0f; // below 0, or it tips over
    f32 m_fTravelDrag = 0.8f;      // how much of the way its body makes at once
    f32 m_fSwayLimit = 0.45f;
    f32 m_fUpSmoothSpeed = 1.5f;
    f32 m_fHeadingSmoothSpeed = 1.0f;
    f32 m_fCameraHeight = 0.0f;
    f32 m_fJumpHeight = 2.0f; // of the curve's upper points: he rises three quarters of it
    f32 m_fJumpTime = 0.9f;
    f32 m_fPulleySpeed = 60.0f; // degrees
    f32 m_fSoundVolume = 1.0f;
    CKVector3 m_vLandingPoint; // outside the zone
    std::array<CCollisionMeshBase*, k_MeshCount> m_apMeshes = {};
    std::array<CKCameraSector*, k_ViewCount> m_apCameraSectors = {};
    std::vector<CKCameraSector*> m_apTravelSectors; // further ones of the travel view
    CNode* m_pBody = nullptr;                       // its `at` leads aboard
    CNode* m_pGateNode = nullptr;
    CNode* m_pDoorNode = nullptr;
    CNode* m_pPulleyNode = nullptr;
    CKFlaggedPath* m_pCable = nullptr; // its first flag is where the station ends
    CSGHotSpot* m_pSeat = nullptr;
    CSGHotSpot* m_pPullPoint = nullptr; // of the towed one, like the handle's
    CSGHotSpot* m_pBoardingPoint = nullptr;
    CSGHotSpot* m_pHandleRest = nullptr;
    CKMarkerBeacon* m_pGatePlace = nullptr; // relative to what the node hangs from
    CKMarkerBeacon* m_pDoorPlace = nullptr;
    CKMarkerBeacon* m_pPulleyPlace = nullptr;
    CSGHotSpot* m_pExitPoint = nullptr;           // outside the zone
    CAnimationDictionary* m_pHeroAnims = nullptr; // HeroClip
    CKShadowCpnt* m_pShadow = nullptr;
    CKEventList m_BoardEvents;
    CKEventList m_ReturnEvents; // it has brought its rider back
    CKEventList m_ArriveEvents;
    CKSoundList* m_pSounds = nullptr;
    CKCameraBeacon* m_pTravelBeacon = nullptr;
    CKBoundingVolumeBase* m_pVolume = nullptr;

protected:
    virtual u8 StateWaiting(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateBoarding(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateReturning(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateTravelling(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual u8 StateArrived(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    virtual void AdvanceAlongCable(f32 a_fSeconds);
    virtual void UpdateCarPose(f32 a_fSeconds);
    virtual bool CanMoveTo(const CKVector3& a_vPlace) { return true; }
    virtual CKVector3 GetLandingPoint() const { return m_vLandingPoint; }
    virtual void LetEverybodyGo(); // the ride is over, wherever it is

    virtual bool IsComplete() const; // else nobody could ride
    void SetView(View a_eView, bool a_bOn);
    void SwitchTo(State a_eState) { m_States.SwitchTo(a_eState); }
    // On the cable.
    f32 GetStationEnd() const;
    f32 GetFirstFlag() const;
    f32 Accelerate(f32 a_fSpeed, f32 a_fRate, f32 a_fSeconds); // answers the way
    void BrakeAtEnd();
    bool FindGround(const CKVector3& a_vFrom, const CKCollisionFilter& a_rFilter, CKGroundHit& a_rHit) const;
    void LetRiderGo();
    bool IsRiderSeated() const;
    // The lead goes over to this hero with the next update: the present one may be in the middle of his.
    void PassLead(u8 a_ui8Hero) { m_ui8NextLeader = a_ui8Hero; }

    CKHeroAccess* m_pRider = nullptr;
    f32 m_fDistance = 0.0f;
    f32 m_fPrevDistance = 0.0f;
    CKVector3 m_vCableTangent = {0.0f, 0.0f, 1.0f};
    CKApproach m_Ramp; // the speed of whatever moves
    CKVector2 m_vSwayImpulse;
    CKSmoothedPoint m_UpSmoother;
    bool m_bInService = true;

private:
    static constexpr f32 k_fGateOpen = -180.0f, k_fDoorOpen = 180.0f;
    static constexpr u8 k_ui8Nobody = 255;
    static const std::array<CKStateSwitch<CKHkTelepher>::Handler, k_StateCount> k_aStates;

    void SetInService(bool a_bOn);
    void OpenForNobody(f32 a_fSeconds);
    bool TakeRider(CKHeroAccess& a_rHero, u8 a_ui8Mode);
    bool FindRider();
    void WalkAboard();
    void SitDown();
    void SetDown();
    bool WalkOut(); // false: there is no way
    void JumpOff();
    void PlayRiderClip(HeroClip a_eClip);
    void HandOverLead();
    void UpdateSwitchLock();

    // These are true once it is there.
    bool SwingGate(f32 a_fEnd, f32 a_fSeconds);
    bool SwingDoor(f32 a_fEnd, f32 a_fSeconds);
    bool RollHome(f32 a_fSeconds);
    bool Move(f32& a_rfValue, f32 a_fEnd, f32 a_fSpeed, f32 a_fRate, f32 a_fSeconds);
    void PlaceGate();
    void PlaceDoor();
    void PlaceAtStation();
    void ResetSway();
    void Sway(const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fSeconds);
    void LimitSway(const CKVector2& a_vHere);
    void UpdateTravelSound() const;
    void UpdateShadow();
    void RemoveShadow();

    CKStateSwitch<CKHkTelepher> m_States{*this, k_aStates};
    CKHeroSeat m_Seat;
    u8 m_ui8NextLeader = k_ui8Nobody;
    f32 m_fGateAngle = 0.0f; // 0: closed
    f32 m_fDoorAngle = 0.0f;
    CKVector2 m_vSwayPoint; // below which its body hangs
    CKVector2 m_vSwayVelocity;
    CKSmoothedPoint m_HeadingSmoother;
    CKShadowCasterInfo m_ShadowRecord;
    bool m_bInPosition = false; // he has got to where he was sent
};
