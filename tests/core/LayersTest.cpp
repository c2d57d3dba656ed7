#include "platform/File.h"
#include "tests/support/Folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

namespace
{
// From the ground up. A room knows those beside and below it. Whatever isn't here makes data: the game can do without.
constexpr std::string_view k_asFloors[] = {
    " platform ",
    " core ",
    " engine events render input audio world camera ",
    " script fx ui hero game enemies mechanisms levelobjects contests showcase ",
};

std::size_t GetFloor(const std::string& a_sFile)
{
    const std::string sRoom = " " + a_sFile.substr(0, a_sFile.find('/')) + " ";
    const auto floor = std::ranges::find_if(k_asFloors, [&](std::string_view a_sRooms)
                                            { return a_sRooms.find(sRoom) != std::string_view::npos; });
    return static_cast<std::size_t>(floor - std::begin(k_asFloors));
}

bool MayInclude(const std::string& a_sFile, const std::string& a_sIncluded)
{
    const bool bNumbers =
        a_sIncluded == "core/CKTypes.h" || a_sIncluded == "core/CKMath.h" || a_sIncluded == "core/CKQuaternion.h";
    return bNumbers || (GetFloor(a_sIncluded) <= GetFloor(a_sFile) && GetFloor(a_sIncluded) < std::size(k_asFloors));
}
} // namespace

TEST(Layers, NoIncludeLeadsUpwards)
{
    const std::string sInclude = "#include \"";
    u32 ui32Count = 0;
    for (const auto& rEntry : std::filesystem::recursive_directory_iterator(k_szSources))
    {
        if (!rEntry.is_regular_file())
            continue;
        const std::string sFile = std::filesystem::relative(rEntry.path(), k_szSources).string();
        std::ifstream file(rEntry.path());
        for (std::string sLine; std::getline(file, sLine);)
            if (sLine.starts_with(sInclude))
            {
                const std::string sIncluded = sLine.substr(sInclude.size(), sLine.rfind('"') - sInclude.size());
                EXPECT_TRUE(MayInclude(sFile, sIncluded)) << sFile << ": " << sIncluded;
                ++ui32Count;
            }
    }
    EXPECT_GT(ui32Count, 500u);
}
