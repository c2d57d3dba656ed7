#pragma once

// What the program knows of its own process and its user. All of it can be called before main.

#include <filesystem>
#include <span>
#include <string>

namespace platform
{

std::filesystem::path GetExecutableFolder();

// GAME_DOCUMENTS, else the desktop's documents folder, else the home folder; empty when there is none. A file that was
// put into the home folder before there was another one is looked for there.
std::filesystem::path GetDocumentsFolder(const std::filesystem::path& a_rFile = {});

// One text of all arguments but the program's name: switches as they are, everything else in double quotes.
std::string JoinCommandLine(std::span<char* const> a_aArguments);

std::string GetSystemLanguage(); // "fr", "en", ...; empty when unknown

} // namespace platform
