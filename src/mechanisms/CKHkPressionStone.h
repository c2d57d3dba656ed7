#pragma once

// A button in the floor that sinks under whoever stands on it, and counts once it is down. It springs back, or stays
// down until it is released. A CKHkPressionStoneGroup may watch several of them.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CAnimatedNode;
class CAnimationDictionary;
class CKHeroAccess;
class CKHkPressionStoneGroup;
class CKSoundList;
class CParticlesNodeFx;
class CSGHotSpot;

class CKHkPressionStone : public CKClass<CKHkPressionStone, CKHkMecaBase, 2, 21>
{
public:
    enum StoneFlag : u32
    {
        k_SpringsBack = 1 << 3,
        k_FeelsHeroes = 1 << 4,
        k_FeelsEnemies = 1 << 5,
        k_FeelsThings = 1 << 6, // mechanisms
        k_NeedsKey = 1 << 7,    // only things whose key is this stone's
        k_HandsControlOver = 1 << 8,
        k_BlocksCells = 1 << 9, // followers go round it
        k_HoldsFollower = 1 << 10,
        k_ActivatedAtFirst = 1 << 11, // as all up to the next, by the game's progress
        k_ActivatedWhenOff = 1 << 12,
        k_ActivatedWhenOn = 1 << 13,
        k_PressedWhenOff = 1 << 14,
        k_PressedWhenOn = 1 << 15,
        k_StopsHero = 1 << 16,
    };
    enum Message : u16
    {
        k_MsgPress = 0x996,
        k_MsgRelease = 0x997,
        k_MsgPressNow = 0x998, // without an event
        k_MsgReleaseNow = 0x999,
        k_MsgFreeHero = 0x99A,   // whom it holds; he counts again once he has left it
        k_MsgFallAsleep = 0x99B, // it shows its other look, and feels nothing more
        k_MsgWakeUp = 0x99C,
    };
    enum Condition : u32
    {
        k_IsPressed = 154,
        k_IsPressedByHero = 155, // of this slot; the slots' count stands for nobody
        k_IsPressedByThing = 162,
        k_IsPressedByEnemy = 163,
        k_IsAsleep = 164,
    };
    static constexpr u8 k_ui8NoSlot = 255;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;
    u32 GetKeyCount() const override { return 1; }
    const CKBaseObject* GetKeyAt(u32 a_ui32Index) const override { return m_apKeyObjects[0]; }

    bool IsPressed() const { return m_bPressed; }
    bool IsPressedByThing() const { return m_pPresserMeca != nullptr; }
    bool IsPressedByEnemy() const { return m_pPresserEnemy != nullptr; }
    bool IsPressedByHero(u32 a_ui32Slot) const;
    bool IsAsleep() const { return m_bAsleep; }
    CKHeroAccess* GetPresserHero() const { return m_pPresserHero; } // he stands on it, whether it is down or not
    bool MayPress(const CKHeroAccess& a_rHero) const;

    // For its group. One holds it at a time, and says whether followers go round it.
    bool SetHolder(CKHkPressionStoneGroup& a_rGroup, bool a_bHolds);
    void SetBlockingWantedByHolder(const CKHkPressionStoneGroup& a_rGroup, bool a_bWanted);
    void SetLocked(bool a_bLocked) { m_bLocked = a_bLocked; } // down, and stays there
    void SetActivationRequested(bool a_bOn) { m_bFallsAsleep = a_bOn; }
    void CancelActivation();
    // A follower waits where he stands, until his owner lets him go.
    static void Park(CKHeroAccess& a_rFollower);

    CNode* m_pButtonNode = nullptr; // hangs from the stone's node
    // The ground on the button, which also is the stone's key; ground that goes with the stone.
    std::array<CKBaseObject*, 3> m_apKeyObjects = {};
    f32 m_fPressedDepth = -0.08f;
    f32 m_fPressSpeed = 2.0f;
    f32 m_fRiseSpeed = 0.25f;
    u16 m_ui16HeroMask = 0x3;           // who counts
    u8 m_ui8HandoverSlot = k_ui8NoSlot; // whom the player drives next; none: the next follower
    f32 m_fMecaRadius = 0.8f;           // things count up to here; 0: wherever they are
    f32 m_fBlockSize = 1.0f;
    CKEventList m_PressedEvents;
    CKEventList m_HeroEvents; // as soon as a hero, an enemy or a thing holds it down
    CKEventList m_EnemyEvents;
    CKEventList m_MecaEvents;
    CKEventList m_ReleasedEvents;
    CKEventList m_LeftEvents; // whoever was last on it is gone

    CKSoundList* m_pSounds = nullptr; // it is down; a burst
    CAnimatedNode* m_pAnimNode = nullptr;
    CAnimationDictionary* m_pAnims = nullptr; // awake, asleep
    CParticlesNodeFx* m_pFxNode = nullptr;    // bursts where it stands, or at each hot spot
    std::vector<CSGHotSpot*> m_apHotSpots;
    f32 m_fEffectInterval = 0.0f; // 0: all at once

private:
    enum class Presser : u8
    {
        None,
        Hero,
        Enemy,
        Thing,
    };

    void ForgetPressers();
    void FindPresserHero();
    bool StandsOnIt(const CKHeroAccess& a_rHero) const;
    void OnHeroLeaves();
    const CKBaseObject* FindPresserEnemy() const;
    const CKHkMecaBase* FindPresserMeca() const;
    bool IsThingNear(const CKHkMecaBase& a_rThing) const;
    bool IsLastThingThere() const;

    void Sink(f32 a_fSeconds);
    void Rise(f32 a_fSeconds);
    void OnDown();
    void HandControlOver();
    void HoldFollower();
    void TellWhoPresses();
    void SetDepthNow();
    void PlaceButton();
    void UpdateBlocking();

    bool UpdateLook(f32 a_fSeconds);
    void ShowLook();
    void PlayEffects();
    void StepEffects(f32 a_fSeconds);
    void Burst(const CSGHotSpot* a_pHotSpot);

    f32 m_fDepth = 0.0f;
    bool m_bPressed = false;
    bool m_bHeldDown = false; // without anybody on it
    bool m_bLocked = false;
    bool m_bReleaseTold = true;
    bool m_bLeftTold = true;
    bool m_bBeginsToFeel = false; // heroes aren't placed yet
    bool m_bIgnoresHeroes = false;
    Presser m_ePresser = Presser::None; // of whom it has told
    CKHeroAccess* m_pPresserHero = nullptr;
    const CKHeroAccess* m_pLastHero = nullptr;
    const CKBaseObject* m_pPresserEnemy = nullptr;
    const CKHkMecaBase* m_pPresserMeca = nullptr;
    const CKHkMecaBase* m_pLastMeca = nullptr;

    CKHkPressionStoneGroup* m_pHolder = nullptr;
    bool m_bBlockingWanted = true;
    bool m_bCellsBlocked = false;
    CKVector3 m_vBlockedPos;

    bool m_bAsleep = false;
    bool m_bFallsAsleep = false;
    f32 m_fEffectTimer = 0.0f;
};
