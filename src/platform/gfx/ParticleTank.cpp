#include "platform/gfx/ParticleTank.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Enclose.h"
#include "platform/gfx/Shading.h"

#include <cstddef>

namespace gfx
{

namespace
{

using shading::Vec4;

constexpr u32 k_ui32LargestParticle = 256; // in bytes, of all arrays together

void BindVertices()
{
    static gl::Name s_VertexArray;
    bool fresh = !s_VertexArray;
    gl::BindVertexArray(s_VertexArray.GetOrMake(gl::Kind::VertexArray));
    glBindBuffer(GL_ARRAY_BUFFER, gl::GetStream().GetBuffer());
    for (u32 i = 0; fresh && i <= shading::k_ParticleUp; ++i)
        glVertexAttribDivisor(i, 1); // moves on with every particle
}

void SetConstant(u32 a_ui32Attribute, const Vec4& a_rValue)
{
    glDisableVertexAttribArray(a_ui32Attribute);
    glVertexAttrib4fv(a_ui32Attribute, &a_rValue.x);
}

template <class T>
u32 Append(const std::vector<T>& a_aData, u32 a_ui32Count)
{
    return gl::Append(std::span(a_aData.data(), a_ui32Count));
}

// An array of floats, or its constant where there is none.
template <class T>
void SetInput(u32 a_ui32Attribute, const std::vector<T>& a_aData, u32 a_ui32Count, const Vec4& a_rConstant)
{
    if (a_aData.empty())
        SetConstant(a_ui32Attribute, a_rConstant);
    else
        gl::SetAttribute(a_ui32Attribute, sizeof(T) / sizeof(f32), GL_FLOAT, sizeof(T), Append(a_aData, a_ui32Count));
}

Vec4 ToVec4(const CKVector3& a_v)
{
    return {a_v.x, a_v.y, a_v.z, 0.0f};
}

void SetPlaces(const ParticleTank& a_rTank, u32 a_ui32Count)
{
    if (!a_rTank.m_aMatrices.empty())
    {
        u32 offset = Append(a_rTank.m_aMatrices, a_ui32Count);
        constexpr u32 k_ui32Stride = sizeof(CKMatrix);
        gl::SetAttribute(shading::k_ParticlePosition, 3, GL_FLOAT, k_ui32Stride, offset + offsetof(CKMatrix, position));
        gl::SetAttribute(shading::k_ParticleRight, 3, GL_FLOAT, k_ui32Stride, offset + offsetof(CKMatrix, right));
        gl::SetAttribute(shading::k_ParticleUp, 3, GL_FLOAT, k_ui32Stride, offset + offsetof(CKMatrix, up));
        SetConstant(shading::k_ParticleSize, {1.0f, 1.0f, 0.0f, 0.0f});
        SetConstant(shading::k_ParticleRotation, {});
        return;
    }
    const std::optional<CKMatrix>& rMatrix = a_rTank.m_Matrix;
    SetInput(shading::k_ParticlePosition, a_rTank.m_aPositions, a_ui32Count, {});
    SetInput(shading::k_ParticleSize, a_rTank.m_aSizes, a_ui32Count, {a_rTank.m_vSize.x, a_rTank.m_vSize.y, 0, 0});
    SetInput(shading::k_ParticleRotation, a_rTank.m_afRotations, a_ui32Count, {a_rTank.m_fRotation, 0, 0, 0});
    SetConstant(shading::k_ParticleRight, rMatrix ? ToVec4(rMatrix->right) : shading::GetCamera().m_PictureRight);
    SetConstant(shading::k_ParticleUp, rMatrix ? ToVec4(rMatrix->up) : shading::GetCamera().m_PictureUp);
}

void SetColours(const ParticleTank& a_rTank, u32 a_ui32Count)
{
    bool corners = !a_rTank.m_aCornerColours.empty();
    bool colours = !a_rTank.m_aColours.empty();
    u32 offset = corners   ? Append(a_rTank.m_aCornerColours, a_ui32Count)
                 : colours ? Append(a_rTank.m_aColours, a_ui32Count)
                           : 0;
    for (u32 i = 0; i < 4; ++i)
    {
        u32 attribute = shading::k_ParticleColours + i;
        if (corners)
            gl::SetAttribute(attribute, 4, GL_UNSIGNED_BYTE, 4 * sizeof(CKColour), offset + i * sizeof(CKColour));
        else if (colours)
            gl::SetAttribute(attribute, 4, GL_UNSIGNED_BYTE, sizeof(CKColour), offset);
        else
            SetConstant(attribute, shading::ToVec4(a_rTank.m_aCornerColour[i]));
    }
}

// Answers whether they are rectangles.
bool SetUvs(const ParticleTank& a_rTank, u32 a_ui32Count)
{
    if (a_rTank.m_aCornerUvs.empty() && !a_rTank.m_aUvRects.empty())
    {
        gl::SetAttribute(shading::k_ParticleUvs, 4, GL_FLOAT, sizeof(UvRect), Append(a_rTank.m_aUvRects, a_ui32Count));
        SetConstant(shading::k_ParticleUvs + 1, {});
        return true;
    }
    u32 offset = a_rTank.m_aCornerUvs.empty() ? 0 : Append(a_rTank.m_aCornerUvs, a_ui32Count);
    for (u32 i = 0; i < 2; ++i)
    {
        const CKVector2* pCorners = &a_rTank.m_aCornerUv[2 * i];
        if (a_rTank.m_aCornerUvs.empty())
            SetConstant(shading::k_ParticleUvs + i, {pCorners[0].x, pCorners[0].y, pCorners[1].x, pCorners[1].y});
        else
            gl::SetAttribute(shading::k_ParticleUvs + i, 4, GL_FLOAT, 4 * sizeof(CKVector2), offset + i * sizeof(Vec4));
    }
    return false;
}

} // namespace

ParticleTank::ParticleTank(u32 a_ui32Capacity, u32 a_ui32Arrays) : m_ui32Capacity(a_ui32Capacity)
{
    auto size = [&](auto& a_raArray, Array a_eArray)
    {
        if (a_ui32Arrays & a_eArray)
            a_raArray.resize(a_ui32Capacity);
    };
    size(m_aPositions, k_Positions);
    size(m_aColours, k_Colours);
    size(m_aSizes, k_Sizes);
    size(m_aMatrices, k_Matrices);
    size(m_aNormals, k_Normals);
    size(m_afRotations, k_Rotations);
    size(m_aCornerColours, k_CornerColours);
    size(m_aUvRects, k_UvRects);
    size(m_aCornerUvs, k_CornerUvs);
}

CKSphere ParticleTank::ComputeSphere() const
{
    u32 count = std::min(m_ui32Active, m_ui32Capacity);
    if (!m_aMatrices.empty())
        return EnclosePoints(count, [this](u32 i) { return m_aMatrices[i].position; });
    if (!m_aPositions.empty())
        return EnclosePoints(count, [this](u32 i) { return m_aPositions[i]; });
    return {};
}

void ParticleTank::Draw()
{
    u32 count = std::min(m_ui32Active, m_ui32Capacity);
    if (!count || !Camera::GetCurrent())
        return;
    gl::GetStream().Reserve((count + 1) * k_ui32LargestParticle);
    BindVertices();
    SetPlaces(*this, count);
    SetColours(*this, count);
    bool rectangles = SetUvs(*this, count);

    const Material& rMaterial = shading::GetMaterialOrPlain(m_pMaterial);
    shading::Surface surface(rMaterial);
    shading::ParticleValues object;
    shading::StoreTransform(m_pSpace ? *m_pSpace : CKMatrix(), object.m_aSpace.data());
    Vec4 tint = shading::ToVec4(m_Tint);
    Vec4 colour = shading::ToVec4(rMaterial.m_Colour);
    object.m_Tint = {tint.x * colour.x, tint.y * colour.y, tint.z * colour.z, tint.w * colour.w};
    object.m_fAxesInSpace = !m_aMatrices.empty() || m_Matrix ? 1.0f : 0.0f;
    object.m_fUvRectangles = rectangles ? 1.0f : 0.0f;
    State state = GetState();
    state.m_eSource = m_eSource;
    state.m_eDestination = m_eDestination;
    shading::Use(object, 0, state, surface);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(count));
}

} // namespace gfx
