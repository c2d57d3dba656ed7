#pragma once

// A cable car that another hero pulls. Once somebody rides, a handle hangs from it on a rope: whoever holds it pulls
// the car along as he walks, and loses it when he runs too far ahead. While nobody pulls, the car rolls back.

#include "levelobjects/CKHkTelepher.h"

class CKDetectorBase;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKSekensLauncherCpnt;
class CKTelepherTowedCpnt;

class CKHkTelepherTowed : public CKClass<CKHkTelepherTowed, CKHkTelepher, 2, 159>
{
public:
    enum Hint : u32
    {
        k_TiltsHint,
        k_NobodyPullsHint,
        k_RollsBackHint,
        k_PulledTooWeaklyHint, // it rolls back all the same
        k_HandleIsNearHint,
        k_PullsForLongHint,
    };
    enum Prompt : u32
    {
        k_TakePrompt,
        k_LetGoPrompt,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;

    CKHeroAccess* GetTower() const { return m_pTower; }

    // --- From the level's file. Distances between car and hero are level ones.
    u8 m_ui8TowerIndex = 1;
    f32 m_fMaxPull2 = 36.0f; // squared: there he loses the handle
    f32 m_fPullImpulse = 1.5f;
    f32 m_fHandleSpring = 25.0f;
    f32 m_fHandleDamping = -4.0f; // below 0
    f32 m_fHandleHeight = 0.9f;
    f32 m_fPullDamping = 1.5f;
    f32 m_fPullGain = 2.5f;
    f32 m_fSlack2 = 16.0f;     // squared: there the rope is stretched
    f32 m_fRopeLength = -1.2f; // from the cable up to where the rope hangs
    f32 m_fMaxStretchTime = 1.5f;
    f32 m_fGrabRadius = 1.5f;
    f32 m_fSlopeFactor = 9.0f;
    f32 m_fFriction = 0.02f;                 // the share of its speed that it loses in a sixtieth of a second
    f32 m_fKeptSpeed = 0.5f;                 // when he lets go
    CKLocTextAccessor* m_pPrompts = nullptr; // Prompt
    f32 m_fReleaseGrace = 0.4f;              // without the button; below 0 he needn't hold it
    bool m_bTowerAttached = true;            // the car has him play its clips
    u8 m_ui8HoldAction = 3;                  // GameAction
    f32 m_fKeepSectors = 1.0f;               // above 0 the view stays for a moment when he lets go
    f32 m_fPartnerReach = 6.0f;              // as near comes the rider before his friend goes to the handle
    CNode* m_pRopeNode = nullptr;            // a metre of it, along `up`
    CNode* m_pHandleNode = nullptr;
    CSGHotSpot* m_pTowerHotSpot = nullptr;
    CAnimationDictionary* m_pTowerAnims = nullptr; // by row of speed
    CKDetectorBase* m_pTravelZone = nullptr;       // if he leaves it, the car goes back
    CKSoundList* m_pRopeSounds = nullptr;
    CKTelepherTowedCpnt* m_pRopeTrail = nullptr;
    CKEventList m_GrabEvents;
    CKEventList m_DropEvents;
    CKSekensLauncherCpnt* m_pHints = nullptr;
    CKMarkerBeacon* m_pPartnerTarget = nullptr;
    CKMarkerBeacon* m_pLanding = nullptr; // in place of the landing point
    CKInputIconFxData* m_pIconData = nullptr;

protected:
    u8 StateWaiting(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateBoarding(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateReturning(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateTravelling(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    bool IsComplete() const override;
    void AdvanceAlongCable(f32 a_fSeconds) override;
    void UpdateCarPose(f32 a_fSeconds) override;
    bool CanMoveTo(const CKVector3& a_vPlace) override;
    CKVector3 GetLandingPoint() const override;
    void LetEverybodyGo() override;

private:
    CKHeroAccess* GetTowingHero() const; // whether he tows or not
    // The friend who goes to the handle by himself.
    void SendPartner();
    bool WantsPartner() const;
    void LetPartnerGo();

    void TakeTower(CKHeroAccess& a_rHero);
    void DropHandle(bool a_bAtOnce); // otherwise the view stays for a moment
    bool LosesHandle() const;
    bool HoldsButton(const CKHeroAccess& a_rHero) const;
    bool RunsIn() const;
    void HearTower(f32 a_fSeconds);
    void OfferHandle();
    void ShowIcon(const CKHeroAccess* a_pHero); // null: to nobody
    void AnimateTower(f32 a_fSeconds);

    CKVector3 GetHook() const; // from which the rope hangs
    CKVector3 GetGripPlace() const;
    void ShowRope(bool a_bOn);
    void BeginTowing();
    void StretchByTower(f32 a_fSeconds);
    void SwingHandle(f32 a_fSeconds);
    void ReturnHandle(f32 a_fSeconds);
    void GiveHints(f32 a_fSeconds);
    void Say(Hint a_eHint) const;

    CKHeroAccess* m_pTower = nullptr;
    CKHeroAccess* m_pPartner = nullptr;
    CKVector2 m_vHandleVelocity; // x and z
    bool m_bHandleOverGround = false;
    bool m_bJustGrabbed = false;
    f32 m_fStretchTime = 0.0f;
    f32 m_fReleaseTimer = 0.0f; // since he has let the button go
    f32 m_fViewTime = 0.0f;     // until the travel view ends
    f32 m_fRideTime = 0.0f;
    f32 m_fIdleTime = 0.0f;
    f32 m_fBackTime = 0.0f;
    f32 m_fTowTime = 0.0f;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
