#include "platform/gfx/Budget.h"

#include <atomic>

namespace gfx
{

static std::atomic<u64> s_ui64Spent = 0;

bool CanAfford(u64 a_ui64Cost)
{
    return a_ui64Cost <= k_ui64Budget && s_ui64Spent <= k_ui64Budget - a_ui64Cost;
}

Expense::Expense(u64 a_ui64Cost) : m_ui64Cost(a_ui64Cost)
{
    s_ui64Spent += m_ui64Cost;
}

Expense::~Expense()
{
    s_ui64Spent -= m_ui64Cost;
}

} // namespace gfx
