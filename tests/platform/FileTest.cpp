#include "platform/File.h"

#include <gtest/gtest.h>

#include <fstream>

#include <unistd.h>

using platform::File;
using platform::FileMode;
using platform::ResolveName;

namespace
{

class FileTest : public testing::Test
{
protected:
    FileTest()
    {
        std::filesystem::create_directories(m_Folder / "Lvl003");
        std::ofstream(m_Folder / "Lvl003" / "Str03_05.kwn") << "sector";
        std::ofstream(m_Folder / "GAME.KWN") << "game";
        std::ofstream(m_Folder / "game.kwn") << "other case";
    }

    ~FileTest() override { std::filesystem::remove_all(m_Folder); }

    const std::filesystem::path m_Folder =
        std::filesystem::temp_directory_path() / ("FileTest" + std::to_string(getpid()));
};

} // namespace

TEST_F(FileTest, NamesOfTheGameFindFiles)
{
    struct Case
    {
        const char* m_szName;
        const char* m_szFile; // null: refused
    };
    for (const Case& rCase : {
             Case{"LVL003\\STR03_05.KWN", "Lvl003/Str03_05.kwn"},
             Case{"/lvl003//./str03_05.KWN", "Lvl003/Str03_05.kwn"},
             Case{"GAME.KWN", "GAME.KWN"},
             Case{"game.kwn", "game.kwn"},
             Case{"Game.kwn", "GAME.KWN"},
             Case{"LVL003\\New\\File.kwn", "Lvl003/New/File.kwn"},
             Case{"LVL003\\..\\..\\secret", nullptr},
             Case{"..", nullptr},
             Case{"dots..txt", "dots..txt"},
         })
    {
        const std::filesystem::path expected = rCase.m_szFile ? m_Folder / rCase.m_szFile : std::filesystem::path();
        EXPECT_EQ(ResolveName(m_Folder.string() + '\\', rCase.m_szName), expected) << rCase.m_szName;
        EXPECT_EQ(ResolveName("", m_Folder.string() + '/' + rCase.m_szName), expected) << rCase.m_szName;
    }
}

TEST_F(FileTest, ModesDecideWhatBecomesOfTheFile)
{
    const std::filesystem::path path = m_Folder / "save";
    std::array<std::byte, 8> data{};
    File file;
    EXPECT_FALSE(file.Open(path, FileMode::Read));
    EXPECT_FALSE(file.Open(path, FileMode::Update));
    EXPECT_FALSE(file.Open(m_Folder, FileMode::Read));

    ASSERT_TRUE(file.Open(path, FileMode::Create));
    EXPECT_EQ(file.Write(0, std::as_bytes(std::span("abcdef", 6))), 6u);
    EXPECT_EQ(file.Read(4, data), 2u);
    EXPECT_EQ(data[1], std::byte('f'));

    ASSERT_TRUE(file.Open(path, FileMode::Update));
    EXPECT_EQ(file.GetSize(), 6u);
    ASSERT_TRUE(file.Open(path, FileMode::Create));
    EXPECT_EQ(file.GetSize(), 0u);
    EXPECT_TRUE(file.Close());
}
