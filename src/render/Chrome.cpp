#include "render/Chrome.h"

#include "core/CKYellowPages.h"
#include "platform/gfx/Atomic.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/Immediate.h"
#include "render/CKGraphic.h"
#include "render/CKPBuffer.h"
#include "render/CMaterial.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"

namespace
{
using Vertices = std::span<gfx::WorldVertex>;

void SetColours(Vertices a_aVertices, const gfx::Mesh& a_rMesh, CKColour a_Tint)
{
    const bool prelit = a_rMesh.m_aColours.size() == a_aVertices.size();
    const auto multiply = [](u32 a_ui32A, u32 a_ui32B) { return a_ui32A * a_ui32B / 255; };
    for (std::size_t i = 0; i < a_aVertices.size(); ++i)
    {
        const CKColour own = prelit ? a_rMesh.m_aColours[i] : CKColour();
        a_aVertices[i].argb = multiply(own.a, a_Tint.a) << 24 | multiply(own.r, a_Tint.r) << 16 |
                              multiply(own.g, a_Tint.g) << 8 | multiply(own.b, a_Tint.b);
    }
}

// A vertex shows what lies in the picture where its normal points, so far away.
void MapPicture(Vertices a_aVertices, f32 a_fReach)
{
    const CKMatrix view = Pages().m_pViewManager->m_pMainCamera->GetView();
    for (gfx::WorldVertex& rVertex : a_aVertices)
    {
        const CKVector3 vSeen = TransformPoint(view, rVertex.position + rVertex.normal * a_fReach);
        const f32 perDepth = vSeen.z != 0.0f ? 1.0f / vSeen.z : 0.0f;
        rVertex.u = vSeen.x * perDepth;
        rVertex.v = vSeen.y * perDepth;
    }
}

// The texture is a ball as the camera sees it. It has to repeat: these coordinates lie between -1 and 0.
void MapBall(Vertices a_aVertices)
{
    const CKMatrix& rView = Pages().m_pGraphic->m_pRenderer->m_ViewMatrix;
    for (gfx::WorldVertex& rVertex : a_aVertices)
    {
        const CKVector3 vNormal = TransformVector(rView, rVertex.normal);
        rVertex.u = -0.5f * vNormal.x - 0.5f;
        rVertex.v = -0.5f * vNormal.y - 0.5f;
    }
}

void DrawPass(Vertices a_aVertices, const gfx::Mesh& a_rMesh, gfx::Raster* a_pRaster, CDrawMode a_eMode)
{
    gfx::State& rState = gfx::GetState();
    rState.m_eSource = GetBlendFactors(a_eMode).m_eSource;
    rState.m_eDestination = GetBlendFactors(a_eMode).m_eDestination;
    rState.m_eAlphaTest = gfx::Compare::Always;
    gfx::DrawWorld(a_rMesh.m_bStrip ? gfx::Primitive::Strip : gfx::Primitive::Triangles, a_aVertices,
                   a_rMesh.m_aParts[0].m_aIndices, a_pRaster);
}

void DrawMirror(Vertices a_aVertices, const gfx::Mesh& a_rMesh, gfx::Raster& a_rPicture, f32 a_fReach)
{
    gfx::State& rState = gfx::GetState();
    rState.m_eCull = gfx::Cull::Back;
    rState.m_bDepthTest = true;
    rState.m_bDepthWrite = true;
    rState.m_eFilter = gfx::Filter::Linear;
    rState.m_eAddress = gfx::Address::Clamp;
    MapPicture(a_aVertices, a_fReach);
    DrawPass(a_aVertices, a_rMesh, &a_rPicture, CDrawMode::Opaque);
}

void DrawReflection(Vertices a_aVertices, const gfx::Mesh& a_rMesh, const gfx::Texture* a_pTexture)
{
    if (a_pTexture)
    {
        gfx::State& rState = gfx::GetState();
        const bool alike = a_pTexture->m_eAddressU == a_pTexture->m_eAddressV;
        rState.m_eFilter = a_pTexture->m_eFilter;
        rState.m_eAddress = alike ? a_pTexture->m_eAddressU : gfx::Address::None;
    }
    MapBall(a_aVertices);
    DrawPass(a_aVertices, a_rMesh, a_pTexture ? a_pTexture->GetRaster().Get() : nullptr, CDrawMode::Additive);
}
} // namespace

void DrawChrome(const gfx::Atomic& a_rAtomic, CMaterial& a_rMaterial)
{
    const gfx::Mesh& rMesh = *a_rAtomic.m_pMesh;
    if (rMesh.m_aParts.empty() || rMesh.m_aParts[0].m_aIndices.empty())
        return;
    static std::vector<gfx::WorldVertex> s_aVertices; // keeps its room; drawing has one thread
    if (s_aVertices.size() < rMesh.m_aPositions.size())
        s_aVertices.resize(rMesh.m_aPositions.size());
    const Vertices aVertices(s_aVertices.data(), rMesh.m_aPositions.size());
    a_rAtomic.PlaceVertices(aVertices);
    SetColours(aVertices, rMesh, a_rAtomic.GetMaterial() ? a_rAtomic.GetMaterial()->m_Colour : CKColour());

    const gfx::ScopedState states;
    if (gfx::Raster* pPicture = CKPBuffer::GetCopy(0))
        DrawMirror(aVertices, rMesh, *pPicture, a_rMaterial.m_fChromeScale);
    if (a_rMaterial.GetKind() == CMaterial::Kind::ChromeReflection)
        DrawReflection(aVertices, rMesh, a_rMaterial.GetEnvMapTexture());
    CKPBuffer::MarkCopyOutdated();
}
