#pragma once

// A single sprite that follows a point, turns, and may flicker in size.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "platform/gfx/Texture.h"

class CKQuadFxData : public CKClass<CKQuadFxData, CKFxDataBase, 12, 95>
{
public:
    void Unload() override { m_pTexture = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    gfx::Ref<gfx::Texture> m_pTexture;
    CKVector2 m_vSize = {0.5f, 0.5f};
    f32 m_fTurnRate = 0.0f;   // radians per second,
    i8 m_i8TurnDirection = 1; // 1, -1 or 0
    bool m_bFlickers = false;
    f32 m_fFlicker = 0.0f; // by this share of the size
    CKColour m_Colour;

    const CKVector3* m_pPosition = nullptr; // of the next play, in the world; his who plays it
};

class CKQuadNodeFx : public CKClass<CKQuadNodeFx, CKNodeFxBase, 12, 94>
{
public:
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override;
    void Stop() override;
    void OnReleased() override { Stop(); }
    void UpdateEffect(const CKTimer& a_rTimer) override;

private:
    const CKVector3* m_pPosition = nullptr;
    f32 m_fAngle = 0.0f;
};
