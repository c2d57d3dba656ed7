#pragma once

// What a material needs from a shader.

#include "core/CKTypes.h"

#include <compare>
#include <vector>

class CKBodyIo;

// Registers of four floats that hold one of a shader's constants.
struct CShaderConstantRange
{
    u16 m_ui16First = 0;
    u16 m_ui16Count = 0;

    bool operator==(const CShaderConstantRange&) const = default;
};

struct CShaderKey
{
    void TransferBody(CKBodyIo& a_rIo);

    // Whether the shader of the other key serves this one too.
    bool MatchesVertex(const CShaderKey& a_rOther) const;
    bool MatchesPixel(const CShaderKey& a_rOther) const;

    // The constants that such a shader reads. The variant moves some from the vertex to the pixel shader.
    std::vector<CShaderConstantRange> GetVertexRanges(bool a_bVariant) const;
    std::vector<CShaderConstantRange> GetPixelRanges(bool a_bVariant) const;

    auto operator<=>(const CShaderKey&) const = default;

    i32 m_i32Kind = 0; // CMaterial::Kind
    bool m_bFlag1 = false;
    bool m_bFlag2 = false;
    bool m_bFlag3 = false;
    bool m_bFlag4 = false; // moved by bones
    bool m_bFlag5 = false; // the kind counts
    bool m_bFlag6 = false;
    bool m_bFlag7 = false;
    bool m_bFlag8 = false;
    bool m_bFlag9 = false;
    bool m_bFlag10 = false;
    bool m_bFlag11 = false;
};
