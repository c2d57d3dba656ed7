#pragma once

// A hungry block. Shut, it looks at heroes, and is pushed like any other. After a while it opens its mouth, which
// throws off whoever holds it. Then nobody moves it until a ball has come near: it snaps it, swallows it, and is shut
// again.

#include "mechanisms/push/CKHkPushStack.h"

class CAnimatedNode;
class CKHkHeroBall;

class CKHkPushStackType2 : public CKClass<CKHkPushStackType2, CKHkPushStack, 2, 36>
{
public:
    static constexpr u8 k_ui8StartsOpen = 1 << 0, k_ui8LeavesLyingBalls = 1 << 7; // in m_ui8OpenFlags
    enum ShutClip : u32 // those of all blocks come first. The others stand in the second column
    {
        k_HeldClip = 3,
        k_ShutsClip = 4,
        k_LooksAsideClip = 5, // from its right to its left
        k_LooksUpClip = 6,    // from below
        k_ShutRows = 7,
    };
    enum OpenClip : u32
    {
        k_GapesClip,
        k_OpensClip,
        k_SwallowsClip,
        k_CatchesAloneClip, // these two in two halves: it pulls the ball in, and has it
        k_CatchesClip,
        k_OpenClipCount
    };
    enum OpenSound : u32
    {
        k_SwallowsSound,
        k_OpensSound,
    };
    enum MouthEvent : u32
    {
        k_OpenTakenEvent, // by a hero
        k_OpenedEvent,
        k_FedEvent,
        k_MouthEventCount
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsOpen() const { return m_eMouth >= Mouth::Opens && m_eMouth <= Mouth::Swallows; }
    bool IsEating() const { return m_pBall; }

    f32 m_fCatchDistance = 2.5f;
    f32 m_fLookYawRange = 70.0f;  // degrees, to either side
    f32 m_fLookPitchMin = -30.0f; // upwards
    f32 m_fLookPitchMax = 20.0f;
    f32 m_fOpenHeroOffset = 0.0f;                    // so much nearer he holds on to it
    f32 m_fOpenDelay = 6.0f;                         // 0: it stays shut
    std::array<f32, 3> m_afHit = {1.0f, 5.0f, 3.0f}; // whom it throws off: how he is braked, speed, up
    f32 m_fOpenScale = 1.0f;
    f32 m_fClosedScale = 1.0f;
    u8 m_ui8OpenFlags = 0;
    CAnimatedNode* m_pOpenNode = nullptr; // its two looks hang from its node
    CNode* m_pClosedNode = nullptr;
    CAnimBlendDriver m_LookBlend; // of the eyes, while it is shut
    CAnimationDictionary* m_pOpenAnimationSet = nullptr;
    CParticlesNodeFx* m_pSwallowFx = nullptr;
    CParticlesNodeFx* m_pStepOnFx = nullptr;
    CSGHotSpot* m_pMouthHotSpot = nullptr;
    CKBaseObject* m_pOpenCollisionNode = nullptr;
    CKBaseObject* m_pOpenLinkedObject = nullptr; // the hot spot on its top then
    CSGHotSpot* m_pAloneHotSpot = nullptr;       // what balls are kicked at, unless there is a block above or below
    CSGHotSpot* m_pStepOnHotSpot = nullptr;
    CKSoundList* m_pOpenSounds = nullptr;
    std::array<CKEventList, k_MouthEventCount> m_aMouthEvents;

protected:
    u8 StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateGrab(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateWobble(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void UpdateOwnAnimation(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8State) override;
    void AnimateReady(CKStatePhase a_ePhase) override;
    void PlayStepOnSound() override;
    CKBaseObject* GetLinkedObject() const override;
    f32 GetHeroOffset() const override;
    bool StandsFast() const override { return IsOpen(); }

private:
    enum class Mouth : u8 // in turn
    {
        Shut,
        Parts, // as it has shut
        Opens,
        Open,
        Catches,
        Swallows,
        Shuts,
    };

    void BeginAnew();
    void SetMouth(Mouth a_eMouth);
    void UpdateMouth(f32 a_fSeconds);
    bool IsBusy() const { return m_eMouth != Mouth::Shut && m_eMouth != Mouth::Open; }
    bool IsAlone() const { return !m_pAbove && !m_pBelow; }
    void ThrowOff();
    void LookAtNearestHero();

    CKVector3 GetMouth() const; // where the ball is to go
    void LookForBall();
    bool CanTake(const CKHkHeroBall& a_rBall, const CKVector3& a_vCentre) const;
    void PullBall(f32 a_fSeconds);
    void HoldBall(f32 a_fShare); // of its size
    void LetBallGo();

    void PlayOpenClip(OpenClip a_eClip, f32 a_fStart = 0.0f);
    f32 GetOpenClipTime(OpenClip a_eClip) const;
    f32 GetShutTime() const;

    Mouth m_eMouth = Mouth::Shut;
    f32 m_fMouthTime = 0.0f;             // since then
    f32 m_fOpenTimer = 0.0f;             // until it is hungry
    CKHkHeroBall* m_pBall = nullptr;     // that it has
    CKHkHeroBall* m_pIncoming = nullptr; // kicked at the spot for those that stand alone
    bool m_bAloneSpot = false;
    bool m_bBallInMouth = false;
    f32 m_fTurnFrom = 0.0f;
    f32 m_fTurn = 0.0f;
};
