#include "platform/gfx/Canvas.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Immediate.h"
#include "platform/gfx/State.h"

#include <cmath>

namespace gfx
{

void Canvas::Open(Camera& a_rCamera)
{
    a_rCamera.m_bRightIsRight = true;
}

void Canvas::SetMetric(f32 a_fWidth, f32 a_fHeight)
{
    m_vMetric = {a_fWidth, a_fHeight};
}

void Canvas::Push()
{
    m_aStack.push_back(m_Current);
}

void Canvas::Pop()
{
    if (m_aStack.empty())
        return;
    m_Current = m_aStack.back();
    m_aStack.pop_back();
}

void Canvas::SetIdentity()
{
    m_Current = Transform();
}

void Canvas::Translate(f32 a_fX, f32 a_fY)
{
    m_Current.m_vOrigin = Apply({a_fX, a_fY});
}

void Canvas::Scale(f32 a_fX, f32 a_fY)
{
    m_Current.m_vX = m_Current.m_vX * a_fX;
    m_Current.m_vY = m_Current.m_vY * a_fY;
}

void Canvas::Rotate(f32 a_fDegrees)
{
    f32 radians = a_fDegrees * k_fDegreesToRadians;
    f32 c = std::cos(radians);
    f32 s = std::sin(radians);
    const CKVector2 vX = m_Current.m_vX;
    const CKVector2 vY = m_Current.m_vY;
    m_Current.m_vX = vX * c + vY * s;
    m_Current.m_vY = vY * c - vX * s;
}

CKVector2 Canvas::Apply(const CKVector2& a_v) const
{
    const auto& [vX, vY, vOrigin] = m_Current;
    return vX * a_v.x + vY * a_v.y + vOrigin;
}

bool Canvas::FillSquare(const Brush& a_rBrush)
{
    Piece piece = {-0.5f, -0.5f, 0.5f, 0.5f, a_rBrush.m_aUvs, a_rBrush.m_aColours};
    return Fill({&piece, 1}, a_rBrush.m_pTexture.Get());
}

bool Canvas::Fill(std::span<const Piece> a_aPieces, const Texture* a_pTexture)
{
    if (!Camera::GetCurrent())
        return false;
    m_aVertices.clear();
    m_aIndices.clear();
    for (const Piece& rPiece : a_aPieces)
    {
        u16 first = u16(m_aVertices.size());
        AddVertex({rPiece.m_fLeft, rPiece.m_fTop}, rPiece.m_aColours[0], rPiece.m_aUvs[0]);
        AddVertex({rPiece.m_fRight, rPiece.m_fTop}, rPiece.m_aColours[1], rPiece.m_aUvs[1]);
        AddVertex({rPiece.m_fRight, rPiece.m_fBottom}, rPiece.m_aColours[2], rPiece.m_aUvs[2]);
        AddVertex({rPiece.m_fLeft, rPiece.m_fBottom}, rPiece.m_aColours[3], rPiece.m_aUvs[3]);
        for (u16 corner : {0, 3, 2, 0, 2, 1})
            m_aIndices.push_back(u16(first + corner));
    }

    const ScopedState states;
    State& rState = GetState();
    if (a_pTexture)
    {
        rState.m_eFilter = a_pTexture->m_eFilter;
        rState.m_eAddress = a_pTexture->m_eAddressU;
    }
    return DrawScreen(Primitive::Triangles, m_aVertices, m_aIndices,
                      a_pTexture ? a_pTexture->GetRaster().Get() : nullptr);
}

bool Canvas::DrawLine(std::span<const CKVector2> a_aPoints, CKColour a_Colour)
{
    if (!Camera::GetCurrent())
        return false;
    m_aVertices.clear();
    for (const CKVector2& vPoint : a_aPoints)
        AddVertex(vPoint, a_Colour, {});
    return DrawScreen(Primitive::LineStrip, m_aVertices);
}

void Canvas::AddVertex(const CKVector2& a_vPoint, CKColour a_Colour, const CKVector2& a_vUv)
{
    // From the edges of the picture to the centres of its pixels.
    const Raster& rTarget = *Camera::GetTarget();
    CKVector2 vPoint = Apply(a_vPoint);
    ScreenVertex& rVertex = m_aVertices.emplace_back();
    rVertex.x = vPoint.x / m_vMetric.x * f32(rTarget.m_i32Width) + k_fScreenEdge;
    rVertex.y = (1.0f - vPoint.y / m_vMetric.y) * f32(rTarget.m_i32Height) + k_fScreenEdge;
    rVertex.colour = a_Colour;
    rVertex.u = a_vUv.x;
    rVertex.v = a_vUv.y;
}

Canvas& GetCanvas()
{
    static Canvas s_Canvas;
    return s_Canvas;
}

} // namespace gfx
