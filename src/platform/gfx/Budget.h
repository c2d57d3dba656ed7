#pragma once

// A few bytes of a file can ask for a huge texture or for a host of particles. So those that exist are added up, and
// whoever makes more at a file's word asks first. On any thread.

#include "core/CKTypes.h"

namespace gfx
{

// In bytes.
constexpr u64 k_ui64Budget = u64(1) << 30;

constexpr u64 GetPixelCost(u32 a_ui32Width, u32 a_ui32Height)
{
    return u64(a_ui32Width) * a_ui32Height * 4;
}

constexpr u64 GetParticleCost(u32 a_ui32Count)
{
    return u64(a_ui32Count) * 256; // more than all arrays of a tank take
}

bool CanAfford(u64 a_ui64Cost);

// Counts against the budget while it lives, affordable or not. A copy counts again.
class Expense
{
public:
    explicit Expense(u64 a_ui64Cost);
    Expense(const Expense& a_rOther) : Expense(a_rOther.m_ui64Cost) {}
    Expense& operator=(const Expense&) = delete;
    ~Expense();

private:
    const u64 m_ui64Cost;
};

} // namespace gfx
