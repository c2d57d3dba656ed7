#pragma once

// A block so heavy that a whole team has to push it, such as a cart that is stuck. It goes along the world's axes, one
// cell at a time, and may topple over an edge.
//
// Each of its sides has as many places to push from as a team has heroes. A player takes one, friends take the others.
// It moves when all of them are taken, and every player who has one pushes.

#include "core/CKStateSwitch.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "mechanisms/push/CKHeroReach.h"

#include <array>
#include <vector>

class CAnimationDictionary;
class CCollisionMeshBase;
class CKBoundingVolumeBase;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKQuakeCameraLauncher;
class CKSekensLauncherCpnt;
class CKSoundList;
class CKVibrationData;
class CParticlesNodeFx;
class CSGHotSpot;

class CKHkPushObstacle : public CKClass<CKHkPushObstacle, CKHkMecaBase, 2, 33>
{
public:
    static constexpr u8 k_ui8NoSide = 255;
    enum State : u8
    {
        k_Arrives, // with a clip of its own
        k_Waits,
        k_Moves,
        k_Strains,
        k_Topples,
        k_StateCount
    };
    enum Situation : u8 // how it begins
    {
        k_ToArrive = 1 << 0, // once somebody sends for it
        k_Toppled = 1 << 1,
        k_FirstSide = 1 << 2, // may be pushed; the other three follow
    };
    enum Option : u8
    {
        k_SwitchesFreely = 1 << 0,   // players may change heroes while they push
        k_SolidWhenToppled = 1 << 1, // by its body's volume, while it topples; nobody stops it
        k_ShakesView = 1 << 2,       // when it has toppled
        k_KeepsTeam = 1 << 3,        // until it stands still
        k_NoDust = 1 << 4,
        k_NoTrail = 1 << 5,
    };
    enum Message : u16
    {
        k_MsgArrive = 0x996,
        k_MsgAllowSide0 = 0x997, // these four with a number, 0 or 1
        k_MsgAllowSide2 = 0x998,
        k_MsgAllowSide1 = 0x999,
        k_MsgAllowSide3 = 0x99A,
        k_MsgBeginUndone = 0x99B,
        k_MsgBeginDone = 0x99C,
        k_MsgHalt = 0x99D, // at the next cell
        k_MsgGoOn = 0x99E,
        k_MsgHide = 0x99F,
        k_MsgShow = 0x9A0,
    };
    enum Condition : u32
    {
        k_CellsToX = 162, // from where it began
        k_CellsToZ,
        k_IsWaiting,
        k_IsLocked,
        k_IsOut, // it has toppled, or isn't there yet
        k_HasTeam,
        k_HasHero, // of slot 0, 1 and 2
    };
    enum Event : u32
    {
        k_ArrivedEvent,
        k_FromXEvent, // it goes there, by a cell
        k_ToXEvent,
        k_FromZEvent,
        k_ToZEvent,
        k_TopplesEvent,
        k_ToppledEvent,
        k_ReadyEvent, // everybody is in his place
        k_LeftEvent,
        k_LetGoEvent, // by a player
        k_StrainsEvent,
        k_EventCount
    };
    enum Sound : u32
    {
        k_ArriveSound,
        k_MoveSound,
        k_ToppleSound,
        k_StrainSound,
    };
    enum BodyClip : u32
    {
        k_RestClip,
        k_ArriveClip,
        k_ToppleClip,
    };
    enum HeroClip : u32
    {
        k_PushClip,
        k_BraceClip,
        k_FallClip,
        k_HeroClipCount
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void Notify(u32 a_ui32Kind) override { m_bDone = false; }
    void SetEnabled(bool a_bDone) override { m_bDone = a_bDone; }
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void OnHold() override { ReleaseTeam(); }
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;

    i32 GetCellX() const { return m_i8CellX; }
    i32 GetCellZ() const { return m_i8CellZ; }
    bool IsWaiting() const { return GetState() == k_Waits; }
    bool IsLocked() const { return false; } // nobody ever does
    bool IsOut() const { return GetState() >= k_Topples; }
    bool HasTeam() const { return !m_aTeam.empty(); }
    template <u32 Slot>
    bool HasHero() const
    {
        return HasHeroOf(Slot);
    }
    u8 GetState() const { return m_StateSwitch.m_ui8Current; }

    // --- From the level's file. Lists by hero are as long as a team.
    std::array<CKEventList, k_EventCount> m_aEvents;
    CCollisionMeshBase* m_pUpperMesh = nullptr;
    CCollisionMeshBase* m_pMainMesh = nullptr;
    CCollisionMeshBase* m_pFallenMesh = nullptr;
    CKBoundingVolumeBase* m_pBodyVolume = nullptr;
    CKBoundingVolumeBase* m_pPushVolume = nullptr; // keeps others from a team of two
    f32 m_fPushVolumeHeight = 1.6f;
    std::vector<CAnimationDictionary*> m_apHeroClips; // by slot
    CAnimationDictionary* m_pBodyClips = nullptr;
    CAnimationDictionary* m_pFallenClips = nullptr; // its first clip plays while it lies there
    CKSoundList* m_pSounds = nullptr;
    CNode* m_pStandingNode = nullptr;
    CNode* m_pFallenNode = nullptr;                     // without it, it never topples
    CNode* m_pAnchorNode = nullptr;                     // goes with it; the places hang from it
    CNode* m_pMarkerNode = nullptr;                     // lies where it goes
    std::array<std::vector<CSGHotSpot*>, 4> m_aapSpots; // by side; they look at the block
    CParticlesNodeFx* m_pTrailFx = nullptr;
    CParticlesNodeFx* m_pFallDustFx = nullptr;
    CParticlesNodeFx* m_pStrainDustFx = nullptr;
    CKFxDataBase* m_pImpactFxData = nullptr;
    CKQuakeCameraLauncher* m_pQuakeLauncher = nullptr;
    f32 m_fFallSpread = 1.0f;
    u8 m_ui8SizeX = 2; // in cells, along its right
    u8 m_ui8SizeZ = 3;
    f32 m_fGrabReach = 2.5f;
    f32 m_fHeight = 3.0f;
    f32 m_fGroundTolerance = 0.2f;
    f32 m_fTakePositionTime = 4.0f;
    CKVector3 m_v3BodyExtents = {1.0f, 1.0f, 1.0f};
    u8 m_ui8FallSizeX = 2;
    u8 m_ui8FallSizeZ = 3;
    i8 m_i8FallOffsetX = 0;
    i8 m_i8FallOffsetZ = 0;
    u8 m_ui8StickThreshold = 100;
    f32 m_fStrainTime = 1.2f;
    f32 m_fArrivalImpactTime = 0.0f;
    f32 m_fSightRange = 0.0f; // above 0: only a block that is seen can be taken hold of
    f32 m_fToppleImpactTime = 0.0f;
    u8 m_ui8WhenUndone = k_FirstSide * 15; // Situation, by the game's progress
    u8 m_ui8WhenDone = 0;
    i8 m_i8DoneX = 0; // the cell where it stands then
    i8 m_i8DoneZ = 0;
    u8 m_ui8Options = 0;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr; // by hero: somebody is missing
    CKVibrationData* m_pRumble = nullptr;
    CKInputIconFxData* m_pIconData = nullptr;
    CKLocTextAccessor* m_pPromptSet = nullptr;

private:
    using Handler = CKStateSwitch<CKHkPushObstacle>::Handler;
    struct Pusher
    {
        CKHeroAccess* m_pHero = nullptr;
        u8 m_ui8Spot = 0;
        bool m_bWalks = true;
        bool m_bReady = false;
        CKHeroReach m_Reach = {};
    };
    // What the team's players want, and whether it can be.
    enum class Effort : u8
    {
        None,
        Push,
        Strain,
        Topple,
    };
    class Gone; // while it lives, queries don't see the block

    u8 StateArrives(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateWaits(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateMoves(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateStrains(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 StateTopples(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    // --- Its place
    void BeginAnew();
    void ShowAs(bool a_bFallen, bool a_bSolid);
    CKVector3 GetPlace(i8 a_i8CellX, i8 a_i8CellZ) const;
    void Place(const CKVector3& a_vPlace);
    CKVector3 GetHalfSize() const; // along the world's axes
    CKBox GetFallenBox() const;
    void HoldCells(const CKBox& a_rBox); // and no others any more
    void HoldCells();                    // where it is or comes from, and its team
    void FreeCells();
    bool FindGround(CKVector3& a_rvPoint) const;
    bool CanStep() const;
    bool IsAtEdge() const;
    void MakeRoom(const CKBox& a_rBox, const CKVector3& a_vWay, bool a_bCrushes);
    void CrushWhomItTouches();
    void Crush(const CKHeroAccess& a_rHero);
    void PlayBodyClip(BodyClip a_eClip);
    f32 GetBodyClipTime(BodyClip a_eClip) const;
    void BeginStep(f32 a_fProgress);
    void Impact();

    // --- Its team
    bool HasHeroOf(u32 a_ui32Slot) const;
    bool IsInTeam(const CKHeroAccess& a_rHero) const;
    u8 FindSide(const CKHeroAccess& a_rHero) const;
    CKMatrix GetSpot(u8 a_ui8Side, u32 a_ui32Spot) const;
    u32 CountSpots(u8 a_ui8Side) const;
    CKVector3 GetWay() const; // that it is pushed; one of the world's axes
    void OfferToHeroes();
    void HideIcon();
    void Grab(CKHeroAccess& a_rHero);
    bool Take(CKHeroAccess& a_rHero);
    void CallFriends();
    void AskForFriend();
    void TakePlaces(f32 a_fSeconds);
    void MoveTeam(f32 a_fSeconds, f32 a_fClipSeconds);
    void PlayHeroClip(const Pusher& a_rPusher, HeroClip a_eClip) const;
    void PlayTeamClip(HeroClip a_eClip) const;
    bool IsTeamComplete() const;
    Effort Judge() const;
    void ReleaseTeam();
    void DropPusher(std::size_t a_Pusher);

    CKStateSwitch<CKHkPushObstacle> m_StateSwitch{*this, k_aStates};
    static const Handler k_aStates[k_StateCount];

    bool m_bDone = false; // by the game's progress
    bool m_bHidden = false;
    bool m_bHalted = false;
    u8 m_ui8Sides = 0; // that may be pushed, a bit for each
    CKVector3 m_v3Start;
    i8 m_i8CellX = 0;
    i8 m_i8CellZ = 0;
    CKVector3 m_vFrom; // of the present step
    CKVector3 m_vWay;  // the last one
    f32 m_fProgress = 0.0f;
    bool m_bSteps = false;
    bool m_bChained = false; // it has come from another step
    f32 m_fStateTime = 0.0f;
    bool m_bImpact = false;
    CKBox m_HeldCells;
    bool m_bHoldsCells = false;

    std::vector<Pusher> m_aTeam;
    u8 m_ui8Side = k_ui8NoSide;
    bool m_bReady = false;
    f32 m_fJoinDelay = 0.0f;
    CKHeroAccess* m_pPending = nullptr; // comes to another side
    CKInputIconNodeFx* m_pIcon = nullptr;
};
