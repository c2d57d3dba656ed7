#include "render/CShaderManager.h"

#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

TEST(CShaderManager, IsSwitchedOffOnACapableDevice)
{
    EngineBox box;
    CShaderManager& rShaders = *CShaderManager::Get();
    gfx::Atomic atomic;
    EXPECT_FALSE(rShaders.IsKindSupported(CMaterial::Kind::Plain));
    EXPECT_FALSE(rShaders.AssignPipeline(atomic));

    rShaders.m_bAvailable = true;
    EXPECT_TRUE(rShaders.IsKindSupported(CMaterial::Kind::ShaderParameters));
    rShaders.m_i32DeviceLevel = 4;
    EXPECT_FALSE(rShaders.IsKindSupported(CMaterial::Kind::ShaderParameters));
    EXPECT_TRUE(rShaders.IsKindSupported(CMaterial::Kind::Shader));
}

TEST(CShaderManager, KeepsOneShaderForKeysThatMatch)
{
    const std::vector<u8> aFile = {
        3,  0, 0, 0,                                                           // vertex shaders
        0,  0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 11, 0, 0, 0, // plain
        0,  0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 12, 0, 0, 0, // flag 2 doesn't count
        0,  0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 13, 0, 0, 0, // with bones
        4,  0, 0, 0,                                                           // pixel shaders
        10, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,              //
        10, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0,              // flag 11 counts for this kind
        2,  0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,              //
        2,  0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0,              // but not for this one
    };
    CShaderManager shaders;
    shaders.ReadCacheFile(aFile);
    EXPECT_EQ(shaders.m_PixelShaders.size(), 3u);
    ASSERT_EQ(shaders.m_VertexShaders.size(), 2u);
    EXPECT_EQ(shaders.m_VertexShaders.at({}).m_aui32Code, std::vector<u32>{11});
    const std::vector<CShaderConstantRange> aWithBones = {{6, 1}, {23, 210}, {4, 1}};
    EXPECT_EQ(shaders.m_VertexShaders.at({.m_bFlag4 = true}).m_aRanges, aWithBones);

    shaders.Unload();
    shaders.ReadCacheFile(std::span(aFile).first(70));
    EXPECT_EQ(shaders.m_VertexShaders.size(), 1u) << "cut off in the third one";
    EXPECT_TRUE(shaders.m_PixelShaders.empty());
}
