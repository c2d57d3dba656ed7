#pragma once

// The whirlwind that two heroes become together. Whoever presses fast enough makes it grow, level by level; it catches
// enemies, who circle and rise in it until it throws them out at the top.

#include "core/CKCpntBase.h"
#include "core/CKMath.h"
#include "script/CKEventList.h"

class CColorizedScreenFx;
class CKFxDataBase;
class CKNodeFxBase;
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
    void StartSpin();
    void BeginSpin(const CKVector3& a_vPosition, const CKVector3& a_vDirection);
    void UpdateSpin(bool a_bBoost);
    CKVector3 SteerSpin(const CKVector3& a_vInput, const CKVector3& a_vPosition); // how far it moves in this frame
    void EndSpin();
    bool IsOver() const { return m_fElapsed > m_fDuration; }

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
    CKNodeFxBase* m_pHdrFx = nullptr;
    CColorizedScreenFx* m_pOverlayFx = nullptr;

    f32 m_fElapsed = 0.0f;
};
