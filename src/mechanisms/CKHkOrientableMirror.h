#pragma once

// A mirror on a pivot. Whoever takes its crank turns the light with the stick, until he presses the button again.
//
// The stick turns it as it turns a view, or, where the puzzle has no free aim, it says how far the mirror stands from
// its middle; then the mirror comes round to what its light has met, and stays on it.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/HeldHeroes.h"

class CAnimationDictionary;
class CKCameraSector;
class CKFxBase;
class CKFxDataBase;
class CKHeroAccess;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKSekensLauncherCpnt;
namespace gfx
{
struct Clip;
}

class CKHkOrientableMirror : public CKClass<CKHkOrientableMirror, CKHkLightBase, 2, 8>
{
public:
    enum Message : u16
    {
        k_MsgLetGo = 0x99A,
    };
    enum Condition : u32
    {
        k_IsTurned = 161,
        k_TurningHero = 163, // his slot, or -1
    };
    enum HeroClip : u32
    {
        k_GrabClip,
        k_LetGoClip,
        k_HoldClip,
        k_PanClip,
        k_TiltClip,
    };

    CKHkOrientableMirror();
    void TransferBody(CKBodyIo& a_rIo) override;
    void UnloadMecaData() override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bDone) override;

    bool IsTurned() const { return m_pHero; }
    i32 GetTurningHero() const;
    f32 GetPan() const { return m_Pan.m_Angle.current; }
    f32 GetTilt() const { return m_Tilt.m_Angle.current; }

    // --- From the level's file. Angles are in degrees; the ranges are centred on 0.
    CKHkLightRay* m_pRay = nullptr;
    CNode* m_pLitNode = nullptr;
    CNode* m_pTiltNode = nullptr; // hangs from the next one
    CNode* m_pPanNode = nullptr;
    CNode* m_pPanCrankNode = nullptr;
    CNode* m_pTiltCrankNode = nullptr;
    CNode* m_pLitNode2 = nullptr;
    CSGHotSpot* m_pStandHotSpot = nullptr;     // he walks there, and steps down there
    std::vector<CSGHotSpot*> m_ppGrabHotSpots; // he hops onto it. By slot, like the clips
    CSGHotSpot* m_pPanCrankHotSpot = nullptr;
    CSGHotSpot* m_pTiltCrankHotSpot = nullptr;
    CKBoundingVolumeBase* m_pVolume1 = nullptr;
    CKBoundingVolumeBase* m_pVolume2 = nullptr;
    f32 m_fUseRadius = 1.4f;
    f32 m_fMaxTurnSpeed = 60.0f;
    f32 m_fTiltRange = 60.0f;
    f32 m_fPanRange = 160.0f;
    CKCameraSector* m_pCameraSector = nullptr; // its cameras look where the light goes
    f32 m_fCameraReach = 10.0f;
    CKSoundList* m_pSounds = nullptr;
    CKEventList m_AlignedEvents;
    CKEventList m_LostEvents;
    CKEventList m_GrabEvents;
    CKEventList m_ReleaseEvents;
    std::vector<CAnimationDictionary*> m_ppHeroAnims;
    f32 m_fBlockSize = 2.0f;
    f32 m_fRetargetThreshold = 0.0f;
    f32 m_fReturnSpeedLimit = 0.0f;
    f32 m_fTurnAccel = 0.0f;
    f32 m_fTurnBrake = 0.0f;
    f32 m_fReservedValue = 0.0f;
    u8 m_ui8DeadZone = 40;
    f32 m_fMinStickSpeed = 8.0f;
    f32 m_fMaxStickSpeed = 60.0f;
    f32 m_fSnapHoldTime = 0.0f;
    CKFxDataBase* m_pLitFxData1 = nullptr;
    CKFxDataBase* m_pLitFxData2 = nullptr;
    CNode* m_pFlareNode = nullptr;
    f32 m_fGlowPeriod = 1.0f;
    std::vector<CKGlowKey> m_pGlowKeys;
    CKLocTextAccessor* m_pPrompts = nullptr; // take it; let go
    f32 m_fMarkerReach = 30.0f;
    f32 m_fMarkerBackOff = 0.2f;
    bool m_bResetOnRelease = false;
    f32 m_fEnabledTilt = 0.0f;
    f32 m_fEnabledPan = 0.0f;
    CKInputIconFxData* m_pIconFxData = nullptr;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr;

private:
    enum State : u8
    {
        k_Idle,
        k_Approach,
        k_Grab,
        k_Release,
        k_Operate,
    };
    using Handler = CKStateSwitch<CKHkOrientableMirror>::Handler;
    static const Handler k_aStates[5];

    u8 StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateApproach(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateRelease(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateOperate(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    struct Axis
    {
        void Set(f32 a_fAngle) { *this = {{a_fAngle, 0.0f, a_fAngle}}; }
        bool HasArrived() const { return m_Angle.current == m_Angle.target; }

        CKApproach m_Angle;
        f32 m_fRamp = 0.0f; // with inertia: the speed it has gained; below 0, on its way back to the middle
    };
    struct Angles
    {
        f32 m_fPan = 0.0f;
        f32 m_fTilt = 0.0f;
    };

    i32 TakeLight(const CKLightContact& a_rContact);
    void LoseLight();
    void TakeLanding(const CKVector3* a_pPoint);
    void ShowLight(bool a_bOn);
    void StartLitEffects();
    void StopLitEffects();
    void UpdateGlow(f32 a_fSeconds);
    void UpdateEndMarker();
    void FollowWithCamera(f32 a_fSeconds);
    void BlockCells(bool a_bOn);

    void TakeHero(CKHeroAccess& a_rHero);
    void ReleaseHero();
    void PutDown();
    bool CanTurn(const CKHeroAccess& a_rHero) const; // it has a place for him
    CSGHotSpot& GetGrabHotSpot() const;              // of who turns it
    void HopOn();
    void StepDown();
    void FindStandGround();
    const gfx::Clip* GetHeroClip(HeroClip a_eClip) const;
    void PlayHeroClip(HeroClip a_eClip);
    void OfferToHeroes();
    void ShowUseIcon(const CKHeroAccess* a_pWho);
    void SetCamera(bool a_bOn);

    bool IsAimFree() const;
    void ReadTurnInput(f32 a_fSeconds);
    void AimFreely(f32 a_fSeconds);
    Angles ReadWantedAngles() const;
    bool IsSnapHeld(const Angles& a_rWanted);
    void AnimateCrank(f32 a_fSeconds);
    void UpdateTurning(f32 a_fSeconds);
    f32 GainSpeed(Axis& a_rAxis, f32 a_fSeconds) const;
    void PlaceNodes();
    CKMatrix FindMirrorPlace(const Angles& a_rAngles) const;
    Angles FindAnglesTo(const CKVector3& a_vPoint) const;

    CKStateSwitch<CKHkOrientableMirror> m_StateSwitch{*this, k_aStates};
    CKHkLightBase* m_pSource = nullptr;
    CKHeroAccess* m_pHero = nullptr;
    CKLeftBehind m_LeftBehind;
    Axis m_Pan;
    Axis m_Tilt;
    f32 m_fLastInputTime = 0.0f;
    CKMatrix m_PanRest;
    CKMatrix m_TiltRest;
    CKVector3 m_vBlockedPos;     // the middle of the cells that it has closed
    bool m_bSnapPending = false; // it comes round to what its light has met
    bool m_bAligned = false;
    bool m_bHopping = false;
    bool m_bCrankBackwards = false;
    f32 m_fGroundOffset = 0.0f; // of the ground where he steps down
    f32 m_fGlowTime = 0.0f;
    CKFxBase* m_apLitFx[2] = {};
    CKInputIconNodeFx* m_pIconFx = nullptr;
};
