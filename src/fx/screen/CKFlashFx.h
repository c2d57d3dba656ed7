#pragma once

// A picture lights up, stays for a moment and goes out. It may move, grow and turn meanwhile.

#include "fx/CKFxDataBase.h"
#include "fx/CKNode2dFxBase.h"
#include "render/curves/CKColorBlend.h"

class CKFlashFxData : public CKClass<CKFlashFxData, CKFxDataBase, 12, 92>
{
public:
    enum Phase : u8
    {
        k_FadeIn,
        k_Hold,
        k_FadeOut,
        k_PhaseCount,
    };

    void Unload() override { m_pTexture = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays

    gfx::Ref<gfx::Texture> m_pTexture;
    CKColour m_Color;
    CDrawMode m_eDrawMode = CDrawMode::Additive;

    // Phases without time are left out. The hold lasts as long as it says, the others until the alpha is there.
    f32 m_fFadeInTime = 1.0f;
    f32 m_fFadeInSpeed = 2000.0f; // of the alpha, up to 255, in a second; 0: at once
    f32 m_fHoldTime = 0.05f;
    f32 m_fFadeOutTime = 1.0f;
    f32 m_fFadeOutSpeed = 700.0f;

    // In parts of the picture, from its lower left corner, and in degrees. These bytes have a bit for each phase in
    // which it moves.
    u8 m_ui8MovePhases = 0;
    u8 m_ui8ResizePhases = 0;
    u8 m_ui8RotatePhases = 0;
    CKVector2 m_vStartPosition = {0.5f, 0.5f};
    CKVector2 m_vEndPosition = {0.5f, 0.5f};
    CKVector2 m_vRandomOffset; // anywhere along this way, to both sides
    f32 m_fMoveSpeed = 0.0f;
    CKVector2 m_vStartSize = {1.0f, 1.0f};
    CKVector2 m_vEndSize = {1.0f, 1.0f};
    CKVector2 m_vSizeSpeed; // may lead away from the end, too
    f32 m_fStartAngle = 0.0f;
    f32 m_fRotationSpeed = 0.0f;
    f32 m_fReserved = 0.0f; // kept for the file
};

class CKFlashNode2dFx : public CKClass<CKFlashNode2dFx, CKNode2dFxBase, 12, 87>
{
public:
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

private:
    const CKFlashFxData& GetData() const { return static_cast<const CKFlashFxData&>(*m_pFxData); }
    void EnterPhase(u8 a_ui8Earliest); // the first one from there on that has time
    bool IsPhaseOver() const;
    void Move(f32 a_fSeconds);
    void Place() { PlacePicture(m_Color.GetColor(), m_vSize, m_vPosition, m_fAngle); }

    u8 m_ui8Phase = 0;
    f32 m_fPhaseTime = 0.0f;
    CKColorBlend m_Color;
    CKVector2 m_vSize;
    CKVector2 m_vPosition;
    CKVector2 m_vEndPosition;
    f32 m_fAngle = 0.0f;
};
