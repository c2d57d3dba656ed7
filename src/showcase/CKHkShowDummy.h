#pragma once

// A practice dummy: a straw man who sways by the force of a blow, is thrown by heavy ones, and always gets up again.
// Now and then he strikes at a hero in front of him. Heroes can grab, beat, lift, swing and throw him.
//
// His node stands on the ground, hangs from nothing that moves, and faces along its `at`.

#include "core/CKStateSwitch.h"
#include "enemies/CKHkQ4Enemy.h"
#include "world/CKTimedContacts.h"

class CKBoundingVolumeBase;
class CKExplosionFxData;
struct CKHitRecord;

class CKHkShowDummy : public CKClass<CKHkShowDummy, CKHkQ4Enemy, 2, 390>
{
public:
    CKHkShowDummy();
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Activate() override;
    void Deactivate() override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsTargetable() const override;
    bool CanBeGrabbed() const override { return IsTargetable(); }
    f32 GetCollisionRadius() const override;
    CSGHotSpot* GetHoldAnchor() const override { return m_pBack; }
    CKHeroAccess* SetHolder(CKHeroAccess& a_rHero) override;
    void ClearHolder(const CKHeroAccess& a_rHero) override;
    void SetStrikesWhileCarried(bool a_bOn) override;
    void OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget) override;
    void OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection) override;
    void OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject) override;
    void EnterReleasedState() override;

    // --- From the level's file
    CKBoundingVolumeBase* m_pBody = nullptr; // round his middle
    CKBoundingVolumeBase* m_pFist = nullptr; // in front of him
    CSGHotSpot* m_pBack = nullptr;           // where somebody can cling to him
    f32 m_fStrikePause = 4.0f;               // 0: he never strikes
    u32 m_ui32Strength = 12;                 // his hit points, whenever he gets up
    CKExplosionFxData* m_pBlowFx = nullptr;  // where a blow lands

    u32 m_ui32BlowsTaken = 0;

protected:
    enum State : u8
    {
        k_Stands,
        k_Strikes,
        k_IsHeld,
        k_Flies,
        k_Lies,
    };

    // Others have a will of their own.
    virtual void Walk(f32 a_fFrameTime) {} // whenever he stands
    virtual void TakeBlow(const CKHitRecord& a_rHit, const CKVector3& a_vFrom);
    virtual void Recover() { m_ui32HitPoints = m_ui32Strength; } // as he gets up
    void PlaceNode();
    void TurnTowards(const CKVector3& a_vWay, f32 a_fMost); // radians

    CKStateSwitch<CKHkShowDummy> m_States;
    CKVector3 m_vHome;
    CKVector3 m_vHomeFacing = {0.0f, 0.0f, 1.0f};
    CKVector3 m_vFacing = {0.0f, 0.0f, 1.0f};
    CKVector3 m_vLean; // the way he leans, as long as the angle
    CKVector3 m_vLeanSpeed;
    CKVector3 m_vUprightLean; // where he comes to rest
    f32 m_fLift = 0.0f;       // of his foot, over the ground on which he stands
    f32 m_fStateTime = 0.0f;

private:
    u8 Stand(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Strike(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 BeHeld(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Fly(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Lie(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    void FeelBlows(f32 a_fFrameTime);
    bool DescribeBlow(const CKBoundingVolumeBase& a_rVolume, CKHitRecord& a_rHit);
    void ShowBlow(const CKHitRecord& a_rHit, const CKVector3& a_vWhere);
    void Sway(f32 a_fFrameTime);
    bool Slide(f32 a_fFrameTime); // false: he is on the ground
    void SetBodyMask(u16 a_ui16Mask);
    void LieInHands();
    void Whirl(f32 a_fFrameTime);
    CKHeroAccess* FindHeroAhead() const;
    CKHeroAccess* GetFighter() const; // whose blow it is when he hits somebody

    CKTimedContacts m_Attackers;
    bool m_bStrikesOthers = false;
};
