#pragma once

// The whirlwind that two heroes become together. Whoever presses fast enough makes it grow, level by level; it catches
// enemies, who circle and rise in it until it throws them out at the top.

#include "core/CKApproach.h"
#include "core/CKCpntBase.h"
#include "events/CKEventList.h"

class CColorizedScreenFx;
class CKElectricArcNodeFx;
class CKFxBase;
class CKFxDataBase;
class CKHDRFxData;
class CKHkQ4Enemy;
class CKQuakeCameraLauncher;
class CKSoundList;
class CKVibrationData;
class CNode;
class CParticlesNodeFx;

class CKQ4HeroTwisterCpnt : public CKClass<CKQ4HeroTwisterCpnt, CKCpntBase, 6, 68>
{
public:
    // What grows with the level.
    struct Range
    {
        void TransferBody(CKBodyIo& a_rIo);

        f32 m_fMinimum = 0.0f;
        f32 m_fMaximum = 0.0f;
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    // The leading hero calls these.
    void StartSpin(const CKVector3& a_vPosition); // the heroes begin to turn; there is no whirlwind yet
    void BeginSpin(const CKVector3& a_vPosition, const CKVector3& a_vDirection);
    void UpdateSpin(bool a_bBoost);
    CKVector3 SteerSpin(const CKVector3& a_vInput, const CKVector3& a_vPosition); // how far it moves in this frame
    void EndSpin();
    bool IsOver() const { return m_fElapsed > m_fDuration; }
    u32 GetLevel() const { return m_ui32Level; } // from 1 on; 0: there is none
    bool IsFullyGrown() const { return m_ui32Level == GetLevelCount(); }
    u32 GetCaughtCount() const { return static_cast<u32>(m_aCaught.size()); }

    // --- From the level's file
    CNode* m_pFunnelNode = nullptr;
    CNode* m_pBaseNode = nullptr;
    u32 m_ui32Levels = 4; // 1 to 31
    CKFxDataBase* m_pBoltFx = nullptr;
    CKFxDataBase* m_pArcFx = nullptr;
    CKFxDataBase* m_pBodyFx = nullptr;
    std::array<CParticlesNodeFx*, 3> m_apParticleNodes = {};
    CParticlesNodeFx* m_pEndBurstNode = nullptr;
    CKVector3 m_vParticleOffset;
    CKVector3 m_vArcOffset;
    f32 m_fArcPeriod = 1.0f;
    f32 m_fDuration = 10.0f;
    f32 m_fWobbleRadius = 0.0f;
    f32 m_fSpare = 0.0f;
    Range m_MoveSpeed;
    Range m_TurnRate;
    Range m_SpinSpeed; // degrees per second
    Range m_Width;
    f32 m_fWidthRate = 1.0f;
    CKVector2 m_vMinScroll;
    CKVector2 m_vMaxScroll;
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    u8 m_ui8PressesPerLevel = 3;
    Range m_OrbitSpeed;                // radians per second
    std::vector<f32> m_afLevelWindows; // in which the next press must come
    u8 m_ui8CatchCapacity = 0;
    CKVector2 m_vProfileBottom; // radius and height of the funnel
    CKVector2 m_vProfileTop;
    Range m_CatchRadius;
    Range m_RiseSpeed;
    f32 m_fAttraction = 0.0f;
    f32 m_fCreditPeriod = 1.0f;
    u32 m_ui32CreditAmount = 0; // at the highest level
    u8 m_ui8WeatherPreset = 0;
    f32 m_fRingScaleRate = 1.0f;
    CNode* m_pRingNode = nullptr;
    f32 m_fRingTilt = 0.0f;
    f32 m_fRingTiltSpeed = 0.0f;
    CKEventList m_EndEvents;
    CKEventList m_StartEvents;
    CKSoundList* m_pSoundList = nullptr;
    u8 m_ui8OverlayMode = 0;
    CKColour m_OverlayColour;
    CKVibrationData* m_pVibration = nullptr;
    CKHDRFxData* m_pHdrFx = nullptr;
    CColorizedScreenFx* m_pOverlayFx = nullptr;

    f32 m_fElapsed = 0.0f;

private:
    enum Sound : u32
    {
        k_StartSound,
        k_ShowSound,
        k_EndSound,
        k_LoopSound,
        k_BoltSound,
        k_SoundCount
    };
    struct Caught
    {
        CKHkQ4Enemy* m_pEnemy;
        f32 m_fHeight; // in the world
        f32 m_fRadius;
    };

    u32 GetLevelCount() const;
    f32 GetShare() const; // of what can be reached: never all of it
    f32 GetNow(const Range& a_rRange) const;
    void SetLevel(u32 a_ui32Level);

    void Show();
    void Hide();
    void PlaySound(Sound a_eSound);
    CKVector3 Travel(const CKVector3& a_vInput, const CKVector3& a_vPosition, f32 a_fTime);
    void ChooseChased(const CKVector3& a_vPosition);
    void Turn(const CKVector3& a_vPosition, f32 a_fTime);
    void TiltRing(f32 a_fTime);
    void Catch(const CKVector3& a_vPosition);
    bool IsCaught(const CKHkQ4Enemy& a_rEnemy) const;
    void CreditZone(f32 a_fTime);
    void LiftCaught(const CKVector3& a_vPosition, f32 a_fTime);
    void StrikeBolt();
    void StrikeArc(f32 a_fTime);

    u32 m_ui32Level = 0;
    u32 m_ui32Presses = 0;
    f32 m_fPressTimer = 0.0f;
    CKVector3 m_vTravel; // the way it moves, at most 1 long
    CKVector3 m_vFunnel;
    f32 m_fSpinAngle = 0.0f;  // degrees
    f32 m_fOrbitAngle = 0.0f; // radians
    CKApproach m_WidthNow;
    CKApproach m_RingScale;
    f32 m_fRingAngle = 0.0f;
    f32 m_fRingTurn = 1.0f;
    const CKHkQ4Enemy* m_pChased = nullptr;
    std::vector<Caught> m_aCaught;
    f32 m_fCreditTimer = 0.0f;
    CKFxBase* m_pBody = nullptr;
    CKElectricArcNodeFx* m_pBolt = nullptr;
    CKVector3 m_vBoltEnd;
    f32 m_fArcTimer = 0.0f;
};
