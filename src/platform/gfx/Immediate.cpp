#include "platform/gfx/Immediate.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Shading.h"

#include <cstddef>

namespace gfx
{

namespace
{

State s_State;

GLenum GetMode(Primitive a_ePrimitive)
{
    switch (a_ePrimitive)
    {
    case Primitive::Strip:
        return GL_TRIANGLE_STRIP;
    case Primitive::Fan:
        return GL_TRIANGLE_FAN;
    case Primitive::LineStrip:
        return GL_LINE_STRIP;
    case Primitive::Triangles:
        break;
    }
    return GL_TRIANGLES;
}

void SetAttributes(const ScreenVertex&)
{
    constexpr u32 k_ui32Stride = sizeof(ScreenVertex);
    gl::SetAttribute(shading::k_Position, 4, GL_FLOAT, k_ui32Stride, offsetof(ScreenVertex, x));
    gl::SetAttribute(shading::k_Colour, 4, GL_UNSIGNED_BYTE, k_ui32Stride, offsetof(ScreenVertex, colour));
    gl::SetAttribute(shading::k_Uv, 2, GL_FLOAT, k_ui32Stride, offsetof(ScreenVertex, u));
}

void SetAttributes(const WorldVertex&)
{
    constexpr u32 k_ui32Stride = sizeof(WorldVertex);
    gl::SetAttribute(shading::k_Position, 3, GL_FLOAT, k_ui32Stride, offsetof(WorldVertex, position));
    gl::SetAttribute(shading::k_Colour, GL_BGRA, GL_UNSIGNED_BYTE, k_ui32Stride, offsetof(WorldVertex, argb));
    gl::SetAttribute(shading::k_Uv, 2, GL_FLOAT, k_ui32Stride, offsetof(WorldVertex, u));
}

// The stream, seen as vertices of this kind. They start at multiples of their size, so that their numbers find them.
template <class Vertex>
void BindVertices()
{
    static gl::Name s_VertexArray;
    bool fresh = !s_VertexArray;
    gl::BindVertexArray(s_VertexArray.GetOrMake(gl::Kind::VertexArray));
    if (!fresh)
        return;
    glBindBuffer(GL_ARRAY_BUFFER, gl::GetStream().GetBuffer());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gl::GetStream().GetBuffer());
    SetAttributes(Vertex());
}

template <class Values, class Vertex>
bool Draw(Primitive a_ePrimitive, std::span<const Vertex> a_aVertices, std::span<const u16> a_aIndices,
          Raster* a_pTexture)
{
    if (!Camera::GetCurrent() || a_aVertices.empty())
        return false;

    shading::Surface surface;
    surface.SetTexture(0, a_pTexture, s_State.m_eFilter, s_State.m_eAddress, s_State.m_eAddress);
    shading::Use(Values(), 0, s_State, surface);
    gl::GetStream().Reserve(u32(a_aIndices.size_bytes() + a_aVertices.size_bytes() + 2 * sizeof(Vertex)));
    u32 indices = a_aIndices.empty() ? 0 : gl::Append(a_aIndices);
    u32 first = gl::Append(a_aVertices) / sizeof(Vertex);
    BindVertices<Vertex>();
    if (a_aIndices.empty())
        glDrawArrays(GetMode(a_ePrimitive), GLint(first), GLsizei(a_aVertices.size()));
    else
        glDrawElementsBaseVertex(GetMode(a_ePrimitive), GLsizei(a_aIndices.size()), GL_UNSIGNED_SHORT,
                                 gl::Offset(indices), GLint(first));
    return true;
}

} // namespace

State& GetState()
{
    return s_State;
}

bool DrawScreen(Primitive a_ePrimitive, std::span<const ScreenVertex> a_aVertices, std::span<const u16> a_aIndices,
                Raster* a_pTexture)
{
    return Draw<shading::ScreenValues>(a_ePrimitive, a_aVertices, a_aIndices, a_pTexture);
}

bool DrawWorld(Primitive a_ePrimitive, std::span<const WorldVertex> a_aVertices, std::span<const u16> a_aIndices,
               Raster* a_pTexture)
{
    return Draw<shading::MeshValues>(a_ePrimitive, a_aVertices, a_aIndices, a_pTexture);
}

} // namespace gfx
