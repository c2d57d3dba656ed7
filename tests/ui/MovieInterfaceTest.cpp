#include "core/CKClock.h"
#include "input/CKInputActions.h"
#include "platform/gfx/Movie.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/Hands.h"
#include "tests/support/ObjectFile.h"
#include "tests/ui/FlatFixture.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"

namespace
{
// A display with a panel in the middle of its stage, on which widgets and nodes stand.
class MovieInterface : public FlatFixture
{
protected:
    explicit MovieInterface(platform::Size a_Window = {320, 240}) : FlatFixture(a_Window)
    {
        m_Sector.SetCurrent(true);
        m_Interface.m_pSector = &m_Sector;
        m_Interface.m_pMovie = std::make_unique<gfx::Movie>();
        gfx::Movie::Object& rPanel = m_Interface.m_pMovie->m_Stage.AddChild("Panel");
        rPanel.m_Start.m_vPlace = {0.6667f, -0.5f};
        rPanel.m_aScenes = {{"Leave", false, {{0.01f, {.m_Colour = {255, 255, 255, 0}}}}, {{0.01f, "Left"}}}};
        gfx::Movie::Object& rLabel = rPanel.AddChild("label");
        rLabel.m_Text = {.m_sFont = "Half"};

        m_Place.m_aEntries.emplace_back().m_sName = "Panel";
        m_Leave.m_sName = "Leave";
        m_Left.m_sName = "Left";
        m_Label.m_sName = "LABEL";
        m_HotSpot.m_pTarget = &m_Place;
        m_HotSpot.m_aWidgets = {{&m_Heart, {0.1f, 0.0f}},
                                {&m_Hidden, {}, CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode}};
        m_HotSpot.m_aNodes = {{&m_Gauge, {0.0f, 0.1f, 2.0f}}};
        m_Interface.m_apAnimations = {&m_Place};
        m_Interface.m_apTexts = {&m_Label};
        m_Interface.m_apMessagesIn = {&m_Left};
        m_Interface.m_apMessagesOut = {&m_Leave};
        m_Interface.m_apHotSpots = {&m_HotSpot};
    }
    ~MovieInterface() override { Pages().m_pFlashManager->m_apUIs.clear(); }

    void Start()
    {
        m_HotSpot.AfterLoad(CKLoadContext::Level);
        m_Interface.AfterLoad(CKLoadContext::Level);
        Pages().m_pFlashManager->m_apUIs = {&m_Interface};
        Pages().m_pGraphic->m_pRenderer->AddUpdateManager(m_rManager);
        m_Engine.Loop().OnLevelStart();
        m_Interface.Start(true);
        m_Engine.StepFrame();
    }

    CKSector m_Sector;
    CKFlashUI m_Interface;
    CKFlashAnimation m_Place;
    CKFlashText m_Label;
    CKFlashMessageOut m_Leave;
    CKFlashMessageIn m_Left;
    CFlashHotSpot m_HotSpot;
    CBillboard2d m_Heart;
    CBillboard2d m_Hidden;
    CNode m_Gauge;
};

class WideMovieInterface : public MovieInterface
{
protected:
    WideMovieInterface() : MovieInterface({640, 360}) {}
};
} // namespace

TEST_F(MovieInterface, APauseCoversWidgetsAndLeavesThemAsTheyWere)
{
    Start();
    EXPECT_TRUE(m_Heart.IsDrawn());
    EXPECT_FALSE(m_Hidden.IsVisible()) << "its screen hasn't shown it";
    EXPECT_FALSE(m_Gauge.IsHidden());

    m_Interface.SetFlag(CKFlashUI::k_Paused, true);
    m_Engine.StepFrame();
    EXPECT_FALSE(m_Heart.IsDrawn());
    EXPECT_TRUE(m_Gauge.IsHidden());
    m_Hidden.Show();
    m_Interface.SetFlag(CKFlashUI::k_Paused, false);
    m_Engine.StepFrame();
    EXPECT_TRUE(m_Heart.IsDrawn());
    EXPECT_TRUE(m_Hidden.IsDrawn());
    EXPECT_FALSE(m_Gauge.IsHidden());

    m_Leave.Send();
    m_Engine.StepFrame();
    EXPECT_FALSE(m_Heart.IsDrawn());
    EXPECT_TRUE(m_Heart.IsVisible());
}

TEST_F(MovieInterface, HearsTheKeysUnlessAQuestionIsOpen)
{
    Start();
    m_Interface.m_ai32ActionMessages[MenuAction::k_Validate] = m_Leave.m_i32Label;
    Pages().m_pFlashManager->m_bModal = true;
    PressKey(platform::Key::Return);
    m_Engine.StepFrame();
    m_Engine.StepFrame();
    EXPECT_TRUE(m_Heart.IsDrawn());
    Pages().m_pFlashManager->m_bModal = false;
    m_Engine.StepFrame();
    m_Engine.StepFrame();
    EXPECT_FALSE(m_Heart.IsDrawn());
    ReleaseKey(platform::Key::Return);
}

TEST_F(MovieInterface, ADisplayThatChangesAllocatesNothing)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    Start();
    CText2d text;
    text.SetFont(0);
    text.m_vBox = {1.0f, 0.2f};
    const auto runFrame = [&](u32 a_ui32Frame)
    {
        const char* szCount = a_ui32Frame % 2 ? "17 of 20 and many more" : "18 of 20, which is long";
        m_Label.SetTextA(szCount);
        text.SetStringA(szCount);
        if (a_ui32Frame % 4 == 0)
            m_Interface.Stop(true);
        m_Interface.Start(true);
        m_Leave.Send();
        m_rManager.NotifyEvent(CEvent2d::k_TextsChanged, false);
        m_rManager.Update(Pages().m_pClock->GetTimer());
    };
    for (u32 frame = 0; frame < 20; ++frame)
    {
        const AllocationCount count;
        runFrame(frame);
        if (frame > 10)
        {
            EXPECT_EQ(count.Get(), 0u) << "in frame " << frame;
        }
    }
}

TEST_F(MovieInterface, ThingsStandOnTheMovieInAPictureOf4To3)
{
    Start();
    EXPECT_NEAR(m_Heart.m_vPosition.x, 0.5f + 0.1f * 0.75f, 0.001f);
    EXPECT_NEAR(m_Heart.m_vPosition.y, 0.5f, 0.001f);
    EXPECT_NEAR(m_Gauge.GetPosition().x, 0.5f, 0.001f);
    EXPECT_NEAR(m_Gauge.GetPosition().y, 0.6f, 0.001f);
    EXPECT_NEAR(m_Gauge.m_Frame.m_Modelling.right.x, 1.0f, 0.001f);
}

TEST_F(WideMovieInterface, ThingsStandOnTheMovieInAWidePicture)
{
    Start();
    EXPECT_NEAR(m_Heart.m_vPosition.x, 0.5f + 0.1f * 0.5625f, 0.001f);
    EXPECT_NEAR(m_Gauge.GetPosition().x, 0.5f, 0.001f);
    EXPECT_NEAR(m_Gauge.m_Frame.m_Modelling.right.x, 0.75f, 0.001f) << "as wide as it is high";
    m_Interface.m_eHAnchor = CKFlashUI::k_AnchorRight;
    m_Interface.Layout();
    m_Engine.StepFrame();
    EXPECT_NEAR(m_Gauge.GetPosition().x, 1.0f - 0.5f * 0.75f, 0.001f);
}

TEST_F(MovieInterface, IsTheSameAfterAFile)
{
    const std::vector<CKBaseObject*> apObjects = {&m_Interface, &m_Place, &m_Label,  &m_Leave, &m_Left,
                                                  &m_HotSpot,   &m_Heart, &m_Hidden, &m_Gauge, &m_Sector};
    ObjectFile file(apObjects);
    ASSERT_TRUE(file.Read());
    CKFlashUI& rCopy = file.GetCopy(m_Interface);
    ASSERT_TRUE(rCopy.m_pMovie);
    EXPECT_EQ(file.GetCopy(m_HotSpot).m_aWidgets[0].m_pWidget, &file.GetCopy(m_Heart));
    CKFlashText& rLabel = file.GetCopy(m_Label);
    ASSERT_EQ(rLabel.m_apObjects.size(), 1u) << "letter case doesn't matter";
    EXPECT_EQ(rLabel.m_apObjects[0]->m_Text->m_sText, u"NO_ID_LABEL");
    rLabel.SetTextA("12");
    EXPECT_EQ(rLabel.m_apObjects[0]->m_Text->m_sText, u"12");
    EXPECT_NE(file.GetCopy(m_Leave).m_i32Label, CKFlashObjectBase::k_i32NoLabel);
    EXPECT_NE(file.GetCopy(m_Left).m_i32Label, CKFlashObjectBase::k_i32NoLabel);

    // A movie with a place that isn't one leaves an empty interface.
    m_Interface.m_pMovie->m_Stage.m_aChildren.front().m_Start.m_vPlace.x = std::numeric_limits<f32>::infinity();
    ObjectFile damaged(apObjects);
    EXPECT_FALSE(damaged.Read());
    EXPECT_FALSE(damaged.GetCopy(m_Interface).m_pMovie);
    damaged.GetCopy(m_Interface).Start(true);
}

TEST_F(FlatFixture, FontsComeWithTheTextsAndGoWithTheLanguage)
{
    m_rManager.SetFont(2, "Second", MakeFont());
    CManager2d original;
    original.m_pLetters = std::make_unique<gfx::TextureDictionary>();
    auto pLetters = gfx::Texture::Create(gfx::Raster::Create(gfx::Image(8, 8, {1, 2, 3, 4}), false));
    pLetters->SetName("Letters");
    original.m_pLetters->Add(pLetters);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs({{u'a', pLetters, {0.25f, 0, 1, 1}, 0.75f}});
    original.SetFont(2, "Read", std::move(pFont));

    ObjectFile file({&original}, CKLoadContext::LevelTexts);
    ASSERT_TRUE(file.Read());
    CManager2d& rCopy = file.GetCopy(original);
    ASSERT_TRUE(rCopy.GetFont(2));
    EXPECT_EQ(rCopy.GetFont(1), nullptr);
    EXPECT_EQ(rCopy.GetFontName(2), "Read");
    EXPECT_EQ(gfx::FindFont("Read"), rCopy.GetFont(2));
    EXPECT_EQ(rCopy.GetFont(2)->Find(u'a')->m_Uv.left, 0.25f);
    EXPECT_TRUE(rCopy.GetFont(2)->Find(u'a')->m_pTexture);
    rCopy.OnLanguageUnloading();
    EXPECT_EQ(rCopy.GetFont(2), nullptr);
    EXPECT_EQ(gfx::FindFont("Read"), nullptr);
}

TEST_F(FlatFixture, AListOfWidgetsKeepsItsOrder)
{
    CScene2d scene;
    CScene2d other;
    std::array<CBillboard2d, 3> aWidgets;
    for (CBillboard2d& rWidget : aWidgets)
        other.AddWidget(rWidget);
    EXPECT_EQ(scene.AddWidget(aWidgets[0]), 0);
    EXPECT_EQ(scene.AddWidget(aWidgets[1]), 1) << "it leaves the list that it was in";
    EXPECT_EQ(scene.AddWidget(aWidgets[2]), 2);
    EXPECT_EQ(other.GetFirstWidget(), nullptr);
    scene.MoveToFront(aWidgets[2]);
    EXPECT_EQ(scene.GetWidget(2), &aWidgets[2]) << "the last one stays";
    scene.MoveToFront(aWidgets[1]);
    EXPECT_EQ(scene.GetWidget(0), &aWidgets[1]);
    EXPECT_EQ(scene.GetWidget(3), nullptr);

    // A file whose links lead back.
    aWidgets[2].m_pNext = &aWidgets[1];
    scene.CheckLinks();
    EXPECT_EQ(scene.m_ui32NumWidgets, 3u);
    EXPECT_EQ(aWidgets[2].m_pNext, nullptr);
}
