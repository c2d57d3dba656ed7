#include "platform/gfx/Font.h"
#include "platform/gfx/Texture.h"
#include "tests/platform/GfxStage.h"

#include <thread>

using namespace gfx;

TEST_F(GfxStage, OneThreadAtATimeDraws)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f, k_Red);
    std::thread([] { EXPECT_FALSE(TakeContext()); }).join();
    GiveContext();
    EXPECT_FALSE(m_Camera.Begin());
    EXPECT_FALSE(m_Camera.Clear(k_Red, true, true));
    EXPECT_FALSE(m_Camera.Show());
    std::thread(
        [&]
        {
            ASSERT_TRUE(TakeContext());
            EXPECT_EQ(Render([&] { Draw(pMesh); }).At(32, 32), k_Red);
            EXPECT_TRUE(m_Camera.Show());
            GiveContext();
        })
        .join();
    pMesh = nullptr; // without the context: its buffers go with the next picture
    ASSERT_TRUE(TakeContext());
    EXPECT_TRUE(m_Camera.Show());
    EXPECT_EQ(Render([&] { Draw(MakeSquare({0, 0, 4}, 1.0f, k_Green)); }).At(32, 32), k_Green);
}

TEST_F(GfxStage, GammaChangesWhatIsShown)
{
    const CKColour grey = {100, 150, 200, 255};
    ASSERT_TRUE(m_Camera.Clear(grey, true, false));
    ASSERT_TRUE(m_Camera.Show());
    EXPECT_EQ(GetShownPicture()->At(5, 5), grey);
    GammaRamp ramp;
    for (u32 i = 0; i < 256; ++i)
        ramp[0][i] = ramp[1][i] = ramp[2][i] = u16((255 - i) * 257);
    SetGammaRamp(ramp);
    ASSERT_TRUE(m_Camera.Show());
    EXPECT_EQ(GetShownPicture()->At(5, 5), (CKColour{155, 105, 55, 255}));
    EXPECT_EQ(ReadPixels(*m_Camera.GetColour())->At(5, 5), grey);
    for (u32 i = 0; i < 256; ++i)
        ramp[0][i] = ramp[1][i] = ramp[2][i] = u16(i * 257);
    SetGammaRamp(ramp);
}

TEST_F(GfxStage, SamplesSmoothEdgesAndChangeAtAnyTime)
{
    // A triangle whose edge crosses pixels: with samples some of them are in between.
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f);
    pMesh->m_aParts[0].m_aIndices = {0, 1, 2};
    pMesh->m_aPositions[2].x -= 0.7f;
    auto countBetween = [&]
    {
        Image image = Render([&] { Draw(pMesh); });
        EXPECT_EQ(image.At(20, 40), k_White);
        return std::count_if(image.m_aPixels.begin(), image.m_aPixels.end(),
                             [](CKColour a_Colour) { return a_Colour.r > 0 && a_Colour.r < 255; });
    };
    EXPECT_EQ(countBetween(), 0);
    ASSERT_GE(GetMaxSamples(), 4u);
    ASSERT_TRUE(SetSamples(4));
    EXPECT_GT(countBetween(), 10);
    Ref<Raster> pCopy = Raster::Create(RasterKind::CameraTexture, 16, 16);
    EXPECT_TRUE(CopyScaled(*m_Camera.GetColour(), *pCopy));
    EXPECT_EQ(ReadPixels(*pCopy)->At(5, 10), k_White);
    EXPECT_TRUE(m_Camera.Show());
    ASSERT_TRUE(SetSamples(0));
    EXPECT_EQ(countBetween(), 0);
    EXPECT_FALSE(SetSamples(GetMaxSamples() + 1));
}

TEST_F(GfxStage, SurvivesNewSizesAndANewDevice)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f, k_Red);
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(32, 32), k_Red);
    SetSize(40, 20);
    m_Camera.m_vWindow = {0.5f, 0.25f};
    Image image = Render([&] { Draw(pMesh); });
    EXPECT_EQ(image.m_i32Width, 40);
    EXPECT_EQ(image.At(20, 10), k_Red);
    EXPECT_EQ(image.At(8, 10), k_Black);
    EXPECT_TRUE(m_Camera.Show()) << "in a window of another size";

    Stop();
    EXPECT_FALSE(m_Camera.Begin());
    ASSERT_TRUE(Start(m_pWindow->GetHandle()));
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(20, 10), k_Red);

    m_pWindow.reset();
    EXPECT_FALSE(m_Camera.Clear(k_Red, true, true));
    Stop();
    m_pWindow = platform::OpenWindow({"test", {k_i32Size, k_i32Size}, false});
    ASSERT_TRUE(Start(m_pWindow->GetHandle()));
}

TEST_F(GfxStage, ATextureTakesANewPictureWhileItIsDrawn)
{
    Ref<Mesh> pMesh = MakeSquare({0, 0, 4}, 1.0f);
    Ref<Texture> pTexture = Texture::Create(Raster::Create(Image(2, 2, k_Red), true));
    pMesh->m_aParts[0].m_pMaterial->m_pTexture = pTexture;
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(32, 32), k_Red);
    std::thread loader([pTexture] { pTexture->SetRaster(Raster::Create(Image(4, 4, k_Green), false)); });
    CKColour meanwhile = Render([&] { Draw(pMesh); }).At(32, 32);
    EXPECT_TRUE(meanwhile == k_Red || meanwhile == k_Green);
    loader.join();
    EXPECT_EQ(Render([&] { Draw(pMesh); }).At(32, 32), k_Green);

    Ref<Raster> pFilm = Raster::Create(RasterKind::Texture, 2, 2, 32, true);
    pTexture->SetRaster(pFilm);
    for (CKColour colour : {k_White, k_Red})
    {
        std::fill_n(pFilm->Lock(), 4, colour);
        pFilm->Unlock();
        EXPECT_EQ(Render([&] { Draw(pMesh); }).At(32, 32), colour);
    }
}

TEST_F(GfxStage, TheCanvasFillsThePicture)
{
    Image pattern(k_i32Size, k_i32Size);
    for (i32 i = 0; i < k_i32Size * k_i32Size; ++i)
        pattern.m_aPixels[i] = {u8(i), u8(i >> 4), u8(i * 7), 255};
    Brush brush;
    brush.m_pTexture = Texture::Create(Raster::Create(pattern, false));
    Canvas& rCanvas = GetCanvas();
    rCanvas.SetIdentity();
    rCanvas.SetMetric(2.0f, 1.0f);
    rCanvas.Push();
    rCanvas.Translate(1.0f, 0.5f);
    rCanvas.Scale(2.0f, 1.0f);
    EXPECT_EQ(Render([&] { EXPECT_TRUE(rCanvas.FillSquare(brush)); }).m_aPixels, pattern.m_aPixels);
    rCanvas.Pop();

    // A bar to the right of the bottom left corner, then turned up.
    brush.m_pTexture = nullptr;
    brush.SetColour(k_Red);
    auto drawBar = [&](f32 a_fDegrees)
    {
        rCanvas.Push();
        rCanvas.Rotate(a_fDegrees);
        rCanvas.Scale(1.0f, 0.2f);
        rCanvas.Translate(0.5f, 0.0f);
        rCanvas.FillSquare(brush);
        rCanvas.Pop();
    };
    Image image = Render([&] { drawBar(0.0f); });
    EXPECT_EQ(image.At(20, 61), k_Red);
    EXPECT_EQ(image.At(1, 30), k_Black);
    image = Render([&] { drawBar(90.0f); });
    EXPECT_EQ(image.At(20, 61), k_Black);
    EXPECT_EQ(image.At(1, 30), k_Red);

    const CKVector2 aLine[] = {{0.0f, 0.5f}, {2.0f, 0.5f}};
    image = Render([&] { rCanvas.DrawLine(aLine, k_Green); });
    EXPECT_TRUE(image.At(30, 31) == k_Green || image.At(30, 32) == k_Green);
}

TEST_F(GfxStage, FontsSetLetterBesideLetter)
{
    Ref<Texture> pLetters = Texture::Create(Raster::Create(Image(4, 4, k_White), false));
    Font font;
    font.SetGlyphs(
        {{u'b', pLetters, {0.5f, 0, 1, 1}, 0.5f}, {u'a', pLetters, {0, 0, 0.5f, 1}, 1.0f}, {u' ', nullptr, {}, 0.5f}});
    EXPECT_FLOAT_EQ(font.GetWidth(u"ab a?", 2.0f), 6.0f);
    EXPECT_EQ(font.Find(u'b')->m_Uv.left, 0.5f);
    EXPECT_EQ(font.Find(u'c'), nullptr);
    RegisterFont("small", &font);
    EXPECT_EQ(FindFont("small"), &font);

    GetCanvas().SetIdentity();
    GetCanvas().SetMetric(4.0f, 4.0f); // 16 pixels a unit
    const Font::Line line = {u"b a", {1.0f, 2.0f}, k_Red};
    Image image = Render([&] { EXPECT_TRUE(font.Draw({&line, 1}, 1.0f)); });
    EXPECT_EQ(image.At(20, 24), k_Red);
    EXPECT_EQ(image.At(28, 24), k_Black) << "the space";
    EXPECT_EQ(image.At(40, 24), k_Red);
    EXPECT_EQ(image.At(20, 36), k_Black) << "below the line";
    EXPECT_EQ(image.At(50, 24), k_Black);
}

TEST(GfxImage, PngKeepsEveryPixelAndRefusesDamage)
{
    Image image(3, 2);
    image.m_aPixels = {{1, 2, 3, 4}, {255, 0, 0, 255}, {0, 0, 0, 0}, {9, 9, 9, 128}, {77, 1, 1, 1}, {0, 255, 0, 254}};
    std::vector<u8> file = EncodePng(image);
    std::optional<Image> back = DecodePng(file);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->m_i32Width, 3);
    EXPECT_EQ(back->m_aPixels, image.m_aPixels);
    EXPECT_FALSE(DecodePng({file.data(), file.size() / 2}));
    EXPECT_FALSE(DecodePng({}));
}

TEST(GfxTexture, LivesAsLongAsSomebodyHoldsIt)
{
    auto pOld = std::make_unique<TextureDictionary>();
    auto pNew = std::make_unique<TextureDictionary>();
    for (auto* pDictionary : {pOld.get(), pNew.get()})
    {
        Ref<Texture> pTexture = Texture::Create();
        pTexture->SetName("Door");
        pDictionary->Add(pTexture);
    }
    Ref<Texture> pFound = FindTexture("door");
    ASSERT_TRUE(pFound);
    EXPECT_EQ(pFound->GetDictionary(), pNew.get());
    EXPECT_EQ(pFound->GetReferenceCount(), 2);
    pNew.reset();
    EXPECT_EQ(pFound->GetReferenceCount(), 1);
    EXPECT_EQ(FindTexture("door")->GetDictionary(), pOld.get());

    Ref<Texture> pRemoved = pOld->Remove(*pOld->GetTextures()[0]);
    EXPECT_EQ(pRemoved->GetReferenceCount(), 1);
    EXPECT_FALSE(FindTexture("door"));
    // Whoever gives away the last hold ends it, listed or not.
    pOld->Add(pRemoved);
    pRemoved->Release();
    pRemoved = nullptr;
    EXPECT_TRUE(pOld->GetTextures().empty());
}
