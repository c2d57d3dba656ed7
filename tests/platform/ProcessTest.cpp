#include "platform/Process.h"

#include <gtest/gtest.h>

#include <vector>

TEST(Process, CommandLineQuotesAllButSwitches)
{
    const auto join = [](std::vector<const char*> a_aArguments) {
        return platform::JoinCommandLine({const_cast<char* const*>(a_aArguments.data()), a_aArguments.size()});
    };
    EXPECT_EQ(join({}), "");
    EXPECT_EQ(join({"game"}), "");
    EXPECT_EQ(join({"game", "-Path", "/my games/data", "-FullScreen"}), "-Path \"/my games/data\" -FullScreen");
    EXPECT_EQ(join({"game", "-Path", "\"data\""}), "-Path \"data\"");
}

TEST(Process, ExecutableFolderHoldsThisProgram)
{
    EXPECT_TRUE(std::filesystem::exists(platform::GetExecutableFolder() / "tests_platform"));
}

TEST(Process, DocumentsFolderCanBeChosen)
{
    setenv("GAME_DOCUMENTS", "/somewhere", 1);
    EXPECT_EQ(platform::GetDocumentsFolder(), "/somewhere");
    unsetenv("GAME_DOCUMENTS");
    EXPECT_TRUE(std::filesystem::is_directory(platform::GetDocumentsFolder()));
}
