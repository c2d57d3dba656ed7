#pragma once

// The heroes of a level: who is driven, who follows, who leads, and how players hand them over.
//
// The leader is the driven hero whom camera and ear follow. In the adventure there are three heroes; an event level has
// twelve, of whom a contest makes one or two active.

#include "engine/CKClaimList.h"
#include "engine/CKGrpBase.h"
#include "events/CKEventList.h"
#include "hero/CKHeroFormation.h"
#include "hero/CKHeroMoves.h"
#include "hero/CKHeroPair.h"

#include <span>

class CKHeroAccess;
enum class HeroAnchor : u8;

// How control passes.
struct CKHeroSwitch
{
    bool m_bKeepCamera = false;
    bool m_bBlendCamera = false; // however far it is
    bool m_bCutCamera = false;
    bool m_bAtOnce = false; // without the delay and all that may forbid it
    bool m_bQuiet = false;
};

class CKGrpHeroBase : public CKClass<CKGrpHeroBase, CKGrpTreeBase, 4, 85>
{
public:
    static constexpr u8 k_ui8NoSlot = 255;
    static constexpr std::size_t k_MostControlled = 2;

    enum Message : u16
    {
        k_MsgSelectControlled = 0xC00, // with a slot, like the next five
        k_MsgSelectOther = 0xC01,
        k_MsgSwitch = 0xC02, // from the selected hero
        k_MsgSwitchBlend = 0xC03,
        k_MsgSwitchKeepCamera = 0xC04,
        k_MsgSetPlayer = 0xC05, // of the selected hero
        k_MsgLockSwitch = 0xC06,
        k_MsgLockInput = 0xC07, // these two count as one user
        k_MsgUnlockInput = 0xC08,
        k_MsgFollowersHold = 0xC09,
        k_MsgFollowersFollow = 0xC0A,
        k_MsgAutoFocusOff = 0xC0D,
        k_MsgAutoFocusOn = 0xC0E,
        k_MsgSwitchesCut = 0xC0F,
        k_MsgSwitchesBlend = 0xC10,
    };
    enum Value : u32 // for scripts; the main hero is the first player's
    {
        k_MainHero = 0, // his slot
        k_MainHerosHealth = 1,
        k_NearestHeroDistance = 2,
        k_ControlledCount = 3
    };
    enum HeroFlag : u32
    {
        k_SwitchLockedByScript = 1 << 2,
        k_FollowersHold = 1 << 4, // who becomes a follower stays where he is
        k_Switching = 1 << 5,
        k_SwitchKeepsCamera = 1 << 6,
        k_SwitchBlendsCamera = 1 << 7,
        k_SwitchCutsCamera = 1 << 8,
        k_ListsBuilt = 1 << 9,
        k_EnemiesAlert = 1 << 10,
        k_Started = 1 << 11, // the first update after a start has run
        k_AutoFocusOffByScript = 1 << 12,
        k_AutoFocusOffByRide = 1 << 14,
        k_HeldInView = 1 << 15, // a player would have left the picture
        k_AllSwitchesCut = 1 << 16,
    };

    CKGrpHeroBase();

    // The heroes of the running game; null without any.
    static CKGrpHeroBase* Get();

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnRestartBegin() override;
    void PrepareEvent() override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // Who there is. Null for an empty slot, and where nobody is.
    bool IsEventMode() const { return m_ui8Mode == 1; }
    u32 GetHeroSlotCount() const { return IsEventMode() ? 12 : 3; }
    CKHeroAccess* GetHero(u32 a_ui32Slot) const;
    CKHeroAccess* GetLeader() const;
    CNode* GetLeaderNode() const;
    CNode* GetHeroNode(u32 a_ui32Slot) const; // that camera and ear follow
    std::span<CKHeroAccess* const> GetControlledHeroes() const { return m_apControlledHeroes; } // the main one first
    std::span<CKHeroAccess* const> GetOtherHeroes() const { return m_apOtherHeroes; }
    std::span<CKHeroAccess* const> GetAllHeroes() const { return m_apAllHeroes; }
    const CKHeroAccess* FindNearestPlayer(const CKVector3& a_vPoint) const; // who isn't suspended
    u32 GetControlledHeroCount() const { return m_ui32ControlledCount; }
    u32 GetOtherHeroCount() const { return static_cast<u32>(m_apOtherHeroes.size()); }
    bool IsAnyHeroCarrying() const;

    // Control passes from one slot to another, as soon as both heroes stand firmly. Of a driven hero of the other
    // player only the lead is taken.
    void SwitchControl(u8 a_ui8From, u8 a_ui8To, const CKHeroSwitch& a_rSwitch = {});
    bool IsHeroSwitchPending() const { return m_ui32HeroFlags & k_Switching; }
    bool IsHeroSwitchLocked() const;
    void SetHeroSwitchLocked(CKBaseObject& a_rWho, bool a_bLocked); // free when nobody locks it any more
    virtual bool CanSelectHero(u32 a_ui32Slot) const;
    bool CanSwitchToHero(u32 a_ui32Slot) const;
    u8 FindNextHero(u8 a_ui8Start) const;
    u8 FindNextSwitchableHero() const;

    // The players' buttons. Free when nobody locks them any more.
    void SetInputLocked(CKBaseObject& a_rWho, bool a_bLocked);
    bool IsInputLocked() const { return !m_InputLockers.IsEmpty(); }

    // The view.
    void SetLeader(CKHkHeroBase* a_pHero, bool a_bForce); // null: the main hero
    // Camera and ear go over to this node. Without blend or cut, the distance decides.
    void FocusCameraOnHero(const CKVector3& a_vFrom, const CKVector3& a_vTo, CNode* a_pNode, bool a_bBlend,
                           bool a_bCut);
    void SetCameraFocusHero(u8 a_ui8Slot); // k_ui8NoSlot: nobody any more
    // The picture needn't show both players, and nobody is brought back into it.
    void SetAutoFocusDisabled(CKBaseObject& a_rWho, bool a_bDisabled);
    bool IsAutoFocusDisabled() const;

    // Players.
    void SetupPlayerControl();                                               // in the adventure
    void SetActiveHeroes(u8 a_ui8First, u8 a_ui8Second, bool a_bTwoPlayers); // in events

    void SendEventList(u32 a_ui32List); // 1: hands take hold, 2: he reaches up, 3: he lets go

    // Numbers by slot. k_ui8NoSlot where a hero has nothing of the kind.
    virtual u32 GetSpeedRowCount(u32 a_ui32Hero) const = 0;
    virtual u32 GetJumpRowCount(u32 a_ui32Hero) const = 0;
    virtual u8 GetSwimSpeedRow(u32 a_ui32Hero) const = 0;
    virtual u8 GetHeroAnchorIndex(u32 a_ui32Hero, HeroAnchor a_eAnchor) const = 0;
    virtual u8 GetShadowAnchorIndex(u32 a_ui32Hero, u32 a_ui32Shadow) const = 0;
    virtual u8 GetBodyVolumeIndex(u32 a_ui32Hero) const = 0;
    virtual u8 GetEffectIndex(u32 a_ui32Hero, u32 a_ui32Kind) const = 0;
    virtual u8 GetSoundIndex(u32 a_ui32Kind) const = 0;
    virtual u8 GetSpeechChannel(u32 a_ui32Hero) const = 0;
    virtual i32 GetTalkClip() const = 0;

    // --- From the level's file
    u8 m_ui8Mode = 0;
    std::vector<CKHkHeroBase*> m_apHeroes; // one a slot, perhaps null
    CKBaseObject* m_pLinkRef = nullptr;    // nobody has a use for it
    std::vector<CNode*> m_apHeroNodes;
    std::vector<CNode*> m_apDetectNodesB;     // zones see these of driven heroes: of all but the leader
    std::vector<CNode*> m_apDetectNodesC;     // and of all
    std::array<CKEventList, 5> m_aEventLists; // 0: control has passed; 4: it begins to
    CKBaseObject* m_pPromptObject = nullptr;  // a text, or several: to who is held back, or is behind
    f32 m_fSwitchDelay = 0.1f;
    f32 m_fPlayersReach = 0.0f; // how far apart two players may get; 0: as far as they like
    f32 m_fCameraCutDistance = 12.0f;
    f32 m_fCameraBlendTime = 0.8f;
    f32 m_fFormationRadiusLevel = 1.6f;
    f32 m_fSlotKeepBias = 0.15f;
    f32 m_fMaxPointHeightDiff = 1.2f;
    f32 m_fMaxPointDistance = 5.0f;
    f32 m_fAutoFocusDistance = 14.0f;
    f32 m_fAutoFocusHeight = 2.0f;
    f32 m_fAutoFocusDelay = 0.5f;
    f32 m_fSwitchRepeatDelay = 0.4f;
    u16 m_ui16AutoFocusAngle = 120;
    u16 m_ui16FormationAngle = 120;        // free in front of the leader
    u16 m_ui16PlacementExcludeMask = 0x1E; // ground where no hero is put
    u8 m_ui8PointsPerHero = 10;

    // --- From frame to frame
    u32 m_ui32HeroFlags = 0;                         // HeroFlag
    std::vector<CKHeroAccess*> m_apControlledHeroes; // by player
    std::vector<CKHeroAccess*> m_apOtherHeroes;      // by slot, like all
    std::vector<CKHeroAccess*> m_apAllHeroes;
    u32 m_ui32ControlledCount = 0; // a damaged file may have more than two
    u8 m_ui8LeaderIndex = k_ui8NoSlot;
    u8 m_ui8SwitchFrom = 0;
    u8 m_ui8SwitchTo = 0;
    f32 m_fSwitchDelayNow = 0.0f;
    f32 m_fSwitchStartTime = k_fNoTime;
    f32 m_fLastSwitchTime = k_fNoTime;
    f32 m_fHeldBackTime = 0.0f;
    f32 m_fHeldBackPressTime = k_fNoTime; // of the switch button, while it would let them go on alone
    CNode* m_pForcedFocusNode = nullptr;
    u8 m_ui8SelectedControlled = 0; // by messages
    u8 m_ui8SelectedOther = 0;
    u8 m_ui8ActiveEventHero = 0;
    u8 m_ui8SecondEventHero = 1;
    f32 m_fFormationRadius = 0.0f;
    CKHeroFormation m_Formation;
    CKHeroPair m_Pair;

protected:
    virtual void ResetGroup();
    virtual CKBaseObject* GetPrompt(u32 a_ui32Player) const;
    static CKBaseObject* GetPromptText(CKBaseObject* a_pTexts, std::size_t a_Index); // or the object, if it has none

private:
    void SetFlag(HeroFlag a_eFlag, bool a_bOn);
    void RebuildHeroLists();
    void FocusLeader();
    void TellZonesRoles() const;

    i32 SelectHero(u16 a_ui16Message, const CKMessagePayload& a_rPayload);
    i32 SetPlayerOfSelected(u32 a_ui32Player);
    i32 SwitchOption(u16 a_ui16Message, const CKMessagePayload& a_rPayload);
    i32 GetMainHeroIndex() const;
    i32 GetMainHeroHealth() const;
    f32 GetDistanceToNearestHero() const;

    void UpdateSwitching();
    bool HearSwitchInput(u8& a_rui8Target);
    bool IsSwitchDue();
    void CancelSwitch();
    void FinishSwitch(bool a_bQuiet);
    void PassControl(CKHkHeroBase& a_rFrom, CKHkHeroBase& a_rTo);
    bool IsAnyHeroOnNoSwitchGround() const;

    CNode* FindSecondFocus() const;
    void UpdateSpeechChannels();

    CKClaimList m_InputLockers;
    CKClaimList m_SwitchLockers;
    CKClaimList m_AutoFocusLockers;
};
