#pragma once

#include "platform/Window.h"

#include <memory>
#include <optional>
#include <string>

namespace platform
{

enum class BoxIcon : u8
{
    None,
    Error,
};

// What the start of the program asks of the desktop. Texts are UTF-8.
class Desktop
{
public:
    virtual ~Desktop() = default;
    virtual std::optional<Size> GetPrimaryDisplay() = 0;
    virtual bool HasSoundOutput() = 0; // a machine without a card plays in silence: the real desktop always says yes
    virtual bool ClaimSingleInstance(const std::string& a_sKey) = 0;           // held until the process ends
    virtual std::unique_ptr<Window> OpenWindow(const WindowSpec& a_rSpec) = 0; // null on failure
    virtual void ShowMessageBox(const std::string& a_sTitle, const std::string& a_sText, BoxIcon a_eIcon) = 0; // waits
};

std::unique_ptr<Desktop> CreateDesktop();

} // namespace platform
