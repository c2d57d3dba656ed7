#pragma once

#include "core/CKTypes.h"

#include <string>

namespace platform
{
class Desktop;
}

// The whole program but for its core: checks, window, engine, main loop, end. Answers the process's status.
i32 RunProgram(const std::string& a_sCommandLine, platform::Desktop& a_rDesktop);
