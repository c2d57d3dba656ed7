#pragma once

// A door of one leaf, or of two that slide apart. It obeys scripts, or opens by itself for whoever comes and closes
// behind him.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CCollisionMeshBase;
class CKDetectorBase;
class CKParticlesEffectFxData;
class CKPFGraphNode;
class CKSoundList;

class CKHkDoor : public CKClass<CKHkDoor, CKHkMecaBase, 2, 101>
{
public:
    enum DoorFlag : u32
    {
        k_SlideAxis = 7 << 3, // the way of the first leaf: right, left, up, down, at, and against it
        k_SlidesUp = 2 << 3,
        k_OpenWhenOff = 1 << 6,
        k_AutomaticWhenOff = 1 << 7,
        k_OpenWhenOn = 1 << 8,
        k_AutomaticWhenOn = 1 << 9,
        k_Open = 1 << 10, // wanted
        k_Automatic = 1 << 11,
    };
    enum Message : u16
    {
        k_MsgOpen = 0x996,
        k_MsgClose = 0x997,
        k_MsgAutomaticOn = 0x998,
        k_MsgAutomaticOff = 0x999,
        k_MsgOpenNow = 0x99A, // these two without an event
        k_MsgCloseNow = 0x99B,
    };
    static constexpr u32 k_ui32IsOpenWanted = 156; // conditions for scripts
    static constexpr u32 k_ui32IsClosed = 157;
    static constexpr u16 k_ui16OpenAndCloseBehind = 0x0A50; // for m_ui16PairActions

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelStart() override { ResetZones(); }
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsOpenWanted() const { return m_ui32Flags & k_Open; }
    bool IsClosed() const { return m_fOpening == 0.0f; }

    f32 m_fMaxOpening = 1.0f; // of each leaf
    f32 m_fSpeed = 1.2f;
    f32 m_fFxHeight = 0.0f;
    CNode* m_pLeaf2 = nullptr;             // goes the other way, from where the first one is
    CCollisionMeshBase* m_pMesh = nullptr; // stops everybody unless the door is open
    CKPFGraphNode* m_pPathNodeA = nullptr; // followers pass these two while it is open
    CKPFGraphNode* m_pPathNodeB = nullptr;
    // Pairs of zones that it asks for itself, before and behind it. For each passage, what the door does: two bits.
    std::vector<CKDetectorBase*> m_apZonesA;
    std::vector<CKDetectorBase*> m_apZonesB;
    u16 m_ui16PairActions = k_ui16OpenAndCloseBehind;
    CKSoundList* m_pSounds = nullptr; // it moves; it has stopped
    CKParticlesEffectFxData* m_pMoveFxData = nullptr;
    CKEventList m_evOpened;
    CKEventList m_evClosed;

private:
    // How somebody has come through the zones. The order is that of the actions.
    enum class Passage : u8
    {
        EnteredA,
        EnteredB,
        LeftA, // and went back
        LeftB,
        FromAToB,
        FromBToA,
        None,
    };
    enum class Action : u8
    {
        Open,
        CloseBehind, // once the leader is far enough away
    };

    void SetOpenNow();
    void StopMoving();
    void SetPassable(bool a_bPassable);
    void PlaceLeaves();
    void Rest();

    void ResetZones();
    void WatchZones();
    Passage Watch(std::size_t a_Pair) const;
    Passage CombinePassages() const;
    bool IsLeaderAway() const;

    f32 m_fOpening = 0.0f;
    CKVector3 m_vClosedPos;
    CKVector3 m_vSlideAxis;
    bool m_bAtRest = true;
    bool m_bZonesReset = true; // what they have seen before doesn't count
    bool m_bClosesBehind = false;
    std::vector<Passage> m_aPassages; // by pair
    Passage m_ePassage = Passage::None;
};
