#pragma once

// A bar on a rope. Whoever jumps at it hangs from it and swings, and quick presses pull it down: that tells scripts.
// When he lets go it comes up again. It may then sell something, for so many units of money.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "mechanisms/HeldHeroes.h"

#include <array>
#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CKBoundingVolumeBase;
class CKCameraTrackBase;
class CKCounterFxData;
class CKExplosionFxData;
class CKHeroAccess;
class CKInputBlockSequential;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKSekensLauncherCpnt;
class CKSoundList;
class CSGBranch;
class CSGHotSpot;
namespace gfx
{
struct Clip;
}

class CKHkBar : public CKClass<CKHkBar, CKHkMecaBase, 2, 29>
{
public:
    enum Message : u16
    {
        k_MsgLetGo = 0x996,
        k_MsgNothingForSale = 0x997,
        k_MsgFinish = 0x998, // from now on it sells
        k_MsgPause = 0x999,  // nobody pulls it down further
        k_MsgGoOn = 0x99A,
        k_MsgReset = 0x99B,
    };
    enum Condition : u32
    {
        k_IsPulled = 155,
        k_HangingHero = 156, // his slot, or -1
    };
    enum Event : u32
    {
        k_PulledEvent,
        k_OverEvent, // it goes up again, or sells
        k_GrabbedEvent,
        k_LetGoEvent,
        k_SoldEvent,
        k_ForSaleEvent,
        k_EventCount
    };
    enum Sound : u32
    {
        k_PulledSound,
        k_RopeSound, // a loop
        k_GrabSound,
        k_StrokeSound,
        k_PaySound,
        k_SoldSound,
        k_RefusedSound,
        k_FinishSound,
    };
    enum HeroClip : u32
    {
        k_PumpClip, // one for either side
        k_OtherPumpClip,
        k_HangClip,
        k_GrabClip,
        k_HeroClipCount
    };
    enum BarClip : u32
    {
        k_PulledClip,
        k_PullClip, // its time is the way down
    };
    enum Prompt : u32
    {
        k_PullPrompt, // for who hangs
        k_BuyPrompt,
    };
    static constexpr u32 k_ui32KeepsUnits = 1u << 31; // in m_ui32InstantHeroes: saved games know what is left

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bPulled) override;

    bool IsPulled() const { return m_ePull == Pull::Pulled; }
    i32 GetHangingHeroIndex() const;
    virtual bool AcceptsGrab() const; // somebody who could pay

    // --- From the level's file. Lists of heroes go by slot.
    std::vector<CAnimationDictionary*> m_ppHeroAnimSets; // HeroClip
    CAnimationDictionary* m_pAnimSet = nullptr;          // BarClip
    CKSoundList* m_pSounds = nullptr;
    CNode* m_pFrameNode = nullptr; // it swings along its axes `at` and `right`
    CNode* m_pRopeNode = nullptr;  // a metre long, along `up`
    CNode* m_pHandleNode = nullptr;
    CNode* m_pAnimNode = nullptr;
    CKBoundingVolumeBase* m_pGrabVolume = nullptr;
    CSGHotSpot* m_pAnchor = nullptr;        // of the rope
    std::vector<CSGHotSpot*> m_ppHoldSpots; // his feet, below the handle
    CKCameraTrackBase* m_pCamera = nullptr;
    f32 m_fCameraBlendTime = 1.0f;
    f32 m_fCameraHoldTime = 0.0f; // 0: as long as he hangs
    f32 m_fCameraHoldTimeAfter = 0.0f;
    bool m_bStaysPulled = false;
    f32 m_fPullTime = 6.0f; // by his weight alone
    f32 m_fReturnTime = 4.0f;
    f32 m_fRestLength = 1.0f; // of the rope
    f32 m_fPulledLength = 1.8f;
    f32 m_fStiffness = 7.0f;
    f32 m_fDampingFree = 0.8f;
    f32 m_fDampingHero = 0.6f;
    f32 m_fPushStrength = 0.1f;
    f32 m_fKickVelocity = 0.6f;
    f32 m_fMaxAngle = 35.0f; // degrees
    f32 m_fGrabSpeedFactor = 0.3f;
    bool m_bSwitchHeroOnGrab = false;
    f32 m_fMinKick = 0.25f;
    f32 m_fStrokeImpulse = 0.35f;
    f32 m_fStrokeTime = 0.45f;
    f32 m_fCurveFactor = 1.0f;
    std::vector<CKVector2> m_aSpeedCurve = {{0.0f, 2.0f}, {0.3f, 3.5f}, {1.0f, 1.0f}}; // by share of the stroke
    f32 m_fClipReference = 0.45f;                                                      // a stroke's clip takes so long
    f32 m_fFastPressTime = 0.3f;
    f32 m_fFastPullFactor = 1.3f;
    std::array<CKEventList, k_EventCount> m_aEvents;
    f32 m_fRestAreaRadius = 0.0f; // that friends keep clear of; 0: none
    f32 m_fSwingAreaRadius = 0.0f;
    bool m_bShowGauge = false;
    f32 m_fGrabVolumeHeight = 0.0f; // above the handle
    f32 m_fWobbleTime = 0.3f;
    f32 m_fWobbleAmplitude = 0.05f;
    f32 m_fWobbleFrequency = 6.0f;
    f32 m_fFastClipFactor = 1.3f;
    std::vector<u8> m_pui8Priorities; // to whom the player changes: the smallest, but never 0
    f32 m_fHandOverDelay = 0.0f;
    u32 m_ui32UnitCount = 0; // the price
    CNode* m_pPrizeNode = nullptr;
    CNode* m_pRewardNode = nullptr;
    f32 m_fCounterHeight = 2.0f;
    f32 m_fCounterDistance = 0.0f;
    CKCounterFxData* m_pCounterDisplay = nullptr;
    f32 m_fPayPeriod = 0.2f;
    f32 m_fRewardDelay = 0.5f;
    f32 m_fPayRadius = 2.0f;
    f32 m_fRewardHeight = 1.0f;
    bool m_bLetGoAtEnd = false;
    std::vector<CKSekensLauncherCpnt*> m_ppSekensLaunchers;
    CKExplosionFxData* m_pFinishFx = nullptr;
    u32 m_ui32InstantHeroes = 0; // a bit for each slot: they needn't pull
    CKInputIconFxData* m_pPromptIcon = nullptr;
    CKInputIconFxData* m_pUsedPromptIcon = nullptr;
    CKInputIconFxData* m_pPumpIcon = nullptr;
    CKLocTextAccessor* m_pInteraction = nullptr; // Prompt

private:
    enum class State : u8
    {
        Free,
        Grabbing,
        Hanging,
        LettingGo,
        Selling,
    };
    enum class Pull : u8
    {
        AtRest,
        Pulled,
        BeingPulled,
        Returning,
    };
    struct Swing // along one axis of the frame
    {
        f32 m_fAngle = 0.0f;
        f32 m_fSpeed = 0.0f;
        f32 m_fAcceleration = 0.0f;
    };
    enum Axis : u32
    {
        k_Along,
        k_Across,
        k_AxisCount
    };
    enum Speech : u32
    {
        k_GrabbedSpeech,
        k_PulledSpeech,
        k_NearSpeech,
        k_FinishedSpeech,
        k_ForSaleSpeech,
    };

    bool IsComplete() const { return m_pNode && m_pFrameNode && m_pRopeNode && m_pHandleNode && m_pAnchor; }
    bool Holds() const; // the hero whom it has dealt with last
    bool IsInstant(const CKHeroAccess& a_rHero) const;
    void ResetRuntime();
    void ForgetEffects();
    void ShowAtRest();

    // _Hero.cpp
    void UpdateFree(f32 a_fTime);
    void FindGrab(f32 a_fTime);
    bool CanGrab(const CKHeroAccess& a_rHero) const;
    void BeginGrab(CKHeroAccess& a_rHero);
    void UpdateGrab();
    void TakeModel();
    void GiveModelBack();
    void BeginPull();
    u8 FindHandOver() const;
    void UpdateHang(f32 a_fTime);
    bool HearPlayer(f32 a_fTime);
    void PushSwing();
    void HearPump(f32 a_fTime);
    bool Slide(f32 a_fTime);
    void StartPump();
    f32 GetPumpSpeed(f32 a_fTime);
    void PlayHeroClip(f32 a_fTime);
    void PullDown(f32 a_fTime, f32 a_fSpeed);
    void CompletePull();
    void PullAgain();
    void LetGo();
    void Release(); // all of him, at once
    void UpdateLetGo(f32 a_fTime);
    bool IsTouchedByHero() const;
    const gfx::Clip* GetHeroClip(HeroClip a_eClip) const;
    void Speak(const CKHeroAccess& a_rHero, Speech a_eSpeech) const;

    // _Swing.cpp
    void UpdateSwing(f32 a_fTime);
    void KeepSwinging();
    void KickAtRandom();
    void ReturnPull(f32 a_fTime);
    bool AdvanceBarClip(f32 a_fTime); // false: it is over
    void SetBarClip(BarClip a_eClip, f32 a_fTime);
    f32 GetRopeLength();
    void Oscillate(f32 a_fTime);
    void LayOutRope(f32 a_fLength);
    void TiltHandle(f32 a_fTime);
    void BlockArea(const CKVector3& a_vPoint, f32 a_fRadius, bool a_bOn) const;
    void BlockRestArea() const;
    void MarkSwingArea(bool a_bBlocked) const;

    // _Selling.cpp
    void SetSelling(bool a_bOn);
    void ShowSelling(bool a_bOn) const;
    void Finish();
    void UpdateSelling(f32 a_fTime);
    CKHeroAccess* FindBuyer();
    void TakeUnit();
    void GiveReward();
    void PlaceCounter();

    // What the player sees.
    void TakeCamera();
    void LeaveCamera();
    void UpdateCamera(f32 a_fTime);
    void ShowPrompt(CKInputIconFxData* a_pIcon, const CKHeroAccess& a_rHero);
    void HidePrompt();
    void ShowPumpIcon();
    void HidePumpIcon();
    void HideGauge() const;
    void UpdateGauge() const;
    CKInputBlockSequential* GetPump() const;

    u32 m_ui32UnitsLeft = 0;
    State m_eState = State::Free;
    Pull m_ePull = Pull::AtRest;
    f32 m_fPullProgress = 0.0f; // in seconds of the pull clip
    f32 m_fPullDuration = 1.0f;
    CKHeroAccess* m_pHero = nullptr;
    CKLeftBehind m_LeftBehind;
    CSGBranch* m_pHeroParent = nullptr; // of his model, while it hangs from the handle
    std::array<Swing, k_AxisCount> m_aSwings;
    std::array<f32, 3> m_afTilts = {}; // of the handle, in radians: about `at`, `right`, `up`
    CKVector3 m_vRopeEnd;
    CKVector3 m_vLastPush;
    CKVector3 m_vSlideStart;
    CKVector3 m_vSlideEnd;
    f32 m_fSlideTime = 0.0f;
    f32 m_fStrokeTimer = 0.0f;
    f32 m_fSincePress = 0.0f;
    f32 m_fGrabPause = 0.0f; // until somebody can take hold again
    f32 m_fLetGoTime = 0.0f;
    f32 m_fWobbleTimer = 0.0f;
    f32 m_fCameraTimer = 0.0f;
    f32 m_fPayTimer = 0.0f;
    CKInputIconNodeFx* m_pPrompt = nullptr;
    CKInputIconNodeFx* m_pPumpPrompt = nullptr;
    u8 m_ui8PromptHero = 255;
    bool m_bSliding = false;
    bool m_bFacesBack = false;
    bool m_bHasCamera = false;
    bool m_bStroke = false;
    bool m_bOtherSide = false; // of the stroke
    bool m_bStrokeQueued = false;
    bool m_bFast = false;
    bool m_bPays = false; // the button is held
    bool m_bPaused = false;
};
