#include "hero/CKHeroStateLayer.h"

#include "hero/CKHkHeroBase.h"

#include <utility>

void CKHeroStateLayer::SetRows(std::span<const CKHeroStateRow> a_aRows)
{
    m_aRows = a_aRows;
    m_pRow = nullptr;
}

void CKHeroStateLayer::Update(CKHkHeroBase& a_rHero) const
{
    if (m_pRow)
        (a_rHero.*m_pRow->m_pHandler)(CKStatePhase::Update);
}

const CKHeroStateRow* CKHeroStateLayer::FindRow(CKHkHeroBase& a_rHero) const
{
    for (const CKHeroStateRow& row : m_aRows)
        if ((a_rHero.*row.m_pCondition)())
            return &row;
    return nullptr;
}

bool CKHeroStateLayer::SwitchTo(CKHkHeroBase& a_rHero, const CKHeroStateRow* a_pRow)
{
    if (a_pRow == m_pRow)
        return false;
    if (const CKHeroStateRow* pLeft = std::exchange(m_pRow, nullptr)) // whoever hears of its end may stop the layer too
        (a_rHero.*pLeft->m_pHandler)(CKStatePhase::Leave);
    m_pRow = a_pRow;
    if (m_pRow)
        (a_rHero.*m_pRow->m_pHandler)(CKStatePhase::Enter);
    return true;
}
