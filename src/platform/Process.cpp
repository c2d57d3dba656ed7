#include "platform/Process.h"

#include <cstdlib>
#include <fstream>
#include <string_view>

#include <pwd.h>
#include <unistd.h>

namespace platform
{

namespace
{

std::string GetVariable(const char* a_szName)
{
    const char* const szValue = std::getenv(a_szName);
    return szValue ? szValue : "";
}

std::filesystem::path GetHomeFolder()
{
    std::string home = GetVariable("HOME");
    if (home.empty())
        if (const passwd* const pUser = getpwuid(getuid()))
            home = pUser->pw_dir;
    return home;
}

// The desktop keeps its folders in lines such as XDG_DOCUMENTS_DIR="$HOME/Documents".
std::filesystem::path ReadDesktopFolder(const std::filesystem::path& a_rHome)
{
    const std::string configuration = GetVariable("XDG_CONFIG_HOME");
    std::ifstream file((configuration.empty() ? a_rHome / ".config" : std::filesystem::path(configuration)) /
                       "user-dirs.dirs");
    constexpr std::string_view k_sStart = "XDG_DOCUMENTS_DIR=\"";
    constexpr std::string_view k_sHome = "$HOME/";
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(k_sStart))
        {
            const std::string value = line.substr(k_sStart.size(), line.rfind('"') - k_sStart.size());
            return value.starts_with(k_sHome) ? a_rHome / value.substr(k_sHome.size()) : std::filesystem::path(value);
        }
    return {};
}

} // namespace

std::filesystem::path GetExecutableFolder()
{
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
    return error ? std::filesystem::path(".") : program.parent_path();
}

std::filesystem::path GetDocumentsFolder(const std::filesystem::path& a_rFile)
{
    if (const std::string chosen = GetVariable("GAME_DOCUMENTS"); !chosen.empty())
        return chosen;
    const std::filesystem::path home = GetHomeFolder();
    const std::filesystem::path documents = ReadDesktopFolder(home);
    std::error_code error;
    const bool bInHome = std::filesystem::is_regular_file(home / a_rFile, error) &&
                         !std::filesystem::is_regular_file(documents / a_rFile, error);
    return std::filesystem::is_directory(documents, error) && !bInHome ? documents : home;
}

std::string JoinCommandLine(std::span<char* const> a_aArguments)
{
    std::string line;
    for (const std::string_view argument : a_aArguments.subspan(a_aArguments.empty() ? 0 : 1))
    {
        if (!line.empty())
            line += ' ';
        const bool bAsItIs = argument.starts_with('-') || argument.starts_with('"');
        line += bAsItIs ? std::string(argument) : '"' + std::string(argument) + '"';
    }
    return line;
}

std::string GetSystemLanguage()
{
    for (const char* const szName : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const std::string value = GetVariable(szName); !value.empty())
        {
            const std::string language = value.substr(0, value.find_first_of("_.@"));
            return language == "C" || language == "POSIX" ? "" : language;
        }
    return "";
}

} // namespace platform
