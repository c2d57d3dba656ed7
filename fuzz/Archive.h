#pragma once

// What the fuzzer changes and plays: all files of a small world, and its saved games, in one string of bytes.

#include "core/CKTypes.h"

#include <filesystem>
#include <span>
#include <string>
#include <vector>

struct Archive
{
    struct File
    {
        // "game", "level", "sector", "texts", "sound", "film" or "save".
        std::string_view GetKind() const;

        std::string m_sName; // below the data root
        std::vector<u8> m_aBytes;
    };

    static constexpr const char* k_szSaveName = "GAME.SAV"; // lacks the zeros at its end

    static Archive Unpack(std::span<const u8> a_aBytes);
    std::vector<u8> Pack() const;

    static Archive ReadFolder(const std::filesystem::path& a_rFolder);
    void WriteFolder(const std::filesystem::path& a_rFolder) const;

    std::vector<File> m_aFiles;
};

std::vector<u8> ReadBytes(const std::filesystem::path& a_rPath);
void WriteBytes(const std::filesystem::path& a_rPath, std::span<const u8> a_aBytes);
