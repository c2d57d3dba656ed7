#pragma once

// Somebody falls into the water: a ring widens, a crown rises, and drops fly.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "render/curves/CKKeyArray.h"

#include <array>

class CKSrvFxParticlesAccessor;

class CKWaterSplashFxData : public CKClass<CKWaterSplashFxData, CKFxDataBase, 12, 240>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    // The curves go by the seconds since the splash.
    f32 m_fDuration = 0.8f;
    CKKeyArray m_Width; // scale of both nodes
    std::array<CKKeyArray, 2> m_aHeights;
    CKKeyArray m_Alpha; // 0 to 255
};

class CKWaterSplashNodeFx : public CKClass<CKWaterSplashNodeFx, CKNodeFxBase, 12, 241>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override { Hide(); }

    void Splash(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner);

    void Show() override;
    void Hide() override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    CNode* m_pSecondNode = nullptr;
    std::array<CKSrvFxParticlesAccessor*, 2> m_apSources{};

private:
    void Shape(const CKWaterSplashFxData& a_rData);

    f32 m_fTime = 0.0f;
};
