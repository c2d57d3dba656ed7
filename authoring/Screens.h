#pragma once

// Makes the menu pages and displays of a level, one function each:
//
//     static void AddStoryPause(Screens& r)
//     {
//         using Page = CKQ4MenuPauseStory;
//         auto page = r.AddPage<Page>(Screen::k_PauseStory, {u"Pause", u"Pause"});
//         page.AddButton(Page::k_Continue, {u"Continue", u"Continuer"});
//     }
//
// A screen's numbers come from the enums of its class. What it doesn't name stays empty.

#include "authoring/MovieClip.h"
#include "authoring/World.h"
#include "game/CKScreens.h"
#include "platform/gfx/Emitter.h"
#include "render/CDrawMode.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashUI.h"

struct CKBarGaugeSetting;
class CBillboard2d;
class CKFlashAnimation;
class CKFlashText;
class CKInterfaceButton;
class CKInterfaceButtonDouble;
class CKInterfaceScrollingMenu;
class CKLocTextAccessor;
class CKSoundList;
class CScene2d;
class CParticlesNodeFx;
class CText2d;

// What all pages have in common. The plates have a border of a quarter of their width.
struct ScreenLook
{
    gfx::Ref<gfx::Texture> m_pPage;
    gfx::Ref<gfx::Texture> m_pHeader;
    gfx::Ref<gfx::Texture> m_pButton;
    gfx::Ref<gfx::Texture> m_pArrow; // to the right
    gfx::Ref<gfx::Texture> m_pPointer;
    gfx::Ref<gfx::Texture> m_pBarRoom; // its border is a quarter of its height
    CKColour m_Text;
    CKColour m_FocusedText;
    CKColour m_Title;
    CKColour m_Button;                      // of its plate
    CKColour m_Focus;                       // of the focused one
    CKSoundList* m_pButtonSounds = nullptr; // focus, refusal, press
};

class Screens;

// A screen in the making: its movie, and what ties it to the game.
class ScreenDraft
{
public:
    ScreenDraft(Screens& a_rScreens, CKMenuInterfaceBase& a_rScreen, CKFlashUI::Anchor a_eAnchor);

    Clip AddClip(CKVector2 a_vPlace, Clip::Begin a_eBegin = Clip::Shown); // from the stage's lower left corner
    // The screen's table for the movie: what it presses, writes, and looks up.
    void Out(u32 a_ui32Index, const Clip::Button& a_rButton);
    void Out(u32 a_ui32Index, const Clip::Text& a_rText, CKLocTextAccessor* a_pText = nullptr);
    void Out(u32 a_ui32Index, const Clip& a_rPlace);
    std::string In(u32 a_ui32Index);                                  // the call that the screen hears as this one
    void AddLabel(const Clip::Text& a_rText, const Words& a_raWords); // never changes, except with the language

    // A widget of the screen that goes where the clip goes. The flags say what the screen does to it itself.
    void Carry(u32 a_ui32Bound, const Clip& a_rClip, CWidget2dBase* a_pWidget,
               u32 a_ui32Flags = CFlashHotSpot::k_HideWithTarget);
    void Carry(u32 a_ui32Bound, CFlashHotSpot& a_rPlace, CWidget2dBase* a_pWidget, u32 a_ui32Flags,
               CKVector2 a_vOffset = {});
    // Lets a carried widget sway when the screen wants it, by a part of its size and so many times a second. It may
    // also pulse.
    void Sway(u32 a_ui32Bound, f32 a_fAmplitude, f32 a_fFrequency);
    // A bar that the screen fills, in front of the room that there is for more. The clip's place is its lower left end,
    // or the right one for bars that fill from there. It is in front of all movies.
    CNode* AddGauge(u32 a_ui32Bound, const Clip& a_rClip, CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pFill,
                    std::array<CKBarGaugeSetting, 2>& a_raSettings);
    // Particles for a group of the screen's markers, so many at each.
    void AddSparks(u32 a_ui32Group, const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                   CDrawMode a_eDrawMode = CDrawMode::Blended);
    CFlashHotSpot* Follow(const Clip& a_rClip);
    CKInterfaceButton* AddButtonAt(u32 a_ui32Index, CKLocTextAccessor* a_pCaption, CKVector2 a_vSize,
                                   CFlashHotSpot& a_rPlace, CKVector2 a_vOffset = {});
    CKInterfaceButton* AddPlateButton(u32 a_ui32Index, CKVector2 a_vSize, CFlashHotSpot& a_rPlace,
                                      CKVector2 a_vOffset = {}); // without a caption

    static constexpr u32 k_ui32DrivenByButton =
        CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode | CFlashHotSpot::k_ColoredByCode;
    static constexpr f32 k_fCaptionSize = 0.5f;

    void MakeModal(); // a message box drives it, also while the clock stands

protected:
    CKFlashText* AddElement(const Clip::Text& a_rText, CKLocTextAccessor* a_pText);
    CKFlashAnimation* AddPlace(const Clip& a_rClip);

    Screens& m_rScreens;
    CKMenuInterfaceBase& m_rScreen;
    CKFlashUI& m_rInterface;
};

struct PageShape
{
    f32 m_fWidth = 0.72f;              // of the paper; selectors need 0.95
    f32 m_fRowStep = 0.1f;             // room for seven rows; 0.072: for ten
    f32 m_fRowGap = 0.02f;             // between buttons
    std::vector<f32> m_afColumns = {}; // their widths, from the left; none: a single one
    CKVector2 m_vMiddle = {0.667f, 0.47f};
    CKFlashUI::Anchor m_eAnchor = CKFlashUI::k_AnchorCentre;
};

// A menu page. What is added stands one below the other. Without a title of its own, it gets one with AddTitle.
class PageDraft : public ScreenDraft
{
public:
    PageDraft(Screens& a_rScreens, CKMenuInterfaceBase& a_rPage, const Words& a_raTitle, PageShape a_Shape);

    CKInterfaceButton* AddButton(u32 a_ui32Index, const Words& a_raCaption);
    CKInterfaceButton* AddButton(u32 a_ui32Index, CKLocTextAccessor* a_pCaption);
    CKInterfaceButton* AddDoor(u32 a_ui32Index, const Words& a_raCaption, Screen::Id a_eScreen); // to another page
    // The key for "back" presses it too, and is shown. Without a page, the button's own one knows where it leads.
    CKInterfaceButton* AddBack(u32 a_ui32Index, const Words& a_raCaption, std::optional<Screen::Id> a_Screen = {});
    // Comes so many seconds after the page, which hears nothing until then: something else shall be read first.
    CKInterfaceButton* AddLateButton(u32 a_ui32Index, const Words& a_raCaption, f32 a_fSeconds);
    // A picture that is a button, and the one of who can't press it; perhaps with a name below.
    CKInterfaceButton* AddTile(u32 a_ui32Index, f32 a_fSize, const gfx::Ref<gfx::Texture>& a_rpPicture,
                               const gfx::Ref<gfx::Texture>& a_rpDisabled, const Words& a_raName = {});
    // Shows a picture of 16:9. The page reads the texts.
    CKInterfaceButton* AddPictureButton(u32 a_ui32Index, gfx::Ref<gfx::Texture> a_pPicture,
                                        CKLocTextAccessor* a_pTexts);
    void AddMark(u32 a_ui32Bound, gfx::Ref<gfx::Texture> a_pPicture); // on the last button; the page shows it
    // Its values are the option's, or just these words.
    CKInterfaceButtonDouble* AddSelector(u32 a_ui32Index, const Words& a_raCaption, u8 a_ui8OptionKind,
                                         const std::vector<Words>& a_aaValues);
    // Of buttons, some of which are in view.
    CKInterfaceScrollingMenu* AddList(u32 a_ui32Index, const std::vector<Words>& a_aaItems, u32 a_ui32Visible);
    CKInterfaceButton* AddKey(u32 a_ui32Index, u8 a_ui8MenuAction);     // that nobody sees, but this key presses it
    CText2d* AddLine(u32 a_ui32Bound, u32 a_ui32Lines = 1);             // a text that the page writes
    CText2d* AddHeading(const Words& a_raWords);                        // of what follows in the column
    void AddPicture(u32 a_ui32Bound, f32 a_fSize);                      // the page chooses it
    void AddMovieLine(u32 a_ui32Out, f32 a_fHeight, CKColour a_Colour); // the movie's; the page writes it
    void AddFact(u32 a_ui32Bound, const Words& a_raCaption);            // the same, behind a caption
    // A number of the movie behind a caption, which the page may show and hide.
    void AddCount(u32 a_ui32Out, const Words& a_raCaption, std::optional<u32> a_Caption = {});
    void AddTitle(u32 a_ui32Bound, const Words& a_raTitle); // the page shows and hides it
    // A button between a picture and a text. The page chooses all three.
    CKInterfaceButton* AddEntry(u32 a_ui32Index, u32 a_ui32Picture, u32 a_ui32Text);
    // A letter that the page writes, with a button on either side of it.
    void AddLetter(u32 a_ui32Bound, u32 a_ui32Back, u32 a_ui32Forward);
    void AddEither(u32 a_ui32FirstBound, const std::vector<Words>& a_aaTexts); // in one place; the page shows one
    // Texts of the movie side by side.
    struct Cell
    {
        u32 m_ui32Out;
        f32 m_fShare; // of the column's width
        gfx::Movie::Justify m_eJustify = gfx::Movie::Justify::Left;
        Words m_aWords = {}; // none: the page writes it
    };
    void AddCells(f32 a_fHeight, const std::vector<Cell>& a_raCells);
    void AddScreen(const gfx::Ref<gfx::Texture>& a_rpPicture, CKVector2 a_vSize); // for films
    void NextColumn() { ++m_Column; }

private:
    struct Row
    {
        f32 m_fHeight;
        std::function<void(CKVector2 a_vMiddle)> m_Place;
        std::optional<u32> m_Widget = {};
        std::size_t m_Column = 0;
    };

    template <class T>
    T* AddWidget(u32 a_ui32Index);
    CBillboard2d* AddArrow(f32 a_fDegrees, CFlashHotSpot& a_rPlace); // 0: to the right
    void AddKeys();
    void AddRow(Row a_Row);
    void Arrange();
    void ConnectRows() const;
    f32 GetColumnWidth() const;
    CKVector2 GetRowSize() const;
    f32 GetDelay() const; // until the next widget appears
    CText2d* AddTextOnPaper(f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font, u32 a_ui32Flags = 1);
    std::function<void(CKVector2 a_vMiddle)> PlaceLast(std::initializer_list<f32> a_afAside) const;

    const PageShape m_Shape;
    Clip m_Page;
    Plate m_Paper;
    Plate m_Header;
    std::optional<Clip::Text> m_Title;
    CFlashHotSpot* m_pRows = nullptr;   // carries all widgets
    std::size_t m_Keys = 0;             // among them
    std::vector<std::size_t> m_aTitles; // among them
    std::vector<Row> m_aRows;           // from the top, column by column
    std::size_t m_Column = 0;
};

template <class T, class Draft>
class ScreenOf : public Draft
{
public:
    ScreenOf(Screens& a_rScreens, T& a_rScreen, const auto&... a_rArguments)
        : Draft(a_rScreens, a_rScreen, a_rArguments...), m_rOwn(a_rScreen)
    {
    }
    T* operator->() const { return &m_rOwn; }

private:
    T& m_rOwn;
};

class Screens
{
public:
    // With the level's scenes, fonts and message box.
    Screens(World& a_rWorld, SampleLevel& a_rLevel, ScreenLook a_Look);
    ~Screens(); // pointers lie in front of everything
    Screens(const Screens&) = delete;
    Screens& operator=(const Screens&) = delete;

    template <class T>
    ScreenOf<T, ScreenDraft> AddDisplay(Display::Place a_ePlace,
                                        CKFlashUI::Anchor a_eAnchor = CKFlashUI::k_AnchorCentre)
    {
        T* pDisplay = m_rLevel.New<T>();
        pDisplay->m_ui32Flags = CKMenuInterfaceBase::k_Active;
        m_rLevel.m_pGameManager->m_Screens.m_apDisplays[a_ePlace] = pDisplay;
        return {*this, *pDisplay, a_eAnchor};
    }
    template <class T>
    ScreenOf<T, PageDraft> AddPage(Screen::Id a_eScreen, const Words& a_raTitle, PageShape a_Shape = {})
    {
        T* pPage = m_rLevel.New<T>();
        m_rLevel.m_pGameManager->m_Screens.m_apMenus[a_eScreen] = pPage;
        return {*this, *pPage, a_raTitle, a_Shape};
    }

    // One without paper, title and rows.
    template <class T>
    ScreenOf<T, ScreenDraft> AddBarePage(Screen::Id a_eScreen, CKFlashUI::Anchor a_eAnchor)
    {
        T* pPage = m_rLevel.New<T>();
        m_rLevel.m_pGameManager->m_Screens.m_apMenus[a_eScreen] = pPage;
        return {*this, *pPage, a_eAnchor};
    }

    // Widgets. Texts have a font size of 1 for lines of 0.108; their box is a part of the picture's height.
    CText2d* AddText(f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font);
    // In no scene yet.
    static CText2d* MakeText(SampleLevel& a_rLevel, f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font);
    CBillboard2d* AddPicture(CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pTexture = nullptr);
    CKLocTextAccessor* AddWords(const Words& a_raWords);
    CKLocTextAccessor* AddTexts(const std::vector<Words>& a_raaTexts);
    // In front of all movies. Sizes and speeds count in pictures.
    CParticlesNodeFx* AddSparks(const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                                CDrawMode a_eDrawMode = CDrawMode::Blended);

    World& m_rWorld;
    SampleLevel& m_rLevel;
    const ScreenLook m_Look;
    CScene2d* m_pScene; // takes new widgets

private:
    void AddBox();
    void AddKeysOfBox(CFlashHotSpot& a_rBox, CKInterfaceButton& a_rSecond);
    void AddSubtitles();
    void AddPointers();
};
