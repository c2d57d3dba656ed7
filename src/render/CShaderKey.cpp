#include "render/CShaderKey.h"

#include "core/CKBodyIo.h"
#include "render/CMaterial.h"

#include <algorithm>

namespace
{
using enum CMaterial::Kind;
using Kinds = std::initializer_list<CMaterial::Kind>;

// Twelve of vertex shaders, then those of pixel shaders.
constexpr CShaderConstantRange k_aRanges[] = {{0, 4},  {4, 1},  {5, 1},  {6, 1},  {7, 4},    {11, 4}, {15, 2},
                                              {17, 2}, {19, 1}, {20, 1}, {21, 2}, {23, 210}, {0, 4},  {4, 4},
                                              {8, 4},  {12, 1}, {13, 1}, {14, 1}, {15, 1},   {16, 1}, {17, 1}};

// A range is used if the condition beside it holds.
std::vector<CShaderConstantRange> ChooseRanges(std::initializer_list<std::pair<u32, bool>> a_aChoices)
{
    std::vector<CShaderConstantRange> aRanges;
    for (const auto& [index, used] : a_aChoices)
        if (used)
            aRanges.push_back(k_aRanges[index]);
    return aRanges;
}

bool IsOf(const CShaderKey& a_rKey, Kinds a_aKinds)
{
    return std::ranges::any_of(a_aKinds, [&](CMaterial::Kind a_eKind) { return i32(a_eKind) == a_rKey.m_i32Kind; });
}

bool DoKindsMatch(const CShaderKey& a_rA, const CShaderKey& a_rB, Kinds a_aLikePlain)
{
    if (a_rA.m_bFlag5 != a_rB.m_bFlag5)
        return false;
    return !a_rA.m_bFlag5 || a_rA.m_i32Kind == a_rB.m_i32Kind || (IsOf(a_rA, {Plain}) && IsOf(a_rB, a_aLikePlain)) ||
           (IsOf(a_rB, {Plain}) && IsOf(a_rA, a_aLikePlain));
}
} // namespace

void CShaderKey::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_i32Kind, m_bFlag1, m_bFlag2, m_bFlag3, m_bFlag5, m_bFlag4, m_bFlag7, m_bFlag6, m_bFlag10, m_bFlag11,
                 m_bFlag8, m_bFlag9);
}

bool CShaderKey::MatchesVertex(const CShaderKey& a_rOther) const
{
    return DoKindsMatch(*this, a_rOther, {Effect1, EnvironmentMap2, Chrome, ChromeReflection, AlphaPasses}) &&
           m_bFlag1 == a_rOther.m_bFlag1 && m_bFlag4 == a_rOther.m_bFlag4 && m_bFlag8 == a_rOther.m_bFlag8 &&
           m_bFlag9 == a_rOther.m_bFlag9 && m_bFlag11 == a_rOther.m_bFlag11;
}

bool CShaderKey::MatchesPixel(const CShaderKey& a_rOther) const
{
    return DoKindsMatch(*this, a_rOther,
                        {Effect1, EnvironmentMap2, Effect4, UvTransform, DualUvTransform, AlphaPasses}) &&
           m_bFlag1 == a_rOther.m_bFlag1 && m_bFlag6 == a_rOther.m_bFlag6 && m_bFlag10 == a_rOther.m_bFlag10 &&
           (m_bFlag11 == a_rOther.m_bFlag11 || !IsOf(*this, {ShaderParameters, Shader}));
}

std::vector<CShaderConstantRange> CShaderKey::GetVertexRanges(bool a_bVariant) const
{
    const bool shaderKind = IsOf(*this, {ShaderParameters, Shader});
    const bool perVertex = m_bFlag1 && !shaderKind && !a_bVariant;
    return ChooseRanges({{0, m_bFlag9},
                         {2, m_bFlag7},
                         {3, true},
                         {11, m_bFlag4},
                         {8, m_bFlag11 || IsOf(*this, {ShaderParameters})},
                         {6, IsOf(*this, {EnvironmentMap})},
                         {7, IsOf(*this, {Effect4, UvTransform, DualUvTransform})},
                         {10, IsOf(*this, {Effect4, DualUvTransform})},
                         {1, true},
                         {4, perVertex || (m_bFlag1 && shaderKind)},
                         {5, perVertex},
                         {9, perVertex}});
}

std::vector<CShaderConstantRange> CShaderKey::GetPixelRanges(bool a_bVariant) const
{
    const bool shaderKind = IsOf(*this, {ShaderParameters, Shader});
    const bool perPixel = m_bFlag1 && !shaderKind && a_bVariant;
    return ChooseRanges({{12, m_bFlag7},
                         {19, true},
                         {18, m_bFlag11},
                         {15, true},
                         {14, m_bFlag1 && shaderKind},
                         {18, perPixel || (m_bFlag1 && shaderKind)},
                         {13, perPixel},
                         {14, perPixel},
                         {20, IsOf(*this, {EnvironmentMap})},
                         {16, IsOf(*this, {ShaderParameters})},
                         {17, IsOf(*this, {ShaderParameters})}});
}
