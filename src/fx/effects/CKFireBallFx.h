#pragma once

// A burning shape that flies with a thing and leaves a tail of fire behind it.

#include "core/CKMath.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CParticlesNodeFx;
class CSGMovable;

class CKFireBallFxData : public CKClass<CKFireBallFxData, CKFxDataBase, 12, 206>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    f32 m_fScrollSpeedV = 0.8f; // of the texture, per second
    f32 m_fScrollSpeedU = 0.0f;
    f32 m_fWidth = 0.4f;
    f32 m_fHeight = 0.9f;         // along its flight
    f32 m_fFadeInSpeed = 1000.0f; // of the alpha, 0 to 255, per second
    f32 m_fFadeOutSpeed = 1000.0f;
};

class CKFireBallNodeFx : public CKClass<CKFireBallNodeFx, CKNodeFxBase, 12, 207>
{
public:
    enum FireBallFlag : u8
    {
        k_FadingOut = 1 << 3,
        k_ForeignTrail = 1 << 5, // in the file: somebody else shows and moves the trail
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Prepare() override;
    void Stop() override;
    void OnReleased() override { BeginToFade(); }
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetTarget(CSGMovable* a_pTarget, const CKBaseObject* a_pOwner);            // what it flies with
    void SetDirection(const CKVector3& a_vDirection, const CKBaseObject* a_pOwner); // of the flight
    void FadeOut(const CKBaseObject* a_pOwner);

    CParticlesNodeFx* m_pTrail = nullptr;

private:
    const CKFireBallFxData& GetData() const { return *static_cast<const CKFireBallFxData*>(m_pFxData); }
    bool HasOwnTrail() const { return m_pTrail && !(m_ui8FileFlags & k_ForeignTrail); }
    void BeginToFade();
    void ScrollTexture(f32 a_fSeconds);
    void Place();
    void Fade(f32 a_fSeconds);

    u32 m_ui32Reserved = 0; // kept for the file
    u8 m_ui8FileFlags = 0;
    CSGMovable* m_pTarget = nullptr;
    CKVector3 m_vTail; // against the flight; none: it lies as its target does
    f32 m_fAlpha = 0.0f;
};
