#pragma once

#include "core/CKMath.h"

#include <array>
#include <span>

namespace gfx
{

// A run of triangles of a mesh's first part that gives way to what the camera wants to show, in one of two ways.
struct Piece
{
    bool IsWhole() const { return m_fMissing == 0.0f && m_afHoles == std::array{0.0f, 0.0f}; }

    u32 m_ui32First = 0;               // of the part's indices
    u32 m_ui32Count = 0;               // of them
    bool m_bLeavesFoot = false;        // up to the height that the camera keeps, and closed on top
    f32 m_fMissing = 0.0f;             // 1: it isn't drawn
    std::array<f32, 2> m_afHoles = {}; // one looks through its peepholes; 1: they are as wide as the camera's
};

// While one lives, the meshes that are drawn have these pieces. They stand in the meshes' order.
class ScopedPieces
{
public:
    explicit ScopedPieces(std::span<const Piece> a_aPieces) { s_aCurrent = a_aPieces; }
    ~ScopedPieces() { s_aCurrent = {}; }
    ScopedPieces(const ScopedPieces&) = delete;
    ScopedPieces& operator=(const ScopedPieces&) = delete;

    static std::span<const Piece> GetCurrent() { return s_aCurrent; }

private:
    static inline thread_local std::span<const Piece> s_aCurrent;
};

} // namespace gfx
