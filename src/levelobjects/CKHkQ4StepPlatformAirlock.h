#pragma once

// Two pans of a balance. When the heroes stand on the upper one together, its light goes on: whoever lands a dive with
// the others while it shines pushes the pan down by a step, and the other one up.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "render/curves/CKKeyArray.h"

#include <array>
#include <vector>

class CCollisionMeshBase;
class CKHeroAccess;
class CKSekensLauncherCpnt;
class CKSoundList;
class CNode;

class CKHkQ4StepPlatformAirlock : public CKClass<CKHkQ4StepPlatformAirlock, CKHkMecaBase, 2, 118>
{
public:
    enum Message : u16
    {
        k_MsgSinkB = 0x996,
        k_MsgSinkA = 0x997,
        k_MsgRaiseBoth = 0x998, // from now on they move each for itself
        k_MsgHalt = 0x999,
        k_MsgIgnoreHeroes = 0x99B,
    };
    enum Condition : u32
    {
        k_StepOfA = 160,
        k_StepOfB = 161,
        k_IsADown = 162,
        k_IsBDown = 163,
    };
    enum Sound : u32
    {
        k_MovingSound, // a loop
        k_StopSound,
        k_BounceSound,
        k_LitSound,
        k_BlinkSound,
    };
    enum Hint : u32
    {
        k_TooEarlyHint, // or too late: without the light
        k_ReadyHint,
    };
    enum class Mode : u8
    {
        Waiting,
        Gathering,
        Stomping,
    };
    static constexpr u32 k_PanCount = 2, k_MostHeroes = 12;
    using EventsByPan = std::array<CKEventList, k_PanCount>;

    void TransferBody(CKBodyIo& a_rIo) override;
    void UnloadMecaData() override { m_Bounce.m_aKeys.clear(); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnHold() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bEnabled) override;
    u32 GetKeyCount() const override { return k_PanCount; }
    const CKBaseObject* GetKeyAt(u32 a_ui32Index) const override;

    Mode GetMode() const { return m_eMode; }
    i32 GetStepOfA() const { return m_aPans[0].m_i32Step; }
    i32 GetStepOfB() const { return m_aPans[1].m_i32Step; }
    bool IsADown() const { return IsDown(0); }
    bool IsBDown() const { return IsDown(1); }
    bool IsLit() const { return m_eSignal == Signal::Lit; }
    bool WaitsForOthers() const { return m_eMode == Mode::Stomping && m_ui32Divers != 0; } // one has dived

    // --- From the level's file. Metres and seconds.
    CKSoundList* m_pSounds = nullptr;
    std::array<CNode*, k_PanCount> m_apNodes = {}; // where they rest when they are up
    CNode* m_pSignal = nullptr;
    std::array<CCollisionMeshBase*, k_PanCount> m_apGrounds = {};
    i32 m_i32Steps = 3;
    bool m_bBounceOnRise = true;
    bool m_bBounceOnSink = true;
    bool m_bBounceOnLeave = true;
    bool m_bBounceOnArrive = true;
    bool m_bDisabledAUp = true; // otherwise B is
    bool m_bEnabledAUp = false;
    u8 m_ui8HeroesNeeded = 2;
    f32 m_fAccel = 1.5f;
    f32 m_fMaxSpeed = 1.0f;
    f32 m_fFullDepth = 2.4f;
    f32 m_fSyncWindow = 0.5f; // for the dives of all, after the first
    f32 m_fSignalDelay = 1.5f;
    f32 m_fSignalTime = 3.0f;
    f32 m_fFadeTime = 0.2f;
    f32 m_fBlinkTime = 0.4f;
    f32 m_fBlinkGap = 0.2f;
    CKKeyArray m_Bounce = {
        {{0.0f, 0.0f}, {0.08f, -0.08f}, {0.2f, 0.05f}, {0.35f, -0.02f}, {0.5f, 0.0f}}}; // time, height
    EventsByPan m_aFullDepthEvents;
    EventsByPan m_aSinkEvents;
    EventsByPan m_aStepEvents;
    EventsByPan m_aLastStepEvents; // one is left
    CKEventList m_NoSignalEvents;  // they have dived in the dark
    CKSekensLauncherCpnt* m_pHints = nullptr;

private:
    enum class Way : u8
    {
        None,
        Up,
        Down,
    };
    enum class Signal : u8
    {
        Off,
        Blinking, // twice, as a warning
        Lit,
    };
    struct Pan
    {
        CKVector3 m_vRest;
        f32 m_fDepth = 0.0f;
        f32 m_fTarget = 0.0f;
        i32 m_i32Step = 0;
        Way m_eWay = Way::None;
        u8 m_ui8Heroes = 0;
        bool m_bBounces = false;
        f32 m_fBounceClock = 0.0f;
        f32 m_fBounce = 0.0f;
    };
    // What the lift has told a hero, or waits for.
    struct Part
    {
        bool m_bPlaced = false;
        bool m_bArrived = false;
        bool m_bJumps = false;
        bool m_bDives = false;
    };
    static constexpr i8 k_i8NoPan = -1;

    bool IsComplete() const;
    bool IsDown(u32 a_ui32Pan) const { return m_aPans[a_ui32Pan].m_i32Step == m_i32Steps; }
    bool IsMoving() const { return m_aPans[0].m_eWay != Way::None || m_aPans[1].m_eWay != Way::None; }
    f32 GetDepth(i32 a_i32Step) const; // after so many steps
    void Reset();
    void SetUpper(u32 a_ui32Pan);
    void PlaceNodes();

    // The pans.
    void SendDown(u32 a_ui32Pan);
    void SendUp(u32 a_ui32Pan);
    void MovePans(f32 a_fSeconds);
    void MovePan(u32 a_ui32Pan, f32 a_fWay);
    void Arrive(u32 a_ui32Pan);
    void PushDown(u32 a_ui32Pan);
    void Bounce(u32 a_ui32Pan);
    void UpdateBounces(f32 a_fSeconds);

    // The light.
    void StartSignal(u32 a_ui32Pan);
    void StopSignal();
    void Say(Hint a_eHint) const;
    void UpdateSignal(f32 a_fSeconds);
    void Blink(f32 a_fBefore);

    // _Heroes.cpp
    void Wait();
    void Gather();
    void Stomp(f32 a_fSeconds);
    void CallFriends();
    void PlaceFriend();
    void LetFriendsGo();
    void LetGo(CKHeroAccess& a_rHero);
    bool Holds(const CKHeroAccess& a_rHero) const;
    bool IsOnPan(const CKHeroAccess& a_rHero) const; // or was when he jumped
    i8 FindPan(const CKHeroAccess& a_rHero, bool a_bStanding) const;
    i8 CountHeroes(bool a_bStanding, std::array<u8, k_PanCount>& a_raui8Counts);
    void NoteHeroes(const std::array<u8, k_PanCount>& a_raui8Counts, bool a_bBounceOnArrive, bool a_bBounceOnLeave);
    bool WalkFriends(); // true: somebody is still on his way
    void CopyJump();
    void CopyDive();
    void CountDives(f32 a_fSeconds);
    Part& GetPart(const CKHeroAccess& a_rHero);

    std::array<Pan, k_PanCount> m_aPans;
    std::array<Part, k_MostHeroes> m_aParts; // by slot
    Mode m_eMode = Mode::Waiting;
    bool m_bLinked = true;
    bool m_bHeedsHeroes = true;
    f32 m_fSpeed = 0.0f;    // of both
    i8 m_i8Pan = k_i8NoPan; // on which the driver stands
    CKHeroAccess* m_pDriver = nullptr;
    u32 m_ui32Divers = 0; // who have landed together: a bit for each slot
    f32 m_fSyncTime = 0.0f;
    Signal m_eSignal = Signal::Off;
    f32 m_fSignalClock = 0.0f;
};
