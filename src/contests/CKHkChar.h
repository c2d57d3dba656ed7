#pragma once

// A cart in the ride: four ponies, and somebody who stands on it. The track comes along, so carts only move aside. They
// jump over to the other one, ram and shove it, parry its jumps, whip its driver, and fall apart in the end.

#include "contests/CKChariotDriver.h"
#include "contests/CKContestFigure.h"
#include "contests/CKInputRow.h"
#include "core/CKApproach.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKHkMecaBase.h"

class CAnimatedNode;
class CKHkVarnithGameChar;
class CKShadowCpnt;
class CKSoundList;
class CSGHotSpot;
struct CKContestTime;

class CKHkChar : public CKClass<CKHkChar, CKHkMecaBase, 2, 134>
{
public:
    enum Clip : u8 // a column each for the driver, the cart and the ponies
    {
        k_Stand,
        k_Steer, // straight ahead
        k_LeanLeft,
        k_LeanRight,
        k_Jump,
        k_Bumped,
        k_Attack,
        k_Recover,
        k_Whip,
        k_Lash,
        k_Whipped,
        k_ThrownOff,
        k_ClipCount
    };
    enum class Column : u8
    {
        Driver,
        Cart,
        Ponies,
    };
    enum Hit : u8
    {
        k_ByObstacle,
        k_JumpedAt,
        k_Rammed,
        k_Lashed = 4,
        k_ByMissile,
        k_ByShot, // the one that is added to its health
        k_HitCount
    };
    enum Sound : u8
    {
        k_Hooves, // these two as long as it rolls
        k_FirstBump,
        k_Scrape,
        k_SecondBump,
        k_Landing,
        k_Catch,
        k_Crash,
        k_Wheels,
        k_SoundCount
    };
    enum SceneNode : u8
    {
        k_FirstLight, // burn when it is wrecked
        k_FirstStrap = 2,
        k_StrapCount = 12, // three of each pony; the third is its rein
    };
    struct Row // by difficulty
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fDamage = 1.0f; // of what hits it
        f32 m_fDamageAttacking = 0.6f;
        f32 m_fShotDamage = 1.0f;
        CKChariotDriver::Row m_Driver;
    };
    struct Model
    {
        void TransferBody(CKBodyIo& a_rIo);

        CNode* m_pCart = nullptr;
        std::array<CNode*, 2> m_apWheels = {}; // left, right
        CAnimatedNode* m_pFigure = nullptr;    // plays the cart's clips
        CSGHotSpot* m_pPlatform = nullptr;
        std::array<CSGHotSpot*, 2> m_apHubs = {};
        std::array<CSGHotSpot*, 2> m_apLamps = {};
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Deactivate() override;
    bool IsBusy() const override { return m_eState != State::Wrecked; }

    // --- The race calls these
    void Reset(u8 a_ui8Hero); // to the start, whole again, with this one of the twelve
    void Start();
    void Play(const CKContestTime& a_rTime);
    void Stop();
    void Finish() { m_bFinished = true; } // it has won, and drives on
    void TidyUp();
    void Damage(Hit a_eHit);
    void Bump(f32 a_fSide); // where it comes from
    void SetDriven(bool a_bByItself) { m_bDriven = a_bByItself; }
    void Reseat(); // somebody else drives it from now on

    // --- What others want to know
    const CKVector3& GetPoint() const { return m_vPoint; }    // of its ponies
    const CKVector3& GetCartPoint() const { return m_vCart; } // follows them
    CKVector3 GetDriverPoint() const;
    f32 GetSpeedAside() const { return m_Aside.target; }
    f32 GetHealth() const { return m_fHealth; }
    bool IsDriving() const { return m_eState == State::Drives; }
    bool IsJumping() const { return m_eState == State::Jumps; }
    bool IsVaulting() const { return m_eState == State::Vaults; }
    bool IsWrecked() const { return m_eState == State::Wrecked; }
    bool IsWhipping() const { return m_eDriver == Driver::Whips || m_eDriver == Driver::Lashes; }
    bool MayChangeDriver() const; // nothing needs an answer soon
    bool MayCounter() const;      // the rival jumps at it, and is just near enough
    bool HasRoomToJump() const;   // between the two
    const Row& GetRow() const { return m_aRows[m_ui8Difficulty]; }

    // --- From the level's file. Metres, seconds, degrees.
    f32 m_fSteerSpeed = 7.0f;
    f32 m_fSteerRate = 30.0f;
    f32 m_fJumpSpeed = 10.0f;
    f32 m_fJumpRate = 9.0f;   // the lower, the longer the other one has to parry
    f32 m_fStiffness = 90.0f; // of what the cart hangs on
    f32 m_fDamping = 14.0f;
    f32 m_fWheelSpeed = 12.0f; // a sixth of a turn
    f32 m_fRamSpeed = 9.0f;    // of both together
    f32 m_fContactWidth = 3.5f;
    f32 m_fLaneWidth = 3.0f;     // nobody gets closer
    f32 m_fCounterWindow = 8.0f; // across the road
    f32 m_fMostYaw = 12.0f;
    f32 m_fPivotHeight = 0.5f;
    f32 m_fCounterHeight = 1.2f;
    f32 m_fShove = 5.0f; // how fast the other one is pushed away, for each part of the own speed
    f32 m_fRam = 0.9f;
    f32 m_fStrongShove = 9.0f;
    f32 m_fDriveOff = 8.0f;
    f32 m_fWreckSpeed = 12.0f; // at which it falls behind
    f32 m_fWreckedPonies = 9.0f;
    u8 m_ui8Lashes = 3;
    u8 m_ui8Player = 0;
    f32 m_fAttackGlow = 160.0f;
    f32 m_fRamGlow = 255.0f;
    f32 m_fGlowDecay = 1.0f; // 256 of it in a second
    std::array<f32, k_HitCount> m_afDamage = {1.2f, 6.0f, 4.0f, 0.0f, 2.0f, 4.0f, -10.0f};
    f32 m_fShadowScale = 0.0f; // the component has its own
    f32 m_fShoveDecay = 14.0f;
    f32 m_fRamDecay = 14.0f;
    f32 m_fStrongShoveDecay = 18.0f;
    std::array<Row, 3> m_aRows;
    CKHkChar* m_pRival = nullptr;
    CKHkVarnithGameChar* m_pRace = nullptr;
    std::array<CAnimatedNode*, 5> m_apTeam = {}; // the pole, and the ponies
    std::array<CAnimationDictionary*, 12> m_apClips = {};
    std::array<CNode*, 28> m_apSceneNodes = {}; // SceneNode
    std::array<CSGHotSpot*, 42> m_apSpots = {}; // both ends of each strap
    std::array<Model, 6> m_aModels;
    CKSoundList* m_pSounds = nullptr;
    CKShadowCpnt* m_pShadow = nullptr;

private:
    enum class State : u8
    {
        Waits,
        Drives,
        Jumps,
        IsBumped,
        Attacks,
        Recovers,
        Vaults, // over the one who has jumped at it
        Wrecked = 10,
    };
    enum class Driver : u8
    {
        Rides,
        Whips,
        Lashes,
        IsLashed,
    };
    static constexpr u32 k_ui32PonyCount = 4;

    // --- What it does
    void Enter(State a_eState);
    void Listen(const CKContestTime& a_rTime);
    void Obey();
    void Catch();
    void EndAttack();
    void Vault(f32 a_fSeconds);
    void FallBehind(f32 a_fSeconds);
    void Break();

    void MoveAside(const CKContestTime& a_rTime);
    f32 FindWay(f32 a_fX) const; // as far as it gets
    f32 FindEdge(f32 a_fX) const;
    void TouchRival(const CKContestTime& a_rTime);
    void Ram();
    void Shove();
    void FollowPonies(f32 a_fSeconds);

    void BeginWhip();
    void UseWhip(f32 a_fSeconds);
    void FeelLash();
    void EndWhip();

    // --- What is seen and heard
    void ChooseModel(u8 a_ui8Hero);
    void Animate(f32 a_fSeconds);
    u8 PickClip() const;
    u8 PickDriverClip() const;
    void PlaceAll(f32 a_fSeconds);
    void PlaceDriver() const;
    void StretchStraps() const;
    void ShowWhip();
    void ShowGlow(f32 a_fSeconds);
    void PlaySound(Sound a_eSound) const;
    void StopSounds() const;
    CKVector3 GetWheelPoint(f32 a_fSide) const;
    f32 GetRivalSide() const { return m_pRival->m_vPoint.x >= m_vPoint.x ? 1.0f : -1.0f; }

    State m_eState = State::Waits;
    Driver m_eDriver = Driver::Rides;
    CKChariotDriver m_Computer{*this};
    bool m_bDriven = false; // by the computer
    bool m_bFinished = false;
    u8 m_ui8Difficulty = 0;
    f32 m_fHealth = 100.0f;
    f32 m_fTime = 0.0f; // since the start

    std::array<CKInputRow, CKChariotInput::k_ButtonCount> m_aButtons;
    CKChariotInput m_Input;
    std::array<bool, 4> m_abHeldSigns = {};
    f32 m_fCatchPause = 0.0f; // after a mistake

    std::array<CKVector3, 5> m_avTeam = {}; // from its node, as the level has them
    CKVector3 m_vPoint;
    CKVector3 m_vCart;
    f32 m_fCartSpeed = 0.0f; // aside
    CKApproach m_Aside;
    CKApproach m_Push;      // by the other one
    f32 m_fSinceRam = 0.0f; // that has hurt it
    f32 m_fSinceBump = 0.0f;
    bool m_bRammed = false; // since they came together
    bool m_bScrapes = false;
    f32 m_fBumpSide = 0.0f;

    f32 m_fVaultSide = 1.0f;
    f32 m_fVault = 0.0f; // degrees
    f32 m_fVaultEnd = 0.0f;
    CKVector3 m_vVaultPivot;
    CKVector3 m_vVaultStart; // from there

    f32 m_fWhipTime = 0.0f;
    u8 m_ui8LashesUsed = 0;
    bool m_bLashLands = false; // it hasn't yet

    const Model* m_pModel = nullptr;
    CKContestFigure m_Cart;
    CKContestFigure m_Pole;
    std::array<CKContestFigure, k_ui32PonyCount> m_aPonies;
    u8 m_ui8Clip = k_ClipCount;
    u8 m_ui8DriverClip = k_ClipCount;
    f32 m_fWheels = 0.0f; // how far they have turned
    f32 m_fGlow = 0.0f;
    f32 m_fLeastGlow = 0.0f;
    f32 m_fShownGlow = 0.0f;
    bool m_bThrownOff = false;
    CKShadowCasterInfo m_Shadow;
};
