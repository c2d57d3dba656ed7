#include "world/CKPFCellGrid.h"

static u32 s_ui32AgentKinds = CKPFPassability::k_Kinds;

void SetPathAgentKind(u32 a_ui32Kinds)
{
    s_ui32AgentKinds = a_ui32Kinds & CKPFPassability::k_Kinds;
}

void CKPFCellGrid::SetCellSize(f32 a_fSize)
{
    s_fCellSize = a_fSize;
    s_fInverseCellSize = 1.0f / a_fSize;
}

void CKPFCellGrid::Resize(u16 a_ui16Columns, u16 a_ui16Rows)
{
    m_ui16Columns = a_ui16Columns;
    m_ui16Rows = a_ui16Rows;
    m_aui8Cells.assign(std::size_t{a_ui16Columns} * a_ui16Rows, 0);
}

void CKPFCellGrid::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui16Columns, m_ui16Rows);
    a_rIo.Elements(m_aui8Cells, u32{m_ui16Columns} * m_ui16Rows);
    if (m_aui8Cells.empty())
        Resize(0, 0);
    for (u8& rValue : m_aui8Cells)
        rValue &= CKPFPassability::k_Kinds | k_ui8Blocked;
}

bool CKPFCellGrid::CanStep(CKPFCell a_From, CKPFCell a_To, const CKPFPassability& a_rAgent) const
{
    return IsOpen(a_To, a_rAgent) && IsOpen({a_From.m_i32Column, a_To.m_i32Row}, a_rAgent) &&
           IsOpen({a_To.m_i32Column, a_From.m_i32Row}, a_rAgent);
}

void CKPFCellGrid::CloseCell(CKPFCell a_Cell, u8 a_ui8Kinds)
{
    if (Contains(a_Cell))
        m_aui8Cells[GetIndex(a_Cell)] |= a_ui8Kinds & CKPFPassability::k_Kinds;
}

void CKPFCellGrid::SetCellBlocked(CKPFCell a_Cell, bool a_bOn)
{
    if (!Contains(a_Cell))
        return;
    u8& rValue = m_aui8Cells[GetIndex(a_Cell)];
    rValue = a_bOn ? rValue | k_ui8Blocked : rValue & ~k_ui8Blocked;
}

u8 CKPFCellGrid::GetCost(CKPFCell a_Cell) const
{
    const u8 value = GetCell(a_Cell);
    if (value & k_ui8Blocked)
        return k_CostBlocked;
    return (value & s_ui32AgentKinds) == s_ui32AgentKinds ? k_CostClosed : k_CostOpen;
}
