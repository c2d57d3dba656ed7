#pragma once

// Glowing streaks that spray from a place: once, or again and again for a while.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "platform/gfx/Texture.h"
#include "render/CDrawMode.h"
#include "render/curves/CKColorBlend.h"

#include <array>
#include <vector>

class CKSparkFxData : public CKClass<CKSparkFxData, CKFxDataBase, 12, 147>
{
public:
    enum SparkFlag : u16
    {
        k_RandomColours = 1 << 0, // between the first and the second one
        k_SingleBurst = 1 << 1,
        k_Endless = 1 << 2, // bursts go on until somebody stops them
    };

    void Unload() override { m_pTexture = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    // k_MsgPlay with a marker: there.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    f32 m_fDuration = 0.0f; // new bursts for so long
    gfx::Ref<gfx::Texture> m_pTexture;
    CDrawMode m_eDrawMode = CDrawMode::Additive;
    // A spread of v means a random value from -v to v on top.
    f32 m_fSpeed = 7.0f;
    f32 m_fSpeedSpread = 3.0f;
    CKVector3 m_vAccel = {0.0f, -9.8f, 0.0f}; // only bends the flight
    CKVector3 m_vAccelSpread;
    f32 m_fLife = 0.4f;
    f32 m_fLifeSpread = 0.15f;
    f32 m_fInterval = 0.1f; // between bursts
    f32 m_fIntervalSpread = 0.0f;
    u8 m_ui8BurstCount = 24;
    CKVector2 m_vStartSize = {0.25f, 0.03f}; // along the flight and across
    CKVector2 m_vStartSizeSpread;
    CKVector2 m_vEndSize = {0.25f, 0.03f};
    CKVector2 m_vEndSizeSpread;
    CKVector3 m_vDirection = k_vWorldUp; // along the placement's axes
    CKVector3 m_vDirectionSpread = {1.0f, 1.0f, 1.0f};
    f32 m_fDrag = 0.02f;
    CKVector3 m_vPositionSpread; // full extents, along the placement's axes
    std::array<CKColour, 2> m_aStartColours = {{{255, 240, 160, 255}, {255, 240, 160, 255}}};
    std::array<CKColour, 2> m_aEndColours = {{{255, 60, 10, 0}, {255, 60, 10, 0}}};
    u16 m_ui16SparkFlags = k_SingleBurst;

    CKMatrix m_Placement; // of the next play, in the world
};

class CKSparkNodeFx : public CKClass<CKSparkNodeFx, CKNodeFxBase, 12, 145>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override; // with the first burst
    void Stop() override;
    void OnReleased() override { m_bEndless = false; }
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetPlacement(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner); // of the bursts to come

    u32 m_ui32Capacity = 0; // sparks at the same time

private:
    struct Spark
    {
        CKVector3 m_vPosition;
        CKVector3 m_vDirection; // unit
        CKVector3 m_vAccel;
        CKVector2 m_vSize;
        CKVector2 m_vGrowth; // per second
        f32 m_fSpeed = 0.0f;
        f32 m_fLifeLeft = 0.0f;
        CKColorBlend m_Colour;
    };

    const CKSparkFxData& GetData() const { return *static_cast<const CKSparkFxData*>(m_pFxData); }
    void Burst();
    Spark CreateSpark() const;
    void Fly(Spark& a_rSpark, f32 a_fSeconds) const;
    void WriteTank() const;

    CKMatrix m_Placement;
    bool m_bEndless = false;
    std::vector<Spark> m_aSparks;
    f32 m_fTimeLeft = 0.0f;
    f32 m_fUntilBurst = 0.0f;
};
