#pragma once

// A fountain, a cloud of dust or a puff, at a place or on a thing: for a while, once, or until it is stopped.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CParticlesNodeFx;
class CSGBranch;

class CKParticlesEffectFxData : public CKClass<CKParticlesEffectFxData, CKFxDataBase, 12, 131>
{
public:
    enum ParticlesFlag : u8
    {
        k_FromBones = 1 << 0, // on a figure
        k_RandomBones = 1 << 1,
        k_Timed = 1 << 2,
        k_Burst = 1 << 3,
        k_OnTarget = 1 << 4,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    // Of those that effects have in common: to play with a CKMarkerBeacon or with a node to hang from, and to stop.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    CKFullClassId GetNodeFxClassId() const override;

    // They begin it anew. One that is neither timed nor a burst goes on until it is stopped.
    void PlaceAt(const CKMatrix& a_rMatrix);
    void PlaceOn(CSGBranch& a_rNode, const CKMatrix& a_rOffset = {}); // with k_OnTarget
    void Stop() { StopHeld(); }
    bool IsLasting() const { return (m_ui8ParticleFlags & (k_Timed | k_Burst)) == 0; }

    f32 m_fDuration = 0.0f;
    u8 m_ui8ParticleFlags = 0;
    // Of the next play.
    bool m_bFlat = false; // seen by the 2D camera
    CKMatrix m_Placement;
    CSGBranch* m_pTarget = nullptr;

private:
    void Begin();
};

class CKParticlesEffectNodeFx : public CKClass<CKParticlesEffectNodeFx, CKNodeFxBase, 12, 127>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void Show() override;
    void Hide() override;
    void Prepare() override;
    void Stop() override;
    void OnReleased() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;
    void OnSectorUnload(u32 a_ui32Sector) override;

    void SetPlacement(const CKMatrix& a_rMatrix, const CKBaseObject* a_pOwner);

    CParticlesNodeFx* m_pParticleNode = nullptr;

private:
    const CKParticlesEffectFxData& GetData() const { return static_cast<CKParticlesEffectFxData&>(*m_pFxData); }
    void AttachTo(CSGBranch& a_rTarget);
    void SetFlat(bool a_bFlat);

    f32 m_fTimeLeft = 0.0f;
};
