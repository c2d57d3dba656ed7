// What the fuzzer starts from, and what it has found. The sanitizers and the time limit judge.

#include "core/CKYellowPages.h"
#include "engine/CKFileObjects.h"
#include "engine/CKLoadingManager.h"
#include "fuzz/Play.h"
#include "fuzz/Seeds.h"
#include "render/CRenderer.h"
#include "render/CShaderManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Folders.h"

#include <gtest/gtest.h>

constexpr platform::Size k_Tiny = {32, 24};

class Seeds : public testing::TestWithParam<Home>
{
};
INSTANTIATE_TEST_SUITE_P(HostileFiles, Seeds, testing::ValuesIn(k_aeHomes));

TEST_P(Seeds, ArePlayed)
{
    const std::map<std::string, Archive> seeds = MakeSeeds(GetParam());
    EngineBox engine(0, k_Tiny);
    for (const auto& [sName, rWorld] : seeds)
        EXPECT_TRUE(Play(engine, rWorld)) << sName;
}

TEST(HostileFiles, FindingsDoNoHarm)
{
    EngineBox engine(0, k_Tiny);
    for (const auto& rEntry : std::filesystem::directory_iterator(GetTestData("hostile")))
    {
        std::fprintf(stderr, "playing %s\n", rEntry.path().filename().c_str());
        Play(engine, Archive::Unpack(ReadBytes(rEntry.path())));
    }
}

TEST(HostileFiles, CantMakePartsOfTheEngine)
{
    EngineBox engine(0, k_Tiny);
    const CKYellowPages before = Pages();
    const CShaderManager* pShaders = CShaderManager::Get();
    for (const CKFullClassId classId :
         {CKLoadingManager::k_FullClassId, CRenderer::k_FullClassId, CShaderManager::k_FullClassId})
    {
        CKFileObjects objects;
        objects.Create(classId, 2);
        EXPECT_EQ(objects.GetObject(0), nullptr);
        EXPECT_EQ(std::memcmp(&Pages(), &before, sizeof(before)), 0);
        EXPECT_EQ(CShaderManager::Get(), pShaders);
    }
}
