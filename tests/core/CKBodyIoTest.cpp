#include "core/CKClass.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{
// Logic object 12/1001: one of each thing that a body can hold.
class CTestRecord : public CKClass<CTestRecord, CKBaseObject, 12, 1001>
{
public:
    struct Bone
    {
        u16 m_ui16Id = 0;
        bool m_bFree = false;
    };

    void TransferBody(CKBodyIo& a_rIo) override
    {
        Super::TransferBody(a_rIo);
        a_rIo.Fields(m_fSpeed, m_bOpen, m_vPlace, m_pFriend, m_strName, m_strTitle, m_aKeys, m_ui8FriendCount);
        a_rIo.Elements(m_aFriends, m_ui8FriendCount);
        a_rIo.Counted<u32>(m_aValues);
        a_rIo.CountedRecords<u16>(m_aBones, [](CKBodyIo& r, Bone& b) { r.Fields(b.m_ui16Id, b.m_bFree); });
        m_bChunk = a_rIo.Chunk(7, [&](CKBodyIo& r) { r.Fields(m_ui32InChunk); });
    }

    f32 m_fSpeed = 0.0f;
    bool m_bOpen = false;
    CKVector3 m_vPlace;
    CTestRecord* m_pFriend = nullptr;
    std::string m_strName;
    std::u16string m_strTitle;
    std::array<u16, 3> m_aKeys = {};
    u8 m_ui8FriendCount = 0;
    std::vector<CTestRecord*> m_aFriends;
    std::vector<f32> m_aValues;
    std::vector<Bone> m_aBones;
    bool m_bChunk = false;
    u32 m_ui32InChunk = 0;
};
static const CKClassDescriptor<CTestRecord> s_Descriptor;

// References count the objects that the test lists.
class TestRefs : public CKRefReader, public CKRefWriter, public CKRefCollector
{
public:
    CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext) override
    {
        return a_ui32Ref < m_aObjects.size() ? m_aObjects[a_ui32Ref] : nullptr;
    }
    CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }
    u32 GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext) override
    {
        return static_cast<u32>(std::find(m_aObjects.begin(), m_aObjects.end(), a_pObject) - m_aObjects.begin());
    }
    void CollectRef(CKBaseObject& a_rObject) override { m_aObjects.push_back(&a_rObject); }

    std::vector<CKBaseObject*> m_aObjects;
};

class CKBodyIoTest : public testing::Test
{
protected:
    CKBodyIoTest()
    {
        m_Record.m_fSpeed = 2.5f;
        m_Record.m_bOpen = true;
        m_Record.m_vPlace = {1, 2, 3};
        m_Record.m_pFriend = &m_Friend;
        m_Record.m_strName = "door";
        m_Record.m_strTitle = u"T\u00FCr";
        m_Record.m_aKeys = {4, 5, 6};
        m_Record.m_aFriends = {&m_Friend, nullptr, &m_Record};
        m_Record.m_aValues = {0.5f, 0.25f};
        m_Record.m_aBones = {{9, true}, {10, false}};
        m_Record.m_ui32InChunk = 77;
        CKBodyIo collect = CKBodyIo::Collect(m_Refs, CKLoadContext::Level);
        collect.Body(m_Record);
        m_Refs.m_aObjects = {&m_Record, &m_Friend};
        CKBodyIo write = CKBodyIo::Write(m_aBytes, &m_Refs, CKLoadContext::Level);
        write.Body(m_Record);
        write.Unused<u32>(0xABCD);
    }

    // What follows the body must be found whatever the body held.
    u32 ReadInto(CTestRecord& a_rRecord, bool& a_rbDamaged)
    {
        CKBodyIo read = CKBodyIo::Read(m_aBytes, &m_Refs, CKLoadContext::Level);
        read.Body(a_rRecord);
        u32 ui32After = 0;
        read.Fields(ui32After);
        a_rbDamaged = read.IsDamaged();
        return ui32After;
    }

    CTestRecord m_Record;
    CTestRecord m_Friend;
    TestRefs m_Refs;
    std::vector<u8> m_aBytes;
};

TEST_F(CKBodyIoTest, ReadsWhatItWrote)
{
    CTestRecord read;
    bool bDamaged = false;
    EXPECT_EQ(ReadInto(read, bDamaged), 0xABCDu);
    EXPECT_FALSE(bDamaged);
    EXPECT_EQ(read.m_fSpeed, 2.5f);
    EXPECT_TRUE(read.m_bOpen);
    EXPECT_EQ(read.m_vPlace, CKVector3(1, 2, 3));
    EXPECT_EQ(read.m_pFriend, &m_Friend);
    EXPECT_EQ(read.m_strName, "door");
    EXPECT_EQ(read.m_strTitle, u"T\u00FCr");
    EXPECT_EQ(read.m_aKeys, m_Record.m_aKeys);
    EXPECT_EQ(read.m_aFriends, m_Record.m_aFriends);
    EXPECT_EQ(read.m_aValues, m_Record.m_aValues);
    EXPECT_EQ(read.m_aBones.size(), 2u);
    EXPECT_TRUE(read.m_bChunk);
    EXPECT_EQ(read.m_ui32InChunk, 77u);
}

// Whatever byte is broken, reading ends, stays inside the file and keeps lists and their counts together.
TEST_F(CKBodyIoTest, SurvivesAnyBrokenByte)
{
    const std::vector<u8> aGood = m_aBytes;
    for (std::size_t i = 0; i < aGood.size(); ++i)
        for (u8 ui8Value : {0x00, 0x7F, 0xFF})
        {
            m_aBytes = aGood;
            m_aBytes[i] = ui8Value;
            CTestRecord read;
            bool bDamaged = false;
            ReadInto(read, bDamaged);
            EXPECT_LE(read.m_ui8FriendCount, read.m_aFriends.size());
        }
}

TEST_F(CKBodyIoTest, CutFilesReadAsZeros)
{
    m_aBytes.resize(10);
    CTestRecord read;
    bool bDamaged = false;
    EXPECT_EQ(ReadInto(read, bDamaged), 0u);
    EXPECT_TRUE(bDamaged);
    EXPECT_EQ(read.m_vPlace, CKVector3());
}

TEST_F(CKBodyIoTest, TheRestOfABodyWithAnImpossibleCountReadsAsZeros)
{
    const auto name = std::ranges::search(m_aBytes, std::string_view("door")).begin();
    const auto friendCount = name + 4 + 10 + 6; // behind name, title and keys
    for (u8* pCount : {&name[-2], &*friendCount})
    {
        const u8 ui8Good = std::exchange(*pCount, 0xF0);
        CTestRecord read;
        bool bDamaged = false;
        EXPECT_EQ(ReadInto(read, bDamaged), 0xABCDu);
        EXPECT_TRUE(bDamaged);
        EXPECT_EQ(read.m_fSpeed, 2.5f);
        EXPECT_EQ(read.m_aKeys[0], pCount == &*friendCount ? 4 : 0);
        EXPECT_EQ(read.m_ui8FriendCount, 0);
        EXPECT_TRUE(read.m_aValues.empty() && read.m_aBones.empty());
        *pCount = ui8Good;
    }
}

TEST(CKBodyIo, SaysWhenItWritesWhatCannotBeReadAgain)
{
    const auto isDamaged = [](auto a_Fields)
    {
        std::vector<u8> aBytes;
        CKBodyIo write = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
        a_Fields(write);
        return write.IsDamaged();
    };
    std::vector<u16> aLong(256);
    std::array<u16, 3> aFixed = {};
    std::string sLong(0x8000, 'x');
    EXPECT_FALSE(isDamaged([&](CKBodyIo& r) { r.Counted<u16>(aLong); }));
    EXPECT_TRUE(isDamaged([&](CKBodyIo& r) { r.Counted<u8>(aLong); }));
    EXPECT_TRUE(isDamaged([&](CKBodyIo& r) { r.Elements(aLong, 257); }));
    EXPECT_TRUE(isDamaged([&](CKBodyIo& r) { r.Elements(aFixed, 4); }));
    EXPECT_TRUE(isDamaged([&](CKBodyIo& r) { r.Fields(sLong); }));
}

TEST(CKBodyIo, MatricesAreWrittenWithTrueFlags)
{
    CKMatrix matrix;
    matrix.right = {2.0f, 0.0f, 0.0f}; // and still marked as the identity
    std::vector<u8> aBytes;
    CKBodyIo write = CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Level);
    write.Fields(matrix);
    ASSERT_EQ(aBytes.size(), 64u);
    CKMatrix read;
    CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Level).Fields(read);
    EXPECT_EQ(read.right.x, 2.0f);
    EXPECT_EQ(read.flags, CKMatrix::k_ui32PerpendicularAxes);
}

TEST(CKClassRegistry, CreatesByNumberAndAnswersNullForStrangers)
{
    const CKClassRegistry& rRegistry = *Pages().m_pClassRegistry;
    EXPECT_STREQ(rRegistry.GetClassDebugName(12, 1001), "Type '12', Id '1001'");
    EXPECT_EQ(rRegistry.GetClassDebugName(12, 1000), nullptr);
    EXPECT_EQ(rRegistry.Create(12, 1000), nullptr);
    EXPECT_EQ(rRegistry.Create(3, 1), nullptr);

    CKRegisteredBase* pObject = CreateObjectById(MakeFullClassId(12, 1001));
    EXPECT_TRUE(IsA<CTestRecord>(pObject));
    EXPECT_TRUE(IsA<CKBaseObject>(pObject));
    EXPECT_FALSE(IsA<CKUpdatableBase>(pObject));
    DestroyObject(pObject);

    u16 ui16Size = 0;
    CKRegisteredBase* pFirst = rRegistry.CreateArray(12, 1001, 3, &ui16Size);
    EXPECT_EQ(ui16Size, sizeof(CTestRecord));
    EXPECT_EQ(static_cast<CTestRecord*>(pFirst)[2].m_strName, "");
    rRegistry.DestroyArray(pFirst);
}
} // namespace
