// Buttons, selectors and lists by themselves.

#include "engine/CKOptionsEditor.h"
#include "tests/ui/MenuBox.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboardButton2d.h"
#include "ui/widgets/CBillboardList2d.h"
#include "ui/widgets/CContainer2d.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"
#include "ui/widgets/CText2d.h"

TEST_F(MenuBox, PicturesOfAButtonArriveTogetherEvenWhenInterrupted)
{
    TestPage& rPage = AddPage(Screen::k_PauseStory, 1);
    CKInterfaceButton& rButton = rPage.Button(0);
    CBillboard2d shadow;
    rButton.m_apPictures[0] = &shadow;
    rButton.m_fItemSpeed = 1.0f;
    const auto setSizes = [&](u8 a_ui8State, CKVector2 a_vMain, CKVector2 a_vShadow)
    {
        rButton.m_aStates[a_ui8State].m_aPictures[1].m_vSize = a_vMain;
        rButton.m_aStates[a_ui8State].m_aPictures[0].m_vSize = a_vShadow;
    };
    setSizes(CKInterfaceButton::k_Idle, {0.2f, 0.1f}, {0.4f, 0.4f});
    setSizes(CKInterfaceButton::k_Focused, {0.4f, 0.2f}, {0.8f, 0.4f});
    rButton.Open(false);
    rButton.Update(0.1f);
    EXPECT_NEAR(shadow.m_vSize.x, 0.2f, 1e-5f) << "half way, like the other one";
    rButton.RequestState(CKInterfaceButton::k_Focus);
    rButton.Update(0.15f);
    EXPECT_NEAR(shadow.m_vSize.x, 0.5f, 1e-5f);
    EXPECT_NEAR(shadow.m_vSize.y, 0.3f, 1e-5f) << "its height goes on, though both looks have the same";
    rButton.Update(0.15f);
    EXPECT_NEAR(shadow.m_vSize.x, 0.8f, 1e-5f);
}

TEST_F(MenuBox, AMereCaptionIsFoundByThePointer)
{
    CText2d caption;
    caption.m_vPosition = {0.5f, 0.5f};
    caption.m_eHAlign = CWidget2dBase::k_Centre;
    caption.m_eVAlign = CWidget2dBase::k_Middle;
    CKInterfaceButton button;
    button.m_pTextWidget = &caption;
    button.m_aStates[CKInterfaceButton::k_Idle].m_aPictures[CKInterfaceButton::k_MainPicture].m_vSize = {0.2f, 0.1f};
    button.Open(false);
    button.Update(0.1f);
    EXPECT_TRUE(button.IsAt({0.55f, 0.46f}));
    EXPECT_FALSE(button.IsAt({0.55f, 0.4f}));
}

TEST_F(MenuBox, SelectorsStepThroughTheirValuesAndWriteTheOption)
{
    CKOptionsEditor& rEditor = Game().m_Options;
    rEditor.BeginEditing();
    rEditor.m_Edited.m_fMusicVolume = 0.5f;
    CKInterfaceButtonDouble selector;
    selector.m_ui8OptionKind = CKInterfaceButtonDouble::k_MusicVolume;
    selector.m_aValues.resize(11);
    selector.Open(true);
    EXPECT_EQ(selector.m_ui8CurrentValue, 6);
    const auto step = [&](u8 a_ui8Direction, u32 a_ui32Times)
    {
        for (u32 i = 0; i < a_ui32Times; ++i)
            for (const u8 ui8Request : {a_ui8Direction, u8(selector.k_Press), u8(selector.k_Focus)})
                selector.RequestState(ui8Request);
        return selector.m_ui8CurrentValue;
    };
    EXPECT_EQ(step(selector.k_Next, 2), 8);
    EXPECT_FLOAT_EQ(rEditor.m_Edited.m_fMusicVolume, 8.0f / 11.0f);
    EXPECT_EQ(step(selector.k_Next, 9), 10);
    selector.m_ui8ValueFlags = CKInterfaceButtonDouble::k_Wraps;
    EXPECT_EQ(step(selector.k_Next, 1), 0);
    EXPECT_EQ(step(selector.k_Previous, 1), 10);
    selector.SetDisabled(true);
    EXPECT_EQ(step(selector.k_Next, 1), 10);
}

TEST_F(MenuBox, AListScrollsByItsArrows)
{
    TestPage& rPage = AddPage(Screen::k_PauseStory, 0);
    std::list<TestButton> entries;
    std::array<CBillboard2d, 2> arrows;
    CKInterfaceScrollingMenu list;
    for (std::size_t i = 0; i < 5; ++i)
        list.m_aItems.push_back(&entries.emplace_back(rPage, i, 5).m_Button);
    for (std::size_t i = 0; i < arrows.size(); ++i)
        list.m_aSides[i].m_apPictures[0] = &arrows[i];
    list.m_ui32NumVisible = 3;
    list.Open(true);
    EXPECT_EQ(list.GetFocusedItem(), 0);
    EXPECT_FALSE(list.HasArrow(list.k_First));
    list.RequestState(list.k_Previous); // from below: onto the arrow at the end
    EXPECT_EQ(list.GetFocusedItem(), list.k_i32NoItem);
    for (u32 i = 0; i < 2; ++i)
        for (const u8 ui8Request : {list.k_Press, list.k_Focus})
            list.RequestState(ui8Request);
    EXPECT_FALSE(list.HasArrow(list.k_Last)) << "there is no more to see";
    EXPECT_EQ(list.GetFocusedItem(), 4);
    list.Update(10.0f);
    EXPECT_EQ(list.GetItem(1)->m_Fade.target, 0.0f);
    EXPECT_EQ(list.GetItem(2)->m_Fade.target, 1.0f);
}

TEST_F(MenuBox, ASelectionPassesHiddenButtonsAndGoesRoundOnRequest)
{
    CScene2d buttons;
    CScene2d others;
    CContainer2d container;
    container.m_pButtonList = &buttons;
    container.m_pOtherList = &others;
    std::array<CBillboardButton2d, 3> aButtons;
    CBillboard2d picture;
    for (CBillboardButton2d& rButton : aButtons)
    {
        rButton.m_eKind = CWidget2dBase::k_GroupButton;
        rButton.Show();
        container.AddWidget(rButton);
    }
    container.AddWidget(picture);
    EXPECT_EQ(container.GetSelectedButton(), &aButtons[2]);
    EXPECT_EQ(container.GetNextWidget(&aButtons[2]), &picture);
    EXPECT_FALSE(container.SelectNext());
    container.m_bWrapSelection = true;
    aButtons[0].Hide();
    EXPECT_TRUE(container.SelectNext());
    EXPECT_EQ(container.GetSelectedButton(), &aButtons[1]);
    aButtons[2].Hide();
    EXPECT_TRUE(container.SelectPrevious() == false || container.GetSelectedButton() == &aButtons[1]);
    container.m_pButtonList = container.m_pOtherList = nullptr;
}

TEST_F(MenuBox, ARowOfPicturesKeepsItsTexturesInOrder)
{
    CBillboardList2d row;
    row.m_vCellSize = {0.1f, 0.1f};
    row.m_fGap = 0.02f;
    row.m_vPosition = {0.5f, 0.5f};
    row.SetTextureCount(3);
    for (u32 i = 0; i < 3; ++i)
    {
        row.AddCell();
        EXPECT_TRUE(row.SetCellTexture(i, i));
    }
    EXPECT_FALSE(row.SetCellTexture(3, 0));
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    EXPECT_NEAR(row.GetRect().m_fLeft, 0.5f - 0.05f / aspect, 1e-5f);
    EXPECT_NEAR(row.GetRect().m_fRight, 0.5f + 0.05f / aspect + 2.0f * 0.12f / aspect, 1e-5f);
    row.RemoveTexture(1);
    EXPECT_EQ(row.m_aCells[1].m_i32Texture, CBillboardList2d::k_i32NoTexture);
    EXPECT_EQ(row.m_aCells[2].m_i32Texture, 1);
}
