#include "platform/Process.h"

#include "platform/Desktop.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <optional>
#include <vector>

namespace
{
class ScopedVariable
{
public:
    ScopedVariable(const char* a_szName, const std::filesystem::path& a_rValue) : m_szName(a_szName)
    {
        if (const char* const szBefore = std::getenv(a_szName))
            m_Before = szBefore;
        setenv(a_szName, a_rValue.c_str(), 1);
    }
    ~ScopedVariable() { m_Before ? setenv(m_szName, m_Before->c_str(), 1) : unsetenv(m_szName); }

private:
    const char* m_szName;
    std::optional<std::string> m_Before;
};
} // namespace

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

    // What was saved before there was a documents folder is found in the home folder.
    const TempFolder home("ProcessTest");
    const std::filesystem::path documents = home.m_Path / "Documents";
    const ScopedVariable homeVariable("HOME", home.m_Path);
    const ScopedVariable configVariable("XDG_CONFIG_HOME", home.m_Path);
    std::ofstream(home.m_Path / "user-dirs.dirs") << "XDG_DOCUMENTS_DIR=\"$HOME/Documents\"\n";
    std::ofstream(home.m_Path / "old.sav") << "old";
    EXPECT_EQ(platform::GetDocumentsFolder("old.sav"), home.m_Path);
    std::filesystem::create_directory(documents);
    EXPECT_EQ(platform::GetDocumentsFolder("old.sav"), home.m_Path);
    EXPECT_EQ(platform::GetDocumentsFolder("new.sav"), documents);
    std::ofstream(documents / "old.sav") << "newer";
    EXPECT_EQ(platform::GetDocumentsFolder("old.sav"), documents);
}

TEST(Process, LetsOneInstanceIn)
{
    const TempFolder runtime("ProcessTest");
    const ScopedVariable runtimeVariable("XDG_RUNTIME_DIR", runtime.m_Path);
    const auto pDesktop = platform::CreateDesktop();
    EXPECT_TRUE(pDesktop->ClaimSingleInstance("game"));
    EXPECT_FALSE(pDesktop->ClaimSingleInstance("game"));
    EXPECT_TRUE(pDesktop->ClaimSingleInstance("another game"));
}
