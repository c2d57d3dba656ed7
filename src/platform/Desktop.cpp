#include "platform/Desktop.h"

#include "platform/Process.h"

#include <SDL.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace platform
{

namespace
{

class SdlDesktop : public Desktop
{
public:
    // SDL is stopped again: while it runs it takes Ctrl+C and SIGTERM for events, which no message box would serve.
    std::optional<Size> GetPrimaryDisplay() override
    {
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            return std::nullopt;
        SDL_DisplayMode mode = {};
        const bool bKnown = SDL_GetDesktopDisplayMode(0, &mode) == 0 && mode.w > 0 && mode.h > 0; // no screen: 0 x 0
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return bKnown ? std::optional(Size{mode.w, mode.h}) : std::nullopt;
    }

    bool HasSoundOutput() override { return true; }

    // The system lets go of the lock when the process ends, however it ends. Without a place for it the program starts.
    bool ClaimSingleInstance(const std::string& a_sKey) override
    {
        std::string name;
        std::ranges::copy_if(a_sKey, std::back_inserter(name), [](unsigned char a_c) { return std::isalnum(a_c); });
        const char* const szRuntime = std::getenv("XDG_RUNTIME_DIR");
        std::error_code error;
        const std::filesystem::path folder =
            szRuntime && *szRuntime ? szRuntime : std::filesystem::temp_directory_path(error);
        const std::filesystem::path path = folder / (name + "-" + std::to_string(getuid()) + ".lock");
        const i32 descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
        if (descriptor < 0 || flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
            return true;
        close(descriptor);
        return false;
    }

    std::unique_ptr<Window> OpenWindow(const WindowSpec& a_rSpec) override { return platform::OpenWindow(a_rSpec); }

    void ShowMessageBox(const std::string& a_sTitle, const std::string& a_sText, BoxIcon a_eIcon) override
    {
        std::string line = a_sTitle + ": " + a_sText;
        std::ranges::replace(line, '\n', ' ');
        std::fprintf(stderr, "%s\n", line.c_str());
        const u32 flags = a_eIcon == BoxIcon::Error ? SDL_MESSAGEBOX_ERROR : SDL_MESSAGEBOX_INFORMATION;
        SDL_ShowSimpleMessageBox(flags, a_sTitle.c_str(), a_sText.c_str(), nullptr);
    }
};

} // namespace

std::unique_ptr<Desktop> CreateDesktop()
{
    return std::make_unique<SdlDesktop>();
}

} // namespace platform
