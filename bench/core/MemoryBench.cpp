// The engine's heap against the system's allocator, with 50,000 live blocks: most of them objects, some arrays.

#include "bench/Ratio.h"
#include "core/CKMemory.h"

#include <cstdlib>
#include <numeric>
#include <random>
#include <thread>

namespace
{
constexpr u32 k_ui32LiveBlocks = 50'000;

template <void* (*Alloc)(std::size_t), void (*Free)(void*)>
class Blocks
{
public:
    Blocks()
    {
        std::iota(m_aOrder.begin(), m_aOrder.end(), 0);
        for (void*& rpBlock : m_apBlocks)
            rpBlock = Make(ChooseSize());
    }
    ~Blocks() { std::ranges::for_each(m_apBlocks, Free); }

    // Every block makes way for one of another size, in random order, so many at a time. Answers the seconds.
    f64 ReplaceAll(u32 a_ui32AtATime)
    {
        std::ranges::shuffle(m_aOrder, m_Random);
        std::ranges::generate(m_aSizes, [this] { return ChooseSize(); });
        return MeasureSeconds(
            [&]
            {
                for (u32 first = 0; first < k_ui32LiveBlocks; first += a_ui32AtATime)
                {
                    for (u32 i = first; i < first + a_ui32AtATime; ++i)
                        Free(m_apBlocks[m_aOrder[i]]);
                    for (u32 i = first; i < first + a_ui32AtATime; ++i)
                        m_apBlocks[m_aOrder[i]] = Make(m_aSizes[i]);
                }
            });
    }

private:
    u32 ChooseSize() { return 16 + m_Random() % (m_Random() % 8 == 0 ? 8192 : 512); }
    static void* Make(u32 a_ui32Size) { return new (Alloc(a_ui32Size)) u32(a_ui32Size); }

    std::mt19937 m_Random;
    std::vector<void*> m_apBlocks = std::vector<void*>(k_ui32LiveBlocks);
    std::vector<u32> m_aOrder = std::vector<u32>(k_ui32LiveBlocks);
    std::vector<u32> m_aSizes = std::vector<u32>(k_ui32LiveBlocks);
};

void AllocateAndFree(benchmark::State& a_rState)
{
    std::thread([] {}).join(); // as in the game: the system's allocator takes no lock until there has been a thread
    const u32 atATime = static_cast<u32>(a_rState.range());
    Blocks<MemAlloc, MemFree> engine;
    Blocks<std::malloc, std::free> system;
    MeasureRatio(
        a_rState, 1.0, [&] { return engine.ReplaceAll(atATime); }, [&] { return system.ReplaceAll(atATime); });
}
// Single objects in play, a burst of them, a sector.
BENCHMARK(AllocateAndFree)->Arg(1)->Arg(100)->Arg(10'000)->UseManualTime()->Unit(benchmark::kMillisecond);
} // namespace
