#pragma once

// A small pie that hangs over a thing and empties: how long, how much is left. It swells when the value changes.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "platform/gfx/Texture.h"
#include "render/curves/CKColorGradient.h"
#include "render/curves/CKKeyArray.h"

class CKCounterNodeFx;
class CParticlesNodeFx;
class CSGBranch;

class CKCounterFxData : public CKClass<CKCounterFxData, CKFxDataBase, 12, 355>
{
public:
    enum CounterMessage : u16 // beside those that play it, full, at a marker or over a target
    {
        k_MsgSetValue = 0x1B02,
        k_MsgAddValue = 0x1B03,
        k_MsgSubtractValue = 0x1B04,
        k_MsgClose = 0x1B05,
        k_MsgFill = 0x1B06,
    };
    enum CounterFlag : u8
    {
        k_SameSizeAnywhere = 1 << 0, // in the picture, between the two depths
        k_FollowsTarget = 1 << 1,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    void SetTarget(CSGBranch* a_pTarget); // null: it stands at its own place
    void AcquireNode();                   // shows it, unless it is shown or none is free
    void ReleaseNode();                   // it fades out
    void SetValue(f32 a_fValue);
    void AddValue(f32 a_fAmount); // these only while it is shown
    void SubtractValue(f32 a_fAmount) { AddValue(-a_fAmount); }
    void Pop(); // swells

    f32 GetFill() const { return m_fMaximum > 0.0f ? m_fValue / m_fMaximum : 0.0f; }
    CKVector3 GetPlace() const;

    CSGBranch* m_pTarget = nullptr;
    CKVector3 m_vPosition;
    f32 m_fHeightOffset = 0.0f;
    CKColorGradient m_Colours; // by what is left, 0 to 1
    f32 m_fScale = 0.6f;       // the pie's radius, in metres; of the same size anywhere: in quarters of the picture
    f32 m_fNearDepth = 4.0f;
    f32 m_fFarDepth = 25.0f;
    f32 m_fMaximum = 1.0f;
    f32 m_fFadeInTime = 0.3f;
    f32 m_fFadeOutTime = 0.3f;
    u8 m_ui8CounterFlags = 0;

private:
    CKCounterNodeFx* GetNode() const; // null unless it is shown

    f32 m_fValue = 1.0f;
};

class CKCounterNodeFx : public CKClass<CKCounterNodeFx, CKNodeFxBase, 12, 356>
{
public:
    enum CounterNodeFlag : u8
    {
        k_Closing = 1 << 2,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;
    void OnSectorUnload(u32 a_ui32Sector) override;

    void StartClosing(const CKBaseObject* a_pOwner); // fades out; then it is free
    void Pop();

    CNode* m_pGaugeNode = nullptr; // its first geometry is a pie, the second one a quad
    CParticlesNodeFx* m_pSteadyParticles = nullptr;
    CParticlesNodeFx* m_pBurstParticles = nullptr; // with every change
    gfx::Ref<gfx::Texture> m_pQuadTexture;
    gfx::Ref<gfx::Texture> m_pPieTexture;
    CKKeyArray m_Pop; // what it adds to the scale, by the share of its time
    f32 m_fPopDuration = 0.25f;

private:
    const CKCounterFxData& GetData() const { return *static_cast<const CKCounterFxData*>(m_pFxData); }
    void Fade(f32 a_fSeconds);
    void Fill();
    void Place();

    f32 m_fOpacity = 0.0f;
    f32 m_fPopTime = 0.0f;
};
