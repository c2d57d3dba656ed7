#pragma once

// Carries meshes, and whoever stands on them, along a path: a lift, a ferry, a block that rises. It may float, turn
// with its path and tilt under the heroes' weight.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CCollisionMeshBase;
class CKHeroAccess;
class CKSoundList;
class CKSplineBase;

class CKHkPlatform : public CKClass<CKHkPlatform, CKHkMecaBase, 2, 233>
{
public:
    enum PlatformFlag : u32
    {
        k_FollowsGround = 1 << 3,
        k_TurnsAlongPath = 1 << 4,
        k_TiltsAboutB = 1 << 5, // by the weight along axis A
        k_TiltsAboutA = 1 << 6,
        k_HoldsFollowers = 1 << 7, // on it, until they can walk off to the player
        k_HasPath = 1 << 8,        // else it goes straight
        k_BlocksCells = 1 << 9,    // those below it; set by the four after it
        k_BlocksAtFirst = 1 << 13,
        k_BlocksAllNodes = 1 << 17,
        k_BlocksWhenOn = 1 << 18,
        k_OnlyPlayersTilt = 1 << 19,
        k_Pitches = 1 << 20, // turning along its path
        k_OwnAxes = 1 << 21, // A and B are the node's at and right axes, else those of the world
    };
    enum class Mode : u8
    {
        Stopped,
        Loop, // at the end it begins again
        BackAndForth,
        ToEnd,
        ToStart,
        ThereAndBack, // once
    };
    enum Message : u16
    {
        k_MsgBeginAnew = 0x996,
        k_MsgPlaceAtStart = 0x997,
        k_MsgPlaceAtEnd = 0x998,
        k_MsgPlaceAsAtFirst = 0x999,
        k_MsgHalt = 0x99A,
        k_MsgGo = 0x99B, // as at first
        k_MsgLoop = 0x99C,
        k_MsgBackAndForth = 0x99D,
        k_MsgToEnd = 0x99E,
        k_MsgToStart = 0x99F,
        k_MsgThereAndBack = 0x9A0,
        k_MsgBlockCells = 0x9A1,
        k_MsgFreeCells = 0x9A2,
        k_MsgToOtherEnd = 0x9A3,
    };
    enum Condition : u32
    {
        k_IsAtStart = 350,
        k_IsAtEnd,
        k_IsUnderWay,
        k_GoesForward,
        k_GoesBackward,
    };

    CKHkPlatform() { m_ui32Priority = 0xFFFFFFFF; } // before whatever stands on it
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;

    // What it does at first, and once the game's progress has switched it on.
    void SetModes(Mode a_eAtFirst, Mode a_eWhenOn);

    bool IsAtStart() const { return m_fDistance <= 0.0f; }
    bool IsAtEnd() const { return m_fDistance >= m_fLength; }
    bool IsUnderWay() const { return !IsAtStart() && !IsAtEnd() && m_eMode != Mode::Stopped; }
    bool GoesForward() const { return IsUnderWay() && !m_bBackward; }
    bool GoesBackward() const { return IsUnderWay() && m_bBackward; }

    std::vector<CCollisionMeshBase*> m_apMeshes; // that follow the node; one stands on the first
    CKSplineBase* m_pPath = nullptr;
    CKVector3 m_vStart;  // of the straight way
    CKVector3 m_vTravel; // from there to its end
    CKVector3 m_vOffset; // from the way to the node
    f32 m_fLength = 0.0f;
    f32 m_fStartFraction = 0.0f; // of the length: where it is at first
    f32 m_fEnabledFraction = 1.0f;
    f32 m_fForwardSpeed = 2.0f;
    f32 m_fBackwardSpeed = 2.0f;
    f32 m_fAccelDistance = 1.0f; // near either end it is slower
    f32 m_fBrakeDistance = 1.0f;
    f32 m_fEndPause = 2.0f;
    CKQuaternion m_qBaseOrientation;
    f32 m_fTurnRate = 3.0f;
    f32 m_fTiltFactorA = 6.0f; // degrees for one hero a unit away from its middle
    f32 m_fTiltFactorB = 6.0f;
    f32 m_fTiltLimitA = 12.0f;
    f32 m_fTiltLimitB = 12.0f;
    f32 m_fTiltRate = 3.0f;
    f32 m_fMaxWalkTilt = 40.0f;  // from there on, one slides off
    f32 m_fReservedValue = 0.0f; // kept from the file
    f32 m_fBlockHalfLength = 0.0f;
    f32 m_fBlockHalfWidth = 0.0f;
    CKSoundList* m_pSounds = nullptr; // it starts; it moves; it stops; it creaks
    f32 m_fSoundSetting = 1.0f;       // their pitch
    CKEventList m_EndEvents;
    CKEventList m_StartEvents;

private:
    enum Sound : u32
    {
        k_Starts,
        k_Moves,
        k_Stops,
        k_Creaks,
    };

    Mode GetModeAt(u32 a_ui32Shift) const { return Mode(m_ui32Flags >> a_ui32Shift & 7); }
    void ResetMotion();
    void GoOn(Mode a_eMode, bool a_bBackward = false);
    void Halt();
    void Settle();

    void Travel(f32 a_fSeconds);
    f32 GetRamp() const;
    void OnStart();
    void OnEnd();
    void PlaceAt(f32 a_fDistance);
    CKVector3 PlaceOnWay();
    void Float();
    CKQuaternion GetOrientationAlong(const CKVector3& a_vWay) const;

    bool Tilts() const { return m_ui32Flags & (k_TiltsAboutA | k_TiltsAboutB); }
    CKQuaternion Weigh() const;
    void Tilt(f32 a_fSeconds);
    void CarryFollowers(f32 a_fSeconds);
    void Free(CKHeroAccess& a_rFollower);
    void PoseNode();
    void PlaceMeshes();
    void BlockCells(bool a_bOn);

    void Play(u32 a_ui32Sound);
    void PlayLoop(u32 a_ui32Sound, bool a_bOn);
    void PlayStart();
    void PlayStop();

    Mode m_eMode = Mode::Stopped;
    bool m_bBackward = false;
    f32 m_fDistance = 0.0f;
    f32 m_fWaitTime = 0.0f;
    CKVector3 m_vPosition;
    CKQuaternion m_qOrientation;
    CKQuaternion m_qTilt;
    f32 m_fAskTime = 0.0f;    // until it looks again whether followers can get off
    u32 m_ui32HeldHeroes = 0; // on it: a bit for each slot
    bool m_bCellsBlocked = false;
    CKBox m_Blocked;
    u16 m_ui16BlockedNode = 0;
};
