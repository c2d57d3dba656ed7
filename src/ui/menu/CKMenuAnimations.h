#pragma once

// What moves on a screen beside its movie: widgets that sway and pulse, models that turn, particles. Each acts only
// while the place that it belongs to is seen.

#include "core/CKApproach.h"
#include "core/CKMath.h"

#include <vector>

class CFlashHotSpot;
class CKBaseObject;
class CKBodyIo;
class CKFlashObjectBase;
class CKFlashUI;
class CNode;
class CParticlesNodeFx;
class CWidget2dBase;

// A model that turns to and fro, and grows for a moment.
struct CKMenuNodeAnim
{
    void TransferBody(CKBodyIo& a_rIo);
    void Reset();
    void Animate(f32 a_fSeconds);

    CFlashHotSpot* m_pHotSpot = nullptr;
    CNode* m_pNode = nullptr;
    CKVector3 m_vAmplitude; // degrees
    CKVector3 m_vFrequency; // radians a second
    CKVector3 m_vPhase;
    f32 m_fRatePeak = 1.0f; // where the rate turns back to 1
    CKApproach m_Rate;
    f32 m_fScalePeak = 1.0f;
    CKApproach m_Scale;
    f32 m_fBaseScale = 1.0f;
    f32 m_fTime = 0.0f;
};

// A widget whose scale sways, or pulses once.
struct CKMenuWidgetAnim
{
    void TransferBody(CKBodyIo& a_rIo);
    void Reset();
    void Animate(f32 a_fSeconds);

    void StartWobble(); // from its beginning
    void StartPulse();

    CFlashHotSpot* m_pHotSpot = nullptr;
    CWidget2dBase* m_pWidget = nullptr;
    CKVector2 m_vAmplitude;
    CKVector2 m_vFrequency; // radians a second
    CKVector2 m_vPhase;
    CKApproach m_PulseScale;
    f32 m_fPulseScalePeak = 1.0f;
    CKApproach m_PulseRate;
    f32 m_fPulseRatePeak = 1.0f;
    f32 m_fRate = 1.0f; // while m_bRateOn
    bool m_bWobbleOn = false;
    bool m_bPulseOn = false; // ends by itself
    bool m_bRateOn = false;  // beats faster: a gauge is low
    f32 m_fBase = 1.0f;      // scale at rest
    f32 m_fTime = 0.0f;
};

// Particles that a message of the movie switches on for a while.
struct CKMenuTimedEffect
{
    void TransferBody(CKBodyIo& a_rIo);
    void SetOn(bool a_bOn);

    CParticlesNodeFx* m_pEffect = nullptr;
    CKBaseObject* m_pShowKey = nullptr;
    CKBaseObject* m_pHideKey = nullptr;
    f32 m_fDuration = 0.0f;
    CFlashHotSpot* m_pHotSpot = nullptr;
    f32 m_fTimeLeft = 0.0f; // 0: off
};

// One particle for each place in the list that is seen.
struct CKMenuMarkerGroup
{
    struct Marker
    {
        CKFlashObjectBase* m_pPlace = nullptr; // null: free
        CKVector2 m_vOffset;
    };

    void TransferBody(CKBodyIo& a_rIo);
    void Clear(); // the file's own stay
    // In the first free place. False: all are taken.
    bool Add(CKFlashObjectBase* a_pPlace, CKVector2 a_vOffset = {});
    void Show(bool a_bPaused); // once a frame

    CParticlesNodeFx* m_pEffect = nullptr;
    u32 m_ui32FirstFree = 0; // those before it come from the file
    std::vector<Marker> m_aMarkers;
    bool m_bClearAfterFrame = false;
};

class CKMenuAnimations
{
public:
    void TransferBody(CKBodyIo& a_rIo);
    void Reset();
    void ResetMarkers();
    void CoverMarkers(bool a_bCovered); // while the screen is paused
    void OnMessage(const CKBaseObject* a_pKey, bool a_bInBlockedFrame);
    void Animate(f32 a_fSeconds, const CKFlashUI& a_rMovie);

    CKMenuWidgetAnim* FindWidgetAnim(const CKBaseObject* a_pWidget); // null when it has none

    std::vector<CKMenuNodeAnim> m_NodeAnims;
    std::vector<CKMenuWidgetAnim> m_WidgetAnims;
    std::vector<CKMenuTimedEffect> m_TimedEffects;
    std::vector<CKMenuMarkerGroup> m_MarkerGroups; // as many as the screen's class says
};
