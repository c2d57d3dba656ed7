#include "fx/nodes/CGlowNodeFx.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"

#include <algorithm>

static const CKClassDescriptor<CGlowNodeFx> s_Descriptor;

namespace
{
// Above 0: one sees it from the front.
f32 GetFacing(const CKVector3& a_vPoint, const CKVector3& a_vDirection)
{
    CKVector3 vToEye = Pages().m_pViewManager->m_pCameraNode->GetWorldPosition() - a_vPoint;
    NormalizeVector3(vToEye);
    return DotVector3(vToEye, a_vDirection);
}

CKColour WithAlpha(CKColour a_Colour, f32 a_fAlpha)
{
    return {a_Colour.r, a_Colour.g, a_Colour.b, u8(std::clamp(a_fAlpha, 0.0f, 255.0f))};
}
} // namespace

void CGlowNodeFx::Unload()
{
    m_avPoints.clear();
    m_avDirections.clear();
    m_pTexture = nullptr;
    Super::Unload();
}

void CGlowNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 count = u32(m_avPoints.size());
    a_rIo.Fields(count, m_fSize, m_Colour);
    a_rIo.Elements(m_avPoints, count);
    if (m_ui32Flags & k_OwnDirections)
        a_rIo.Elements(m_avDirections, count);
    a_rIo.Fields(m_pTexture, m_fSizeThreshold, m_fSizeFlicker, m_fAlphaThreshold, m_ui8AlphaMiddle, m_ui8AlphaSpread);
}

void CGlowNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(this, gfx::ParticleTank::k_Positions);
    if (a_eContext != CKLoadContext::Level || !pTank)
        return;
    pTank->m_vSize = {m_fSize, m_fSize};
    pTank->m_fRotation = 0.0f;
    pTank->SetColour(m_Colour);
    std::ranges::fill(pTank->m_aColours, m_Colour);
    std::ranges::fill(pTank->m_aSizes, pTank->m_vSize);
    if (m_pTexture)
    {
        pTank->SetUvRect({0.0f, 0.0f, 1.0f, 1.0f});
        pTank->m_pMaterial->m_pTexture = m_pTexture;
    }
    PlacePoints(*pTank);
}

void CGlowNodeFx::PlacePoints(gfx::ParticleTank& a_rTank)
{
    a_rTank.m_ui32Active = std::min(u32(m_avPoints.size()), a_rTank.GetCapacity());
    for (u32 i = 0; i < a_rTank.m_ui32Active; ++i)
        a_rTank.m_aPositions[i] =
            m_ui32Flags & k_PointsOnNode ? TransformPoint(GetWorldMatrix(), m_avPoints[i]) : m_avPoints[i];
    static_cast<CParticleGeometry*>(m_pFirstGeometry)->ComputeBounds();
}

void CGlowNodeFx::QueueForRender(const CRenderView& a_rView)
{
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(this, gfx::ParticleTank::k_Positions);
    if (pTank && (m_ui32Flags & k_PointsOnNode) && !IsHidden())
        PlacePoints(*pTank);
    Super::QueueForRender(a_rView);
    if (!pTank || !IsInPicture() || !a_rView.m_rTimer.IsRunning() || !(m_ui32Flags & (k_Directed | k_Flickers)))
        return;
    m_aFlickers.resize(std::max<std::size_t>(m_avDirections.size(), 1));
    if (m_ui32Flags & k_Flickers)
        FlickerOn(a_rView.m_rTimer);
    if ((m_ui32Flags & k_Directed) && (m_ui32Flags & k_OwnDirections))
        ShineEach(*pTank);
    else
        Shine(*pTank);
}

// As quickly on every machine.
void CGlowNodeFx::FlickerOn(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFlickerPeriod = 1.0f / 30.0f;
    m_fFlickerWait -= a_rTimer.FrameTime();
    if (m_fFlickerWait > 0.0f)
        return;
    m_fFlickerWait = std::max(m_fFlickerWait + k_fFlickerPeriod, 0.0f);
    std::ranges::generate(m_aFlickers, [this] { return MakeFlicker(); });
}

CGlowNodeFx::Flicker CGlowNodeFx::MakeFlicker() const
{
    Flicker flicker;
    if (RandFraction() >= m_fAlphaThreshold)
        flicker.m_fAlpha = RandAround(m_ui8AlphaMiddle, m_ui8AlphaSpread);
    if (RandFraction() < m_fSizeThreshold)
        return flicker;
    const f32 width = RandAround(1.0f, m_fSizeFlicker);
    flicker.m_vSize = {width, m_ui32Flags & k_KeepsShape ? width : RandAround(1.0f, m_fSizeFlicker)};
    return flicker;
}

// Seen from behind, it stays as it was.
void CGlowNodeFx::Shine(gfx::ParticleTank& a_rTank) const
{
    const f32 facing = m_ui32Flags & k_Directed ? GetFacing(GetWorldPosition(), GetWorldMatrix().right) : 1.0f;
    if (facing <= 0.0f)
        return;
    const Look look = MakeLook(facing, m_aFlickers.front());
    a_rTank.m_vSize = look.m_vSize;
    a_rTank.m_fRotation = look.m_fRotation;
    a_rTank.SetColour(WithAlpha(m_Colour, look.m_fAlpha));
}

void CGlowNodeFx::ShineEach(gfx::ParticleTank& a_rTank) const
{
    const u32 count = std::min(a_rTank.m_ui32Active, u32(m_avDirections.size()));
    for (u32 i = 0; i < count; ++i)
    {
        const CKVector3 vDirection =
            m_ui32Flags & k_PointsOnNode ? TransformVector(GetWorldMatrix(), m_avDirections[i]) : m_avDirections[i];
        const f32 facing = GetFacing(a_rTank.m_aPositions[i], vDirection);
        const Look look = facing > 0.0f ? MakeLook(facing, m_aFlickers[i]) : Look();
        if (!a_rTank.m_aSizes.empty())
            a_rTank.m_aSizes[i] = look.m_vSize;
        if (!a_rTank.m_aColours.empty())
            a_rTank.m_aColours[i] = WithAlpha(m_Colour, look.m_fAlpha);
        if (!a_rTank.m_afRotations.empty())
            a_rTank.m_afRotations[i] = look.m_fRotation;
    }
}

CGlowNodeFx::Look CGlowNodeFx::MakeLook(f32 a_fFacing, const Flicker& a_rFlicker) const
{
    const f32 strength = a_fFacing * a_fFacing;
    Look look = {a_rFlicker.m_vSize * m_fSize, f32(m_Colour.a)};
    if (m_ui32Flags & k_DirectedSize)
        look.m_vSize = look.m_vSize * strength;
    if (m_ui32Flags & k_DirectedAlpha)
        look.m_fAlpha *= strength;
    if (m_ui32Flags & k_DirectedRotation)
        look.m_fRotation = k_fPi * strength;
    if (a_rFlicker.m_fAlpha != k_fOwnAlpha)
        look.m_fAlpha = m_ui32Flags & k_Directed ? std::min(look.m_fAlpha, a_rFlicker.m_fAlpha) : a_rFlicker.m_fAlpha;
    return look;
}
