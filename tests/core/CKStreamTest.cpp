#include "core/CKFileStream.h"
#include "core/CKGrowBuffer.h"
#include "core/CKMemoryStream.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <random>

namespace
{
enum class Kind
{
    File,
    Memory,
};

// Everything that streams do alike, on a real file and in memory.
class CKStreamTest : public testing::TestWithParam<Kind>
{
protected:
    CKStreamTest() { m_Buffer.Init(16, 16); }

    std::unique_ptr<CKStream> Open(CKStreamAccess a_eAccess)
    {
        if (GetParam() == Kind::File)
        {
            auto pFile = std::make_unique<CKFileStream>();
            return pFile->Open(m_Folder.m_Path / "stream", a_eAccess) ? std::move(pFile) : nullptr;
        }
        auto pMemory = std::make_unique<CKMemoryStream>();
        return pMemory->Open(m_Buffer, a_eAccess) ? std::move(pMemory) : nullptr;
    }

    // Opens the stream on these bytes.
    std::unique_ptr<CKStream> Hold(std::string_view a_sBytes, CKStreamAccess a_eAccess = CKStreamAccess::Read)
    {
        std::unique_ptr<CKStream> pStream = Open(CKStreamAccess::Write);
        EXPECT_EQ(i32(a_sBytes.size()), pStream->Write(a_sBytes.data(), i32(a_sBytes.size())));
        EXPECT_EQ(0, pStream->Close());
        return Open(a_eAccess);
    }

    TempFolder m_Folder{"CKStreamTest"};
    CKGrowBuffer m_Buffer;
};

std::string ReadAll(CKStream& a_rStream)
{
    std::string bytes(static_cast<std::size_t>(a_rStream.GetSize()) + 1, '\0');
    a_rStream.Seek(0);
    bytes.resize(static_cast<std::size_t>(a_rStream.Read(bytes.data(), i32(bytes.size()))));
    return bytes;
}

// Three blocks in memory; the device can refuse what is written.
class BlockDevice : public CKBlockStream
{
public:
    BlockDevice() : CKBlockStream(4) { Start(i32(m_sBytes.size()), CKStreamAccess::Update); }
    i32 Close() override { return Flush(); }

    std::string m_sBytes = "abcdefghij";
    bool m_bFull = false;

protected:
    i32 TransferBlock(const u8* a_pSource, u8* a_pDestination, i32 a_i32Offset, i32 a_i32Count) override
    {
        if (a_pSource && m_bFull)
            return 0;
        m_sBytes.resize(std::max(m_sBytes.size(), std::size_t(a_i32Offset + a_i32Count)));
        u8* pDevice = reinterpret_cast<u8*>(m_sBytes.data()) + a_i32Offset;
        std::copy_n(a_pSource ? a_pSource : pDevice, a_i32Count, a_pSource ? pDevice : a_pDestination);
        return a_i32Count;
    }
};
} // namespace

TEST_P(CKStreamTest, SeeksInsideTheDataOnly)
{
    struct Case
    {
        i32 m_i32Offset;
        CKSeekFrom m_eFrom;
        i32 m_i32Position; // afterwards; every case begins at 3
    };
    std::unique_ptr<CKStream> pStream = Hold("0123456789");
    for (const Case& rCase : {
             Case{7, CKSeekFrom::Start, 7},
             Case{10, CKSeekFrom::Start, 10},
             Case{-2, CKSeekFrom::Position, 1},
             Case{0, CKSeekFrom::End, 10},
             Case{4, CKSeekFrom::End, 6},
             Case{11, CKSeekFrom::Start, 3},
             Case{-1, CKSeekFrom::Start, 3},
             Case{0x7FFFFFFF, CKSeekFrom::Position, 3},
             Case{-1, CKSeekFrom::End, 3},
             Case{11, CKSeekFrom::End, 3},
         })
    {
        pStream->Seek(3);
        EXPECT_EQ(rCase.m_i32Position == 3 ? -1 : 0, pStream->Seek(rCase.m_i32Offset, rCase.m_eFrom));
        EXPECT_EQ(rCase.m_i32Position, pStream->Tell()) << rCase.m_i32Offset;
    }
}

TEST_P(CKStreamTest, MovesWhatThereIs)
{
    char acBytes[8] = {};
    std::unique_ptr<CKStream> pStream = Hold("0123456789");
    pStream->Seek(3, CKSeekFrom::End);
    EXPECT_FALSE(pStream->IsEof());
    EXPECT_EQ(3, pStream->Read(acBytes, 8));
    EXPECT_STREQ("789", acBytes);
    EXPECT_TRUE(pStream->IsEof());
    EXPECT_EQ(0, pStream->Read(acBytes, 8));
    EXPECT_EQ(0, pStream->Read(acBytes, -1));
    EXPECT_EQ(0, pStream->Write("x", 1)) << "opened for reading";
    pStream->Close();

    pStream = Open(CKStreamAccess::Update);
    EXPECT_EQ(10, pStream->GetSize());
    pStream->Close();
    pStream = Open(CKStreamAccess::Write);
    EXPECT_EQ(0, pStream->GetSize());
}

// Pieces of all sizes at all places, against the same in a text.
TEST_P(CKStreamTest, KeepsWhatIsWrittenAnywhere)
{
    std::mt19937 random(1);
    auto draw = [&random](std::size_t a_Limit) { return i32(random() % (a_Limit + 1)); };
    std::string expected;
    std::unique_ptr<CKStream> pStream = Open(CKStreamAccess::Write);
    for (i32 i = 0; i < 60; ++i)
    {
        i32 i32Position = draw(expected.size());
        std::string piece(std::size_t(draw(i % 3 == 0 ? 400'000 : 5'000)), char('a' + i % 26));
        ASSERT_EQ(0, pStream->Seek(i32Position));
        ASSERT_EQ(i32(piece.size()), pStream->Write(piece.data(), i32(piece.size())));
        expected.replace(std::size_t(i32Position), piece.size(), piece);
        ASSERT_EQ(i32(expected.size()), pStream->GetSize());

        i32Position = draw(expected.size());
        std::string read(std::size_t(draw(300'000)), '\0');
        pStream->Seek(i32Position);
        read.resize(std::size_t(pStream->Read(read.data(), i32(read.size()))));
        ASSERT_TRUE(read == expected.substr(std::size_t(i32Position), read.size()));
    }
    EXPECT_EQ(0, pStream->Close());
    EXPECT_TRUE(ReadAll(*Open(CKStreamAccess::Read)) == expected);
}

TEST_P(CKStreamTest, ReadsTextsOfTheirOwnLength)
{
    struct Case
    {
        std::string m_sBytes;
        const char* m_szText;
        i32 m_i32Read;
    };
    for (const Case& rCase : {
             Case{std::string("\x03\0abcrest", 9), "abc", 5},
             Case{std::string("\x06\0abcdefrest", 12), "abcd", 8}, // cut, but passed over whole
             Case{std::string("\0\0rest", 6), "", 2},
             Case{std::string("\xFF\xFFrest", 6), "", 2},
             Case{std::string("\xFF\x7F"
                              "ab",
                              4),
                  "ab", 4}, // the data end first
             Case{std::string("\x03", 1), "", 1},
         })
    {
        std::string text = "before";
        std::unique_ptr<CKStream> pStream = Hold(rCase.m_sBytes);
        EXPECT_EQ(rCase.m_i32Read, pStream->ReadString(text, 4));
        EXPECT_EQ(rCase.m_szText, text);
        EXPECT_EQ(rCase.m_i32Read, pStream->Tell());
    }
}

TEST_P(CKStreamTest, WritesTexts)
{
    std::unique_ptr<CKStream> pStream = Open(CKStreamAccess::Write);
    EXPECT_EQ(4, pStream->WriteWideString(nullptr));
    EXPECT_EQ(8, pStream->WriteWideString(u"hé"));
    EXPECT_EQ(6, pStream->Printf("%03d %s", 7, "hi"));
    i32 i32Text = pStream->WriteText("\na\nb");
    pStream->Close();

    pStream = Open(CKStreamAccess::Read);
    bool bFile = GetParam() == Kind::File;
    EXPECT_EQ(bFile ? 6 : 4, i32Text);
    EXPECT_EQ(std::string("\xFF\xFF\xFF\xFF\2\0\0\0h\0\xE9\0"
                          "007 hi",
                          18) +
                  (bFile ? "\r\na\r\nb" : "\na\nb"),
              ReadAll(*pStream));
}

INSTANTIATE_TEST_SUITE_P(, CKStreamTest, testing::Values(Kind::File, Kind::Memory),
                         [](const auto& a_rInfo) { return a_rInfo.param == Kind::File ? "File" : "Memory"; });

TEST(CKBlockStreamTest, TellsWhenTheDeviceIsFull)
{
    BlockDevice device;
    device.Seek(1);
    EXPECT_EQ(2, device.Write("BC", 2));
    device.m_bFull = true;
    char acBytes[8] = {};
    EXPECT_EQ(1, device.Read(acBytes, 3)) << "the next block would take the place of what isn't written yet";
    EXPECT_EQ(-1, device.Flush());
    EXPECT_EQ(-1, device.Close());
    device.m_bFull = false;
    EXPECT_EQ(0, device.Close());
    EXPECT_EQ("aBCdefghij", device.m_sBytes);
}

TEST(CKGrowBufferTest, GrowsByItsGranularityAndNeverBeyondForeignMemory)
{
    CKGrowBuffer buffer;
    CKMemoryStream stream;
    EXPECT_FALSE(stream.Open(buffer, CKStreamAccess::Read));
    EXPECT_TRUE(buffer.Init(20, 32));
    EXPECT_TRUE(buffer.SetSize(33));
    EXPECT_EQ(64, buffer.GetCapacity());
    EXPECT_EQ(0, std::count_if(buffer.GetData(), buffer.GetData() + 64, [](u8 a_ui8) { return a_ui8 != 0; }));
    EXPECT_FALSE(buffer.Reserve(0x7FFFFFFF));

    char acForeign[] = "123456";
    buffer.Attach(acForeign, 4);
    ASSERT_TRUE(stream.Open(buffer, CKStreamAccess::Update));
    stream.Seek(2);
    EXPECT_EQ(2, stream.Write("abcd", 4));
    EXPECT_STREQ("12ab56", acForeign);
    buffer.Free();
    EXPECT_EQ(0, stream.Read(acForeign, 4));
}
