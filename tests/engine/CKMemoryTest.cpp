#include "core/CKMemory.h"

#include "core/CKMemoryManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <list>
#include <map>
#include <random>
#include <thread>

namespace
{
constexpr u32 k_ui32Region = 40'960'000;
constexpr u32 k_ui32Header = sizeof(CKMemoryBlockHeader);

u32 SizeOf(void* a_pPayload)
{
    return CKMemoryBlockHeader::Of(a_pPayload).GetSize();
}

class CKMemoryManagerTest : public testing::Test
{
protected:
    CKMemoryManagerTest() { EXPECT_EQ(m_Heap.AddHeap(k_ui32Region, 4), k_ui32Region); }

    // With a block behind it that keeps it from merging.
    void* AllocApart(u32 a_ui32Size)
    {
        void* pPayload = m_Heap.Alloc(a_ui32Size);
        m_Heap.Alloc(4);
        return pPayload;
    }

    CKMemoryManager m_Heap;
    const CKMemoryPool& m_rPool = m_Heap.GetPool(0);
};

// The rules of placement, the slow way: a list of free blocks, the newest first, searched from end to end.
class PlainHeap
{
public:
    explicit PlainHeap(u32 a_ui32Size) : m_Sizes{{0, a_ui32Size - k_ui32Header}} {}

    std::optional<u32> Alloc(u32 a_ui32Size)
    {
        std::optional<u32> best;
        for (const u32 block : m_Free)
            if (m_Sizes[block] >= a_ui32Size && (!best || m_Sizes[block] < m_Sizes[*best]))
                best = block;
        if (!best)
            return {};
        m_Free.remove(*best);
        if (m_Sizes[*best] >= a_ui32Size + 20)
        {
            m_Free.push_front(*best + k_ui32Header + a_ui32Size);
            m_Sizes[m_Free.front()] = std::exchange(m_Sizes[*best], a_ui32Size) - a_ui32Size - k_ui32Header;
        }
        return best;
    }

    void Free(u32 a_ui32Block)
    {
        const auto block = m_Sizes.find(a_ui32Block);
        if (std::next(block) != m_Sizes.end() && m_Free.remove(std::next(block)->first))
            AbsorbNext(block);
        if (block != m_Sizes.begin() && std::ranges::count(m_Free, std::prev(block)->first))
            AbsorbNext(std::prev(block));
        else
            m_Free.push_front(a_ui32Block);
    }

    std::map<u32, u32> m_Sizes;

private:
    void AbsorbNext(std::map<u32, u32>::iterator a_Block)
    {
        a_Block->second += k_ui32Header + std::next(a_Block)->second;
        m_Sizes.erase(std::next(a_Block));
    }

    std::list<u32> m_Free = {0};
};
} // namespace

TEST_F(CKMemoryManagerTest, SplitsOnlyWhatLeavesAUsableRest)
{
    void* pHole = AllocApart(100);
    for (const auto& [request, size] : {std::pair(100u, 100u), {84, 100}, {81, 100}, {80, 80}, {77, 80}})
    {
        m_Heap.Free(pHole);
        EXPECT_EQ(m_Heap.Alloc(request), pHole);
        EXPECT_EQ(SizeOf(pHole), size) << request;
        EXPECT_EQ(m_rPool.GetBytesInUse(), size + 4);
        EXPECT_EQ(m_rPool.GetBytesInUseWithHeaders(), size + 4 + 2 * k_ui32Header);
    }
    EXPECT_EQ(m_Heap.Alloc(4), static_cast<u8*>(pHole) + 80 + k_ui32Header);
}

TEST_F(CKMemoryManagerTest, MergesNeighboursAndFreesNothingTwice)
{
    void* apBlocks[] = {m_Heap.Alloc(40), m_Heap.Alloc(40), AllocApart(40)};
    for (const int i : {0, 2, 1, 0, 1, 2})
        m_Heap.Free(apBlocks[i]);
    EXPECT_EQ(m_rPool.GetBlocksInUse(), 1u);
    EXPECT_EQ(m_Heap.Alloc(3 * 40 + 2 * k_ui32Header), apBlocks[0]);
    EXPECT_GT(m_Heap.Alloc(40), apBlocks[2]);
}

TEST_F(CKMemoryManagerTest, ReallocMovesUnlessTheSizeStays)
{
    char* pText = static_cast<char*>(m_Heap.Realloc(nullptr, 12));
    std::strcpy(pText, "hello world");
    EXPECT_EQ(m_Heap.Realloc(pText, 10), pText);
    EXPECT_EQ(m_Heap.Realloc(pText, k_ui32Region), nullptr);
    EXPECT_EQ(m_Heap.Realloc(pText, SIZE_MAX), nullptr);

    for (const u32 size : {100u, 8u, 0u})
    {
        char* pMoved = static_cast<char*>(m_Heap.Realloc(pText, size));
        EXPECT_NE(pMoved, std::exchange(pText, pMoved));
        EXPECT_EQ(std::memcmp(pText, "hello world", std::min(size, 12u)), 0);
        EXPECT_EQ(m_rPool.GetBlocksInUse(), 1u);
    }
}

TEST_F(CKMemoryManagerTest, SignalsTheFirstFailureOnce)
{
    EXPECT_EQ(m_Heap.Alloc(k_ui32Region - k_ui32Header + 1), nullptr);
    EXPECT_EQ(m_Heap.TakeFailureSignal(), CKMemoryManager::k_OutOfMemory);
    EXPECT_NE(m_Heap.Alloc(k_ui32Region - k_ui32Header), nullptr);
    EXPECT_FALSE(m_Heap.TakeFailureSignal());

    m_Heap.Release();
    EXPECT_EQ(m_Heap.AddHeap(CKMemoryPool::k_ui32LargestRegion + 1), 0u);
    EXPECT_EQ(m_Heap.Alloc(0), nullptr);
    EXPECT_EQ(m_Heap.TakeFailureSignal(), CKMemoryManager::k_NoRegion);
}

TEST(CKMemoryPool, PlacesBlocksAsAPlainSearchWould)
{
    // Few sizes make many ties; large ones fill the region and have no bins.
    const struct
    {
        u32 unit, step, stepCount;
    } aCases[] = {{4, 4, 8}, {16, 16, 4}, {16, 16, 3000}, {4, 40'000, 8}};
    for (const auto& [unit, step, stepCount] : aCases)
    {
        CKMemoryPool pool;
        pool.Create(k_ui32Region, unit);
        PlainHeap plain(k_ui32Region);
        u8* const pOrigin = static_cast<u8*>(pool.Alloc(0));
        plain.Alloc(0);
        std::vector<u32> aLive;
        std::mt19937 random;
        for (u32 turn = 0; turn < 12'000; ++turn)
        {
            const bool bGrowing = turn / 1000 % 3 != 2;
            if (!aLive.empty() && random() % 4 < (bGrowing ? 1u : 3u))
            {
                std::swap(aLive[random() % aLive.size()], aLive.back());
                ASSERT_TRUE(pool.Free(pOrigin + aLive.back()));
                plain.Free(aLive.back());
                aLive.pop_back();
                continue;
            }
            const u32 size = random() % stepCount * step;
            const std::optional<u32> expected = plain.Alloc(size);
            void* pPayload = pool.Alloc(size);
            ASSERT_EQ(pPayload, expected ? pOrigin + *expected : nullptr) << "step " << step << ", turn " << turn;
            if (!expected)
                continue;
            ASSERT_EQ(SizeOf(pPayload), plain.m_Sizes[*expected]);
            aLive.push_back(*expected);
        }
        for (const u32 block : aLive)
            pool.Free(pOrigin + block);
        pool.Free(pOrigin);
        EXPECT_EQ(pool.GetBytesInUseWithHeaders(), 0u);
        EXPECT_EQ(pool.Alloc(k_ui32Region - k_ui32Header), pOrigin);
    }
}

TEST(CKMemory, ServesSeveralThreadsWithAlignedBlocks)
{
    EXPECT_EQ(MemCalloc(SIZE_MAX / 2 + 2, 2), nullptr);
    std::vector<std::jthread> aThreads;
    for (u8 mark = 1; mark <= 4; ++mark)
        aThreads.emplace_back(
            [mark]
            {
                for (u32 size = 0; size < 2000; ++size)
                {
                    u8* pBytes = static_cast<u8*>(MemCalloc(size, 1));
                    ASSERT_EQ(std::count(pBytes, pBytes + size, 0), size);
                    std::memset(pBytes, mark, size);
                    pBytes = static_cast<u8*>(MemRealloc(pBytes, 2 * size + 1));
                    ASSERT_EQ(std::count(pBytes, pBytes + size, mark), size);
                    ASSERT_EQ(reinterpret_cast<std::uintptr_t>(pBytes) % 16, 0u);
                    MemFree(pBytes);
                }
            });
}

TEST(CKMemory, AFullHeapTurnsOnePictureRed)
{
    EngineBox box;
    EXPECT_EQ(GetMemoryManager().Alloc(CKMemoryPool::k_ui32LargestRegion), nullptr);
    box.StepFrame();
    EXPECT_EQ(box.GetPicture().At(10, 10), CKMemoryManager::k_OutOfMemory);
    box.StepFrame();
    EXPECT_NE(box.GetPicture().At(10, 10), CKMemoryManager::k_OutOfMemory);
}
