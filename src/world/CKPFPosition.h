#pragma once

// What everybody tells the path finding: where somebody is, and where he may go.

#include "core/CKBodyIo.h"

struct CKPFPosition
{
    static constexpr u16 k_ui16NoNode = 0xFFFF;

    void Assign(const CKVector3& a_vPoint, u16 a_ui16Node) { *this = {a_vPoint, a_ui16Node}; }
    bool IsLocated() const { return m_ui16Node != k_ui16NoNode; }

    CKVector3 m_vPoint;
    u16 m_ui16Node = k_ui16NoNode; // of the graph, where the point was last found
};

// What an agent is and can do; on a transition, what it lets through.
struct CKPFPassability
{
    enum Flag : u32
    {
        k_Kinds = 0x7, // three kinds of agents; a cell can be closed for each
        k_Moves = 0x7F8,
        k_PlainMove = 1 << 10, // in an agent's copy of the transition that it crosses: it walks
        k_AvoidsBlocked = 1 << 11,
    };
    // The ways to get across a transition.
    enum Move : u8
    {
        k_Walk = 1 << 0,
        k_Jump = 1 << 1,
        k_DoubleJump = 1 << 2,
        k_TripleJump = 1 << 3,
        k_Drop = 1 << 4,
        k_Step = 1 << 5,
        k_OtherWalk = 1 << 6,
    };
    static constexpr u32 k_ui32MoveShift = 3;

    static constexpr bool IsPlain(u8 a_ui8Move) { return a_ui8Move == k_Walk || a_ui8Move == k_OtherWalk; }

    void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_ui32Flags, m_fWidth, m_afSpare); }

    u8 GetKinds() const { return m_ui32Flags & k_Kinds; }
    u8 GetMoves() const { return static_cast<u8>(m_ui32Flags >> k_ui32MoveShift); }
    void SetMoves(u8 a_ui8Moves) { m_ui32Flags = (m_ui32Flags & ~k_Moves) | u32{a_ui8Moves} << k_ui32MoveShift; }
    bool AvoidsBlocked() const { return m_ui32Flags & k_AvoidsBlocked; }

    u32 m_ui32Flags = k_Kinds | k_Moves;
    f32 m_fWidth = 0.1f;
    std::array<f32, 2> m_afSpare = {0.2f, 1.0f}; // only files have a use for them
};
