#include "render/CTextureDictionary.h"

#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Image.h"
#include "render/CKGraphic.h"
#include "render/CRasterManager.h"
#include "render/CTextureLayer.h"
#include "render/TextureIo.h"
#include "tests/support/EngineBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CTextureDictionary, MipMapsByName)
{
    const std::pair<const char*, bool> aCases[] = {
        {"stone", true}, {"HUD_face", false}, {"my_hud_face", true}, {"a=b", true},   {"a=bX", false},
        {"xo=b", true},  {"a@o", false},      {"a@=x", false},       {"a=@o", false}, {"a=b@c", true},
    };
    for (const auto& [szName, mipMaps] : aCases)
        EXPECT_EQ(CTextureDictionary::HasMipMaps(szName), mipMaps) << szName;
}

TEST(CTextureDictionary, FindsTheNewestTextureOfAName)
{
    const std::string longest(31, 'n');
    CTextureDictionary level;
    level.AddTexture("wall", gfx::Image(1, 1));
    level.AddTexture("door", gfx::Image(1, 1));
    level.AddTexture(longest, gfx::Image(1, 1));
    {
        CTextureDictionary sector;
        sector.AddTexture("Wall", gfx::Image(2, 2));
        EXPECT_EQ(FindTextureByName("wall")->GetDictionary(), &sector.GetTextures());
        EXPECT_EQ(FindTextureByName("door")->GetDictionary(), &level.GetTextures());
    }
    EXPECT_EQ(FindTextureByName("wall")->GetDictionary(), &level.GetTextures());
    EXPECT_TRUE(FindTextureByName(longest));
    EXPECT_FALSE(FindTextureByName(longest + "n"));
    EXPECT_FALSE(FindTextureByName(""));
}

TEST(CTextureDictionary, BothFileForms)
{
    EngineBox box;
    gfx::Image picture(4, 2, {1, 2, 3, 4});
    picture.At(3, 1) = {250, 200, 150, 100};
    for (bool whole : {false, true})
    {
        CTextureDictionary dictionary;
        dictionary.m_bWholeInFile = whole;
        dictionary.AddTexture("stone", picture, gfx::Address::Clamp, gfx::Address::Mirror);
        dictionary.AddTexture("hud_face", picture);
        ObjectFile file({&dictionary});
        ASSERT_TRUE(file.Read());
        const std::vector<gfx::Texture*>& rapTextures = file.GetCopy(dictionary).GetTextures().GetTextures();
        ASSERT_EQ(rapTextures.size(), 2u);
        EXPECT_STREQ(rapTextures[0]->GetName(), "stone");
        EXPECT_EQ(rapTextures[0]->m_eAddressV, gfx::Address::Mirror);
        EXPECT_EQ(rapTextures[0]->m_eFilter, gfx::Filter::LinearMipLinear);
        EXPECT_EQ(rapTextures[1]->m_eFilter, gfx::Filter::Linear);
        EXPECT_EQ(GetTextureImage(*rapTextures[0])->m_aPixels, picture.m_aPixels);
    }
}

TEST(CRasterManager, TexturesOfTheProgramAndTranslations)
{
    EngineBox box;
    CTextureDictionary dictionary;
    CRasterManager& rManager = *Pages().m_pRasterManager;
    CRasterManager level;
    level.m_aEntries = {{.m_sName = "mirror", .m_i32Width = 64, .m_i32Height = 32, .m_ui32Addressing = 0x23},
                        {.m_sName = "film", .m_bCreateRaster = false}};
    level.m_pDictionary = &dictionary;
    CRasterManager texts;
    texts.m_aTranslations = {{"absent", gfx::Image(1, 1)}, {"film", gfx::Image(3, 3)}};

    struct Refs : CKRefReader, CKRefWriter
    {
        CKBaseObject* ResolveRef(u32, CKLoadContext) override { return m_pObject; }
        CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }
        u32 GetObjectRef(const CKBaseObject*, CKLoadContext) override { return 0; }
        CKBaseObject* m_pObject = nullptr;
    } refs;
    refs.m_pObject = &dictionary;
    auto copy = [&](CRasterManager& a_rFrom, CKLoadContext a_eContext)
    {
        std::vector<u8> aBytes;
        CKBodyIo write = CKBodyIo::Write(aBytes, &refs, a_eContext);
        a_rFrom.TransferBody(write);
        CKBodyIo read = CKBodyIo::Read(aBytes, &refs, a_eContext);
        rManager.TransferBody(read);
        EXPECT_FALSE(read.IsDamaged());
    };

    copy(level, CKLoadContext::Level);
    gfx::Ref<gfx::Texture> pMirror = FindTextureByName("mirror");
    ASSERT_TRUE(pMirror && pMirror->GetRaster());
    EXPECT_EQ(pMirror->GetRaster()->m_i32Width, 64);
    EXPECT_EQ(pMirror->m_eAddressU, gfx::Address::Clamp);
    ASSERT_TRUE(FindTextureByName("film"));
    EXPECT_FALSE(FindTextureByName("film")->GetRaster());

    copy(texts, CKLoadContext::LevelTexts);
    EXPECT_EQ(FindTextureByName("film")->GetRaster()->m_i32Width, 3);
    rManager.Release();
    EXPECT_FALSE(FindTextureByName("mirror"));
}

TEST(CTextureLayer, MovesItsTexture)
{
    using Mode = CTextureLayer::Mode;
    CTextureLayer layer;
    CKTimer timer;
    timer.m_afFrameTime[CKTimer::k_GameTime] = 0.125f;
    auto run = [&](u8 a_ui8Flags, u32 a_ui32Frames, CKMatrix a_Matrix = {})
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
            layer.Animate(a_Matrix, a_ui8Flags, timer);
        return a_Matrix;
    };
    layer.m_aAxes[0].m_fSpeed = 1.0f;
    EXPECT_EQ(run(u8(Mode::Scroll) | CTextureLayer::k_MovesU, 10).position, (CKVector3{0.25f, 0, 0}));

    // With steps it stops at every quarter, never at the end, which is the start again.
    layer.m_aAxes[0].m_ui8StepCount = 4;
    layer.m_aAxes[0].m_fPause = 0.5f;
    std::vector<f32> afStops;
    CKMatrix matrix;
    for (u32 i = 0; i < 60; ++i)
    {
        f32 before = matrix.position.x;
        layer.Animate(matrix, u8(Mode::Scroll) | CTextureLayer::k_MovesU | CTextureLayer::k_StepsU, timer);
        if (matrix.position.x == before && (afStops.empty() || afStops.back() != before))
            afStops.push_back(before);
    }
    ASSERT_GE(afStops.size(), 6u);
    afStops.resize(6);
    EXPECT_EQ(afStops, (std::vector<f32>{0.0f, 0.25f, 0.5f, 0.75f, 0.0f, 0.25f}));

    layer = {};
    layer.m_ui16Columns = 4;
    layer.m_ui16Rows = 2;
    layer.m_fPeriod = 2.0f;
    layer.m_fCellScale = 0.25f;
    timer.m_afTime[CKTimer::k_GameTime] = 4.8f;
    EXPECT_EQ(run(u8(Mode::Sheet), 1).position, (CKVector3{0.75f, 0, 0}));
    timer.m_afTime[CKTimer::k_GameTime] = 5.3f;
    EXPECT_EQ(run(u8(Mode::Sheet), 1).position, (CKVector3{0.25f, 0.5f, 0}));
}
