#pragma once

// A bridge of segments that slide out one after the other, each from below the one before it, and in again. Each has
// parts that open when it is out; the last one rises at the end. Whoever follows and stands on it when it goes in is
// walked to its near end.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <vector>

class CCollisionMeshBase;
class CKHeroAccess;
class CKPFGraphElement;
class CKSoundList;

class CKHkBridgeBase : public CKClass<CKHkBridgeBase, CKHkMecaBase, 2, 39>
{
public:
    enum Message : u16
    {
        k_MsgExtend = 0x996,
        k_MsgRetract = 0x997,
        k_MsgToggle = 0x998,
        k_MsgExtendOne = 0x999, // segment
    };
    static constexpr u32 k_ui32IsExtended = 156; // for scripts
    enum State : u8
    {
        k_Retracted,
        k_Extending,
        k_Extended,
        k_Unfolding, // a segment's parts
        k_Raising,   // the last segment
        k_Lowering,
        k_Folding,
        k_Retracting,
        k_Paused,
    };
    enum PathLink : u32
    {
        k_NearEnd = 1, // stays open until the bridge is in; the others are at the far end
        k_PathLinkCount = 4,
    };
    struct Segment
    {
        void TransferBody(CKBodyIo& a_rIo);

        CCollisionMeshBase* m_pMesh = nullptr;     // to walk on
        CNode* m_pNode = nullptr;                  // hangs from the one before
        CCollisionMeshBase* m_pSideMesh = nullptr; // once it is out
    };
    struct Part
    {
        void TransferBody(CKBodyIo& a_rIo);

        CCollisionMeshBase* m_pMesh = nullptr;
        CNode* m_pNode = nullptr;
    };

    CKHkBridgeBase();

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    i32 ApplyState(const CKStateRecord& a_rState) override; // 0: it begins extended
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;

    bool IsExtended() const { return GetState() == k_Extended; }
    State GetState() const { return State(m_States.m_ui8Current); }
    bool IsBridgePart(const CCollisionMeshBase* a_pMesh) const;

    // --- From the level's file
    std::vector<Segment> m_aSegments;
    f32 m_fSegmentLength = 1.6f;
    f32 m_fLiftLow = -0.15f;
    f32 m_fLiftHigh = 0.0f;
    f32 m_fSlideSpeed = 2.5f;
    f32 m_fSlideAcceleration = 8.0f;
    std::vector<Part> m_aParts;
    CKSoundList* m_pSounds = nullptr; // parts, a segment that slides, the last one that rises
    CKEventList m_evExtended;
    std::array<CKEventList, 2> m_aUnusedEvents;
    bool m_bLockWhenStarted = false; // from its first segment on, it obeys nobody until the level restarts
    bool m_bLocked = false;
    f32 m_fLiftSpeed = 0.5f;
    std::array<CKPFGraphElement*, k_PathLinkCount> m_apPathLinks = {};
    bool m_bNotifyHeroes = false; // while it comes out, players have to wait

protected:
    enum Sound : u32
    {
        k_PartSound,
        k_SlideSound,
        k_LiftSound,
    };

    virtual u32 GetPartsPerSegment() const = 0;
    virtual void PoseParts(u32 a_ui32Segment, bool a_bOpen) = 0; // at once
    // The parts of the present segment begin to move; each step answers whether they are there.
    virtual void BeginParts(bool a_bOpen) = 0;
    virtual bool MoveParts(bool a_bOpen, f32 a_fTime) = 0;

    u32 GetSegment() const { return m_ui32Segment; } // that moves
    Part* GetPart(u32 a_ui32Segment, u32 a_ui32Part);
    void SetPartMeshesEnabled(u32 a_ui32Segment, bool a_bOn);

private:
    static constexpr std::size_t k_MostCarried = 3;

    u8 Retracted(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Extending(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Extended(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Unfolding(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Raising(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Lowering(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Folding(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Retracting(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Paused(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    static const std::array<CKStateSwitch<CKHkBridgeBase>::Handler, 9> k_aStates;

    void Obey(u16 a_ui16Message);
    void ObeyUnseen(bool a_bIn, bool a_bOnlyOne);
    State GetWayOut() const;
    State GetWayIn() const;
    void FinishMove();

    bool IsLast(u32 a_ui32Segment) const { return a_ui32Segment + 1 == m_aSegments.size(); }
    void Start();
    void BeginLife();
    void Pose(u32 a_ui32SegmentsOut);
    void PlaceSegment(u32 a_ui32Segment, f32 a_fWay);
    void SetSegmentEnabled(u32 a_ui32Segment, bool a_bOn, bool a_bSideToo = true);
    void BeginSlide(f32 a_fFrom, f32 a_fTo);
    void OpenFarPaths(bool a_bOpen);
    void MoveMeshes();
    void UpdateInputLock();

    void CarryHero(CKHeroAccess& a_rHero);
    void DropHero(CKHeroAccess*& a_rpHero);
    void DropAllHeroes();
    void CatchHeroes();
    void UpdateCarried();
    CKVector3 GetSafePoint() const;

    CKStateSwitch<CKHkBridgeBase> m_States;
    f32 m_fStep = 0.0f; // seconds that a state moves on by
    u32 m_ui32Segment = 0;
    CKApproachAccel m_Slide;
    f32 m_fLift = 0.0f;
    std::array<CKHeroAccess*, k_MostCarried> m_apCarried = {};
    bool m_bStartExtended = false;
    bool m_bInitialised = false;
    bool m_bPauseRequested = false;
    bool m_bLockedNow = false;
    bool m_bInputLocked = false;
};
