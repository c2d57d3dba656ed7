#pragma once

// A ledge that doesn't hold for long: it shakes under whoever hangs from it, and falls. After a while it may come back.

#include "core/CKApproach.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CCollisionMeshBase;
class CKFxBase;
class CKFxDataBase;
class CKHeroAccess;
class CKProjectileAccessor;
class CKSekensLauncherCpnt;
class CKSoundList;
class CKVibrationData;

class CKHkLedge : public CKClass<CKHkLedge, CKHkMecaBase, 2, 86>
{
public:
    enum LedgeFlag : u32 // in the object's flags
    {
        k_CalmsDown = 1 << 3, // when nobody is on it any more
        k_FeetCount = 1 << 4, // whoever stands on it, too
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn: it falls soon
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bGone) override; // true: from its next appearance on, it is gone for good

    bool IsFallen() const { return m_bFallen; }
    bool IsShaking() const { return m_fShakeTimer > 0.0f; }

    // --- From the level's file
    f32 m_fShakeAccel = 40.0f;
    f32 m_fShakeSpeed = 1.2f;
    f32 m_fShakeAmplitude = 0.05f;
    f32 m_fShakeTime = 1.2f;                                    // before it falls
    f32 m_fReturnDelay = 6.0f;                                  // 0: it stays away
    std::array<f32, 3> m_afDebrisOffsets = {-0.5f, 0.0f, 0.5f}; // along it
    u8 m_ui8HeroMask = 3;                                       // a bit for each slot: under whom it shakes
    CNode* m_pVisual = nullptr;                                 // hangs from the object's node
    CCollisionMeshBase* m_pMesh = nullptr;
    CKSoundList* m_pSounds = nullptr; // its fall, and how it shakes
    CKFxDataBase* m_pFallFxData = nullptr;
    CKFxDataBase* m_pShakeFxData = nullptr;
    std::array<CKProjectileAccessor*, 3> m_apDebris = {};
    CKVibrationData* m_pVibration = nullptr; // of the pad of whoever is on it
    CKSekensLauncherCpnt* m_pSekens = nullptr;
    CKEventList m_evFell;

private:
    void Reset(bool a_bFallen);
    void ComeBack(f32 a_fTime);
    void FadeIn(f32 a_fTime);
    const CKHeroAccess* FindHeroOn() const;
    void Shake(f32 a_fTime);
    void CalmDown();
    void Fall();
    void SetVibrating(const CKHeroAccess* a_pHero);

    CKApproachAccel m_Shake; // height of the visible node
    f32 m_fShakeTimer = 0.0f;
    f32 m_fReturnClock = 0.0f; // since it has fallen; below 0: it never returns
    f32 m_fOpacity = 255.0f;
    CKFxBase* m_pShakeFx = nullptr;
    bool m_bFallen = false;
    bool m_bRemoved = false;
};
