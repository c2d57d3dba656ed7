#pragma once

// The whole sample world, which takes long to write: one copy serves all tests.

#include "tests/support/Folders.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

// Fills the test's folder with links. Without films, which end at once then, unless they are asked for.
inline void LinkSampleWorld(const std::filesystem::path& a_rFolder, bool a_bFilms = false)
{
    ASSERT_EQ(0, std::system((std::string("'") + k_szMakeSample + "' --shared '" + k_szSharedWorld + "'").c_str()))
        << "it writes the world unless that is new";
    for (const auto& rEntry : std::filesystem::directory_iterator(k_szSharedWorld))
        if (a_bFilms || rEntry.path().filename() != "FILMS")
            std::filesystem::create_symlink(rEntry.path(), a_rFolder / rEntry.path().filename());
}
