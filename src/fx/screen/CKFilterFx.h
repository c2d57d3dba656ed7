#pragma once

// A colour or a picture lies over everything, and changes from its first colour to its last.

#include "fx/CKFxDataBase.h"
#include "fx/CKNode2dFxBase.h"
#include "render/curves/CKColorBlend.h"

class CKFilterFxData : public CKClass<CKFilterFxData, CKFxDataBase, 12, 104>
{
public:
    static constexpr u16 k_MsgFadeOut = 0x1B1E; // with the seconds that it takes

    void Unload() override { m_pTexture = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays and stops, too

    f32 m_fSpeed = 1.0f; // 1: a channel from nothing to full in a second
    CKColour m_StartColor = {255, 255, 255, 0};
    CKColour m_EndColor;
    gfx::Ref<gfx::Texture> m_pTexture;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    bool m_bOnce = false;   // over when the last colour is there; else it stays until somebody stops it
    u32 m_ui32Reserved = 0; // kept for the file
};

class CKFilterNode2dFx : public CKClass<CKFilterNode2dFx, CKNode2dFxBase, 12, 103>
{
public:
    void Prepare() override;
    void Stop() override;
    void OnReleased() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void FadeOut(f32 a_fSeconds, const CKBaseObject* a_pOwner); // and stop

private:
    CKColour GetColor() const;

    CKColorBlend m_Color;
    f32 m_fFadeTime = 0.0f; // 0: it doesn't fade
    f32 m_fFadeLeft = 0.0f;
};
