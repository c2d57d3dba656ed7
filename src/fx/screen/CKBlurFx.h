#pragma once

// The picture blurs, for a while or until it is stopped. There is one blur: whoever asks last has it.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "render/curves/CKKeyArray.h"

class CBlurData;
class CPostRenderingFx;

class CKBlurFxData : public CKClass<CKBlurFxData, CKFxDataBase, 12, 10>
{
public:
    enum BlurFlag : u8
    {
        k_Timed = 1 << 0, // ends after its duration; until then the opacity follows its curve
    };

    void Unload() override { m_Opacity.m_aKeys.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays and stops

    CBlurData* m_pBlur = nullptr;
    u8 m_ui8BlurFlags = 0;
    f32 m_fDuration = 0.0f;
    CKKeyArray m_Opacity; // 0 to 1; without keys it stays as it is
};

class CKBlurNodeFx : public CKClass<CKBlurNodeFx, CKNodeFxBase, 12, 12>
{
public:
    void Prepare() override;
    void Stop() override;
    void OnReleased() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

private:
    const CKBlurFxData& GetData() const { return static_cast<const CKBlurFxData&>(*m_pFxData); }
    CPostRenderingFx* GetOwnPass() const; // null when somebody else has it
    void FollowCurve();

    f32 m_fTime = 0.0f;
};
