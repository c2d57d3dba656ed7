#pragma once

// A model that widens, flattens and fades: the ring that runs over the ground from a blast. It may strike whoever it
// reaches.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "fx/effects/CKBlastSphere.h"
#include "render/curves/CKKeyArray.h"

class CKShockWaveFxData : public CKClass<CKShockWaveFxData, CKFxDataBase, 12, 196>
{
public:
    enum ShockWaveFlag : u8
    {
        k_HeightFactor = 1 << 1,
        k_WidthFactor = 1 << 2,
        k_FacesCamera = 1 << 3,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    // k_MsgPlay with a marker: there, along its direction.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    f32 m_fDuration = 0.5f;
    f32 m_fScrollSpeed = 0.0f; // of the texture, along u
    // Over the share of the duration that has passed; a key at 0 comes first.
    CKKeyArray m_Width;
    CKKeyArray m_Height;
    CKKeyArray m_Alpha;
    u8 m_ui8ShockWaveFlags = 0;
    f32 m_fMaxRadius = 0.0f; // of the sphere that strikes
    f32 m_fRadiusGrowth = 0.0f;

    // Set by who plays it.
    f32 m_fWidthFactor = 1.0f;
    f32 m_fHeightFactor = 1.0f;
    u32 m_ui32VolumeValue = 0; // the number by which those who are hit know the attack
};

class CKShockWaveNodeFx : public CKClass<CKShockWaveNodeFx, CKNodeFxBase, 12, 195>
{
public:
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetPosition(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner);
    void SetDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner); // it spreads across it
    // Whose attack it is; without an owner it strikes nobody.
    void SetVolumeOwner(CKBaseObject* a_pVolumeOwner, const CKBaseObject* a_pOwner);
    void SetVolumeKind(u8 a_ui8Kind, const CKBaseObject* a_pOwner);
    void SetVolumeMask(u16 a_ui16Mask, const CKBaseObject* a_pOwner);
    void Start(const CKBaseObject* a_pOwner);

private:
    const CKShockWaveFxData& GetData() const { return *static_cast<const CKShockWaveFxData*>(m_pFxData); }
    CKMatrix* GetTextureTransform() const;
    void Shape();
    CKMatrix MakeFrame() const;

    f32 m_fTime = 0.0f;
    CKVector3 m_vDirection; // none: upright
    CKVector3 m_vSide;
    f32 m_fTurn = 0.0f; // a chance, so that no two look alike
    CKBlastSphere m_Sphere;
};
