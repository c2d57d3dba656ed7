#pragma once

// A flickering bolt between two points, with a branch at its side.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "platform/gfx/Mesh.h"
#include "render/curves/CKKeyArray.h"

#include <span>

class CKElectricArcFxData : public CKClass<CKElectricArcFxData, CKFxDataBase, 12, 93>
{
public:
    enum ArcFlag : u8
    {
        k_WanderingBranch = 1 << 0, // to both sides
        k_RandomLife = 1 << 1,
        k_Bent = 1 << 2,        // along the curve
        k_ScalesWidth = 1 << 3, // with its length
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    f32 m_fLife = 0.25f;
    f32 m_fLifeSpread = 0.0f;
    f32 m_fHalfWidth = 0.08f;
    f32 m_fAmplitude = 0.35f;     // of the bolt's bends
    f32 m_fFlickerPeriod = 0.05f; // seconds that a shape lasts
    f32 m_fBranchLength = 0.4f;   // at most
    f32 m_fBranchWidth = 0.6f;    // of the bolt's
    f32 m_fBranchSpread = 0.3f;
    f32 m_fFadeInRate = 4000.0f; // alpha per second, of 255
    f32 m_fFadeOutRate = 1500.0f;
    u8 m_ui8TextureRow = 1; // of those that the texture has, from 1 on
    u8 m_ui8ArcFlags = 0;
    CKKeyArray m_Bend; // aside, over the way from 0 to 1
};

class CKElectricArcNodeFx : public CKClass<CKElectricArcNodeFx, CKNodeFxBase, 12, 89>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetEndPoints(const CKVector3& a_vStart, const CKVector3& a_vEnd, const CKBaseObject* a_pOwner);
    void SetStartPoint(const CKVector3& a_vStart, const CKBaseObject* a_pOwner);

    // The node's strip has a pair of vertices at each end of a segment: those of the bolt, then those of the branch.
    u8 m_ui8NumSegments = 0;
    u8 m_ui8NumBranchSegments = 0;
    u8 m_ui8NumTextureRows = 1;

private:
    const CKElectricArcFxData& GetData() const { return *static_cast<const CKElectricArcFxData*>(m_pFxData); }
    gfx::Mesh* GetStrip() const; // null when it doesn't fit
    void ChooseTextureRow();
    void Reshape();
    void WriteBranch(std::span<CKVector3> a_avVertices, const CKVector3& a_vFrom, const CKVector3& a_vAlong) const;
    f32 GetRandomBend(f32 a_fPlace) const;
    void Place();
    void Fade(f32 a_fFrameTime);

    CKVector3 m_vStart;
    CKVector3 m_vEnd = {0.0f, 0.0f, 1.0f};
    f32 m_fTime = 0.0f;
    f32 m_fLifetime = 0.0f;
    f32 m_fShapeTime = 0.0f;
    u32 m_ui32BranchAt = 0; // the segment where it begins
    f32 m_fAlpha = 0.0f;
};
