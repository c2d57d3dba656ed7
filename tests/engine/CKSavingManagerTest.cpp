#include "engine/CKSavingManager.h"

#include "core/CKClass.h"
#include "core/CKGrowBuffer.h"
#include "core/CKMemoryStream.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
// An object that is known by its id and stores two numbers.
class CStored : public CKClass<CStored, CKBaseObject, 12, 1002>
{
public:
    explicit CStored(u32 a_ui32Id) : m_Id(a_ui32Id, 0, 0, 0) {}

    void TransferBody(CKBodyIo& a_rIo) override { a_rIo.Fields(m_ui8Small, m_ui32Large); }
    const CKUniqueId* GetUid() const override { return &m_Id; }

    u8 m_ui8Small = 7;
    u32 m_ui32Large = 0x01020304;
    CKUniqueId m_Id;
};

// Registers two objects, one of them twice.
class StoringGame : public CKClass<StoringGame, EmptyGame, 12, 2046>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override
    {
        if (a_eSave != CKLoadContext::Profile)
            return;
        for (CStored* pObject : {&m_First, &m_Second, &m_First})
            Pages().m_pSavingManager->AddObject(pObject);
    }

    CStored m_First{0x11};
    CStored m_Second{0x22};
};
const CKClassDescriptor<StoringGame> s_Descriptor;

class CKSavingManagerTest : public testing::Test
{
protected:
    CKSavingManagerTest()
    {
        m_Buffer.Init(200, 8);
        m_Buffer.SetSize(100);
        m_Stream.Open(m_Buffer, CKStreamAccess::Update);
        m_Stream.Seek(100);
    }

    i32 Save(CKLoadContext a_eSave, i32 a_i32Limit)
    {
        return Pages().m_pSavingManager->Save(m_Stream, a_eSave, a_i32Limit);
    }
    std::vector<u8> GetSaved() { return {m_Buffer.GetData() + 100, m_Buffer.GetData() + m_Buffer.GetSize()}; }

    EngineBox m_Engine{StoringGame::k_FullClassId};
    CKGrowBuffer m_Buffer;
    CKMemoryStream m_Stream;
};
} // namespace

TEST_F(CKSavingManagerTest, WritesReferenceEndAndBodyOfEachObject)
{
    EXPECT_EQ(1, Save(CKLoadContext::Profile, 62));
    const std::vector<u8> aExpected = {
        2,    0,    0,    0,                                                                     // objects
        0xFD, 0xFF, 0xFF, 0xFF, 0x11, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 133, 0, 0, 0, // ends at 133
        7,    4,    3,    2,    1,                                                               //
        0xFD, 0xFF, 0xFF, 0xFF, 0x22, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 162, 0, 0, 0, //
        7,    4,    3,    2,    1,
    };
    EXPECT_EQ(aExpected, GetSaved());
}

TEST_F(CKSavingManagerTest, RefusesWhatIsLargerThanItsPlace)
{
    EXPECT_EQ(0, Save(CKLoadContext::Profile, 61));
    EXPECT_TRUE(GetSaved().empty());
    EXPECT_EQ(1, Pages().m_pSavingManager->SaveSealed(m_Stream, CKLoadContext::Profile, 62)) << "without the seal";
    EXPECT_EQ(62u, GetSaved().size());
}

TEST_F(CKSavingManagerTest, TakesObjectsOnlyWhileItSaves)
{
    CStored object(1);
    Pages().m_pSavingManager->AddObject(&object);
    EXPECT_EQ(1, Save(CKLoadContext::LevelState, 3072));
    EXPECT_EQ(std::vector<u8>(4), GetSaved());
}
