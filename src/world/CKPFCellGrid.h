#pragma once

// The square cells that agents walk on. Level data close a cell for kinds of agents; things that stand on it block it.

#include "world/CKPFPosition.h"

#include <vector>

struct CKPFCell
{
    bool operator==(const CKPFCell&) const = default;

    i32 m_i32Column = 0; // along x
    i32 m_i32Row = 0;    // along z
};

// Makes GetCost of all grids answer for agents of these kinds. One open kind is enough.
void SetPathAgentKind(u32 a_ui32Kinds);

class CKPFCellGrid
{
public:
    static constexpr u8 k_ui8Blocked = 1 << 3; // in a cell's value, above the kinds that it is closed for
    enum Cost : u8
    {
        k_CostOpen = 1,
        k_CostClosed = 0x7F,
        k_CostBlocked = 0xFF,
    };

    // One size for all grids: the level's.
    static void SetCellSize(f32 a_fSize);
    static f32 GetCellSize() { return s_fCellSize; }
    static f32 GetHalfCellSize() { return s_fCellSize * 0.5f; }
    static f32 GetInverseCellSize() { return s_fInverseCellSize; }

    void Resize(u16 a_ui16Columns, u16 a_ui16Rows); // all open
    void TransferBody(CKBodyIo& a_rIo);

    i32 GetColumns() const { return m_ui16Columns; }
    i32 GetRows() const { return m_ui16Rows; }
    u32 GetCellCount() const { return static_cast<u32>(m_aui8Cells.size()); }
    bool Contains(CKPFCell a_Cell) const
    {
        return static_cast<u32>(a_Cell.m_i32Column) < m_ui16Columns && static_cast<u32>(a_Cell.m_i32Row) < m_ui16Rows;
    }
    u32 GetIndex(CKPFCell a_Cell) const
    {
        return static_cast<u32>(a_Cell.m_i32Row) * m_ui16Columns + static_cast<u32>(a_Cell.m_i32Column);
    }

    // Cells outside the grid are closed for everybody, and stay so.
    bool IsOpen(CKPFCell a_Cell, const CKPFPassability& a_rAgent) const
    {
        const u8 value = GetValue(a_Cell);
        return (~value & a_rAgent.GetKinds()) != 0 && !((value & k_ui8Blocked) && a_rAgent.AvoidsBlocked());
    }
    // To one of the eight neighbours, without cutting the corner of a closed cell.
    bool CanStep(CKPFCell a_From, CKPFCell a_To, const CKPFPassability& a_rAgent) const;
    void CloseCell(CKPFCell a_Cell, u8 a_ui8Kinds);
    // A bit, not a count: whoever frees a cell frees it for all who blocked it.
    void SetCellBlocked(CKPFCell a_Cell, bool a_bOn);

    // For those who read cells themselves.
    void SetIgnoreBlocked(bool a_bOn) { m_ui8ReadMask = static_cast<u8>(a_bOn ? ~k_ui8Blocked : 0xFF); }
    u8 GetCell(CKPFCell a_Cell) const { return GetValue(a_Cell) & m_ui8ReadMask; }
    u8 GetCost(CKPFCell a_Cell) const;

private:
    u8 GetValue(CKPFCell a_Cell) const
    {
        return Contains(a_Cell) ? m_aui8Cells[GetIndex(a_Cell)] : u8{CKPFPassability::k_Kinds};
    }

    static inline f32 s_fCellSize = 1.0f;
    static inline f32 s_fInverseCellSize = 1.0f;

    std::vector<u8> m_aui8Cells; // row by row
    u16 m_ui16Columns = 0;
    u16 m_ui16Rows = 0;
    u8 m_ui8ReadMask = 0xFF;
};
