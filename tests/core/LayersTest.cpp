#include "platform/File.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

// What the files of a room may include of others.
static bool MayInclude(const std::string& a_sRoom, const std::string& a_sIncluded)
{
    const std::string sFrom = a_sIncluded.substr(0, a_sIncluded.find('/'));
    if (sFrom == a_sRoom)
        return true;
    if (a_sRoom == "platform")
        return a_sIncluded == "core/CKTypes.h" || a_sIncluded == "core/CKMath.h" ||
               a_sIncluded == "core/CKQuaternion.h";
    if (a_sRoom == "core")
        return sFrom == "platform";
    return sFrom != "authoring" && sFrom != "sample" && sFrom != "tests"; // the game can do without its makers
}

TEST(Layers, NoIncludeLeadsUpwards)
{
    const std::string sInclude = "#include \"";
    u32 ui32Count = 0;
    for (const auto& rEntry : std::filesystem::recursive_directory_iterator(SOURCES))
    {
        if (!rEntry.is_regular_file())
            continue;
        const std::string sFile = std::filesystem::relative(rEntry.path(), SOURCES).string();
        std::ifstream file(rEntry.path());
        for (std::string sLine; std::getline(file, sLine);)
            if (sLine.starts_with(sInclude))
            {
                const std::string sIncluded = sLine.substr(sInclude.size(), sLine.rfind('"') - sInclude.size());
                EXPECT_TRUE(MayInclude(sFile.substr(0, sFile.find('/')), sIncluded)) << sFile << ": " << sIncluded;
                ++ui32Count;
            }
    }
    EXPECT_GT(ui32Count, 500u);
}
