#pragma once

// Ripples behind somebody who swims: the faster, the more of them.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CKSrvFxParticlesAccessor;

class CKWaterWaveFxData : public CKClass<CKWaterWaveFxData, CKFxDataBase, 12, 238>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    f32 GetInterval(f32 a_fSpeed) const;

    f32 m_fIntervalAtRest = 0.5f; // seconds from ripple to ripple; none at the top speed
    f32 m_fTopSpeed = 4.0f;
};

class CKWaterWaveNodeFx : public CKClass<CKWaterWaveNodeFx, CKNodeFxBase, 12, 239>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void MoveTo(const CKVector3& a_vPoint, const CKBaseObject* a_pOwner); // in every frame
    void StopEmitting(const CKBaseObject* a_pOwner);

    void Prepare() override;
    void Stop() override;
    void OnReleased() override { Stop(); }
    void UpdateEffect(const CKTimer& a_rTimer) override;

    CKSrvFxParticlesAccessor* m_pSource = nullptr;

private:
    f32 m_fSinceRipple = 0.0f;
    CKVector3 m_vPoint;
    CKVector3 m_vLastPoint;
};
