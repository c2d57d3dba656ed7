#include "platform/gfx/Ref.h"

namespace gfx
{

void Counted::Release()
{
    if (m_i32References.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete this;
}

bool Counted::AddRefIfAlive()
{
    i32 count = m_i32References.load(std::memory_order_relaxed);
    while (count > 0)
    {
        if (m_i32References.compare_exchange_weak(count, count + 1, std::memory_order_acquire))
            return true;
    }
    return false;
}

} // namespace gfx
