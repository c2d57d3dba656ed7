#pragma once

// An empty folder that goes with the test.

#include <filesystem>
#include <string>

#include <unistd.h>

class TempFolder
{
public:
    explicit TempFolder(const std::string& a_sName)
        : m_Path(std::filesystem::temp_directory_path() / (a_sName + std::to_string(getpid())))
    {
        std::filesystem::remove_all(m_Path);
        std::filesystem::create_directories(m_Path);
    }
    ~TempFolder() { std::filesystem::remove_all(m_Path); }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::filesystem::path m_Path;
};
