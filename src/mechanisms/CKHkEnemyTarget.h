#pragma once

// A target on a spindle. In ball mode it counts what balls hit it, else what enemies are thrown at it; every hit makes
// it spin. When nobody is in its zone any more, it is whole again.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkZoneBase.h"

class CKBonusData;
class CKBoundingVolumeBase;
class CKCameraBeacon;
class CKCounterFxData;
class CKSekensLauncherCpnt;
class CKSoundList;
class CNode;

class CKHkEnemyTarget : public CKClass<CKHkEnemyTarget, CKHkZoneBase, 2, 122>
{
public:
    enum TargetFlag : u32 // in the object's flags
    {
        k_HitLastFrame = 1 << 3,
        k_Beaten = 1 << 4,
        k_CanBeHit = 1 << 5,
        k_AskedByBall = 1 << 6,
        k_MayShowCounter = 1 << 7,
    };
    enum Message : u16
    {
        k_MsgMakeWhole = 0x998,
        k_MsgShowCounter = 0x999,
        k_MsgHideCounter = 0x99A,
    };
    enum Condition : u32
    {
        k_IsBeaten = 152,
        k_HitsLeft = 153,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override { SetFlags(k_Beaten, false); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    i32 TestPoint(const CKHkBase* a_pAsker, const CKVector3& a_vPosition) override;
    bool GetAimPoint(CKMatrix& a_rMatrix) override;

    void Hit(CKBaseObject& a_rHitter); // a ball, or an enemy who was thrown
    void EnableVolume();
    void DisableVolume(); // nothing hits it any more, but it goes on spinning
    bool IsBeaten() const { return m_ui32Flags & k_Beaten || m_ui8HitPoints == 0; }
    i32 GetHitsLeft() const { return m_ui8HitPoints; }

    // --- From the level's file
    u8 m_ui8SpinTurns = 2; // with each hit
    u8 m_ui8MaxHitPoints = 3;
    f32 m_fTestAngle = 160.0f; // degrees, before its front
    f32 m_fTestDistance = 18.0f;
    f32 m_fSpinSpeed = 12.0f; // radians per second at first
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKSoundList* m_pSounds = nullptr;
    CNode* m_pFrontNode = nullptr; // doesn't spin
    CKEventList m_evHit;
    CKEventList m_evHitAfter; // when it was beaten already
    CKEventList m_evDestroyed;
    CKCounterFxData* m_pCounterFx = nullptr; // what it has taken
    CKCameraBeacon* m_pCameraBeacon = nullptr;
    CKSekensLauncherCpnt* m_pSekens = nullptr;
    bool m_bStartEnabled = true;
    CKBonusData* m_pBonusData = nullptr; // for hits after it was beaten
    bool m_bBallMode = true;
    u8 m_ui8EnemyStateMask = 0xFF; // bits: the lights of enemies who count

private:
    i32 AnswerAim(const CKMessagePayload& a_rPayload);
    void TakeContacts(const CKMessagePayload& a_rPayload);
    bool Counts(const CKBaseObject& a_rHitter) const;
    void LoseHitPoint();
    void ThrowBonuses();
    void SetUpright();
    void ReleaseCounter();
    void SetBeacon(bool a_bOn);
    bool IsPlayedWith() const;
    void UpdateBeacon(f32 a_fSeconds);
    void UpdateCounter(f32 a_fSeconds);
    void Spin(f32 a_fSeconds);
    void ForgetHitter();

    u8 m_ui8HitPoints = 3;
    f32 m_fSpin = 0.0f;                        // radians to go
    CKVector3 m_v3RestAt = {0.0f, 0.0f, 1.0f}; // of the node
    const CKBaseObject* m_pLastHitter = nullptr;
    f32 m_fBeaconTimer = 0.0f;
    f32 m_fCounterTimer = 0.0f;
};
