#pragma once

// Marks in the world what is aimed at: a sign that fades in, then breathes and turns, and fades out when it is given
// up.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CKTargetCursorFxData : public CKClass<CKTargetCursorFxData, CKFxDataBase, 12, 281>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // scripts can't aim

    // Turns in degrees per second, alphas 0 to 255.
    f32 m_fFadeInTime = 0.2f;
    f32 m_fFadeOutTime = 0.2f;
    u8 m_ui8FadeInStartAlpha = 0;
    u8 m_ui8FadeInEndAlpha = 255;
    u8 m_ui8FadeOutEndAlpha = 0;
    f32 m_fFadeInStartScale = 2.0f;
    f32 m_fFadeInEndScale = 1.0f;
    f32 m_fFadeOutEndScale = 1.5f;
    f32 m_fFadeInTurnSpeed = 360.0f;
    f32 m_fFadeOutTurnSpeed = 360.0f;
    f32 m_fPulseMinScale = 0.9f;
    f32 m_fPulseMaxScale = 1.1f;
    f32 m_fPulseScaleSpeed = 0.6f;
    u8 m_ui8PulseMinAlpha = 160;
    u8 m_ui8PulseMaxAlpha = 255;
    f32 m_fPulseAlphaSpeed = 300.0f;
    f32 m_fPulseTurnSpeed = 90.0f;
    CKVector3 m_vOffset; // from the target, as seen from the camera; z leads away from it
    f32 m_fNearDistance = 4.0f;
    f32 m_fNearFactor = 0.6f; // of the size
    f32 m_fFarDistance = 25.0f;
    f32 m_fFarFactor = 2.5f;
};

class CKTargetCursorNodeFx : public CKClass<CKTargetCursorNodeFx, CKNodeFxBase, 12, 280>
{
public:
    enum CursorFlag : u8
    {
        k_FadingIn = 1 << 2,
        k_FadingOut = 1 << 3,
        k_Growing = 1 << 4, // else shrinking
        k_Rising = 1 << 5,  // its alpha
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Prepare() override;
    void Stop() override;
    void OnReleased() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner); // every frame
    void FadeIn(const CKBaseObject* a_pOwner);                                 // again, for another target
    void FadeOut(const CKBaseObject* a_pOwner, bool a_bAtOnce = false);
    void FadeOutAndRelease(const CKBaseObject* a_pOwner, bool a_bAtOnce = false);

    CNode* m_pCursorNode = nullptr; // seen from behind: its `at` leads away from the viewer

private:
    const CKTargetCursorFxData& GetData() const { return *static_cast<const CKTargetCursorFxData*>(m_pFxData); }
    void ContinueFadeIn();
    void ContinueFadeOut();
    void Pulse(f32 a_fSeconds);
    void Swing(f32& a_rfValue, CursorFlag a_eUpwards, f32 a_fStep, f32 a_fLow, f32 a_fHigh);
    void Place();

    CKVector3 m_vPoint;
    f32 m_fTimeLeft = 0.0f; // of the fade
    f32 m_fAlpha = 0.0f;
    f32 m_fScale = 1.0f;
    f32 m_fAngle = 0.0f;
    f32 m_fFadeOutAlpha = 0.0f; // where the fade began
    f32 m_fFadeOutScale = 1.0f;
};
