#include "core/CKFileManager.h"
#include "tests/support/TempFolder.h"
#include "tests/ui/FlatFixture.h"
#include "ui/widgets/CBillboard2d.h"

#include <fstream>

TEST_F(FlatFixture, APictureIsReplacedByAFile)
{
    const TempFolder folder("PictureTest");
    const std::vector<u8> aFile = gfx::EncodePng(gfx::Image(6, 3, {9, 8, 7, 255}));
    std::ofstream(folder.m_Path / "CARD.PNG", std::ios::binary)
        .write(reinterpret_cast<const char*>(aFile.data()), std::streamsize(aFile.size()));
    Pages().m_pFileManager->SetDataRoot(folder.m_Path.string());
    CBillboard2d picture;
    EXPECT_FALSE(picture.LoadPicture("Card", true)) << "there is no texture to take it";
    picture.SetTexture(gfx::Texture::Create());
    EXPECT_TRUE(picture.LoadPicture("Card", true));
    ASSERT_TRUE(picture.GetTexture()->GetRaster());
    EXPECT_EQ(picture.GetTexture()->GetRaster()->m_i32Width, 6);
    EXPECT_STREQ(picture.GetTexture()->GetName(), "Card");

    EXPECT_TRUE(picture.LoadPicture("Missing", true));
    EXPECT_TRUE(CBillboardPart2d::IsPictureLoaderIdle());
    EXPECT_STREQ(picture.GetTexture()->GetName(), "Card") << "what can't be read changes nothing";
}

TEST_F(FlatFixture, APictureLiesWhereItIsAligned)
{
    CBillboard2d picture;
    picture.m_vPosition = {0.5f, 0.5f};
    picture.m_vSize = {0.2f, 0.1f};
    const struct
    {
        CWidget2dBase::HAlign m_eHAlign;
        CWidget2dBase::VAlign m_eVAlign;
        bool m_bWidthOfScreen;
        CRect2d m_Rect;
    } aCases[] = {
        {CWidget2dBase::k_Right, CWidget2dBase::k_Top, true, {0.3f, 0.4f, 0.5f, 0.5f}},
        {CWidget2dBase::k_Centre, CWidget2dBase::k_Middle, false, {0.425f, 0.45f, 0.575f, 0.55f}},
        {CWidget2dBase::k_Left, CWidget2dBase::k_Bottom, true, {0.5f, 0.5f, 0.7f, 0.6f}},
    };
    for (const auto& rCase : aCases)
    {
        picture.m_eHAlign = rCase.m_eHAlign;
        picture.m_eVAlign = rCase.m_eVAlign;
        picture.m_bWidthOfScreen = rCase.m_bWidthOfScreen;
        const CRect2d rect = picture.GetRect();
        EXPECT_NEAR(rect.m_fLeft, rCase.m_Rect.m_fLeft, 0.0001f);
        EXPECT_NEAR(rect.m_fBottom, rCase.m_Rect.m_fBottom, 0.0001f);
        EXPECT_NEAR(rect.m_fRight, rCase.m_Rect.m_fRight, 0.0001f);
        EXPECT_NEAR(rect.m_fTop, rCase.m_Rect.m_fTop, 0.0001f);
    }
}
