#include "core/CKDynArray.h"
#include "core/CKNodeList.h"
#include "core/CKPartitionedList.h"
#include "engine/CKCoreManager.h"

#include <gtest/gtest.h>

#include <thread>

namespace
{
using Numbers = std::vector<int>;

Numbers ValuesOf(const auto& a_rContainer)
{
    Numbers aValues;
    for (const int value : a_rContainer)
        aValues.push_back(value);
    return aValues;
}

// A reference is an index.
struct Objects : CKRefReader
{
    CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext) override { return &m_aObjects.at(a_ui32Ref); }
    CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }

    void Read(CKPartitionedList<CKBaseObject>& a_rList, const std::vector<u32>& a_raWords,
              CKLoadContext a_eContext = CKLoadContext::Level)
    {
        const std::span<const u8> aBytes(reinterpret_cast<const u8*>(a_raWords.data()), a_raWords.size() * sizeof(u32));
        CKBodyIo::Read(aBytes, this, a_eContext).Fields(a_rList);
    }

    std::vector<CKCoreManager> m_aObjects = std::vector<CKCoreManager>(4);
};
} // namespace

TEST(CKBlockPool, GrowsByBlocksAndReusesTheLastElementFirst)
{
    CKBlockPool pool({24, 4});
    std::array<u8*, 5> apElements;
    for (u8*& rpElement : apElements)
        rpElement = static_cast<u8*>(std::memset(pool.Alloc(), 0xFF, 24));
    EXPECT_EQ(apElements[3], apElements[0] + 3 * 24);
    EXPECT_NE(apElements[4], apElements[0] + 4 * 24);

    pool.Free(apElements[4]);
    pool.Free(apElements[1]);
    EXPECT_EQ(pool.Alloc(), apElements[1]);
    EXPECT_EQ(pool.Alloc(), apElements[4]);
    pool.FreeAll();
}

TEST(CKBlockPool, NeverGivesTwoThreadsTheSameElement)
{
    CKBlockPool pool({8, 4});
    const auto use = [&pool](u64 a_ui64Mark)
    {
        for (int i = 0; i < 100'000; ++i)
        {
            u64* pElement = static_cast<u64*>(pool.Alloc());
            *pElement = a_ui64Mark;
            pool.Free(pool.Alloc());
            ASSERT_EQ(*pElement, a_ui64Mark);
            pool.Free(pElement);
        }
    };
    std::thread other(use, 1);
    use(2);
    other.join();
    pool.FreeAll();
}

TEST(CKNodeList, ErasesWhileItIsWalked)
{
    CKNodeList<int> list;
    for (const int value : {2, 5, 4, 3, 2, 1})
        list.PushFront(value);
    EXPECT_TRUE(list.RemoveValue(2));
    EXPECT_FALSE(list.RemoveValue(9));
    EXPECT_EQ(ValuesOf(list), (Numbers{1, 3, 4, 5, 2}));

    auto it = list.Begin();
    list.Erase(it);
    EXPECT_EQ(it.m_pPrevious, nullptr);
    list.PushFront(6); // before the iterator, which took its node for the first
    while (it)
        if (*it % 2 != 0)
            list.Erase(it);
        else
            ++it;
    EXPECT_EQ(ValuesOf(list), (Numbers{6, 4, 2}));
}

TEST(CKNodeList, ListsShareTheirNodes)
{
    CKNodeList12<std::pair<int, void*>> first, second;
    const auto* pValue = &*first.PushFrontPair(1, nullptr);
    first.Clear();
    EXPECT_TRUE(first.IsEmpty());
    EXPECT_EQ(&*second.PushFrontPair(2, &first), pValue);
}

TEST(CKDynArray, GrowsInStepsAndCanBeUsedAfterFree)
{
    CKDynArray<int> aValues;
    aValues.SetCapacity(0);
    EXPECT_EQ(aValues.GetCapacity(), 1u);
    for (const int value : {1, 2, 3})
        aValues.Append(value, 5);
    EXPECT_EQ(aValues.GetCapacity(), 6u);
    aValues.RemoveAt(0);
    aValues.SetCount(7);
    EXPECT_EQ(ValuesOf(aValues), (Numbers{3, 2, 0, 0, 0, 0, 0}));

    aValues.Free();
    EXPECT_EQ(aValues.GetCapacity(), 8u);
    aValues.Append(4);
    EXPECT_EQ(ValuesOf(aValues), Numbers{4});
}

TEST(CKPartitionedList, IsReadAsIdleAndMovesItemsBetweenItsParts)
{
    Objects objects;
    auto& a = objects.m_aObjects;
    CKPartitionedList<CKBaseObject> list;
    objects.Read(list, {3, 3, 0, 1, 2}, CKLoadContext::Game);
    EXPECT_TRUE(list.m_apItems.empty());
    objects.Read(list, {3, 3, 0, 1, 2});
    EXPECT_EQ(list.m_pReference, &a[3]);
    for (const int i : {2, 1, 0})
        EXPECT_EQ(list.Lend(), &a[i]);
    EXPECT_EQ(list.Lend(), nullptr);

    EXPECT_TRUE(list.GiveBack(&a[2]));
    EXPECT_FALSE(list.GiveBack(&a[2]));
    list.m_apItems[2] = nullptr;
    EXPECT_TRUE(list.GiveBack(nullptr));
    EXPECT_EQ(list.m_apItems, (std::vector<CKBaseObject*>{&a[2], nullptr, &a[1]}));
    EXPECT_EQ(list.m_ui32Idle, 2u);

    objects.Read(list, {1000, 3, 0});
    EXPECT_EQ(list.Lend(), nullptr);
}
