// Menu pages: what stands on the paper, and where.

#include "authoring/MenuFonts.h"
#include "authoring/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"
#include "ui/widgets/CText2d.h"

#include <numeric>
#include <ranges>
#include <utility>

namespace
{
constexpr f32 k_fItemSpeed = 4.0f;
constexpr CKVector2 k_vArrow = {0.034f, 0.04f};
constexpr u8 k_ui8Disabled = 110; // alpha
constexpr f32 k_fLineStep = 0.065f;
constexpr f32 k_fFoot = 0.075f;
} // namespace

PageDraft::PageDraft(Screens& a_rScreens, CKMenuInterfaceBase& a_rPage, const Words& a_raTitle, PageShape a_Shape)
    : ScreenDraft(a_rScreens, a_rPage, a_Shape.m_eAnchor)
    , m_Shape(std::move(a_Shape))
    , m_Page(AddClip(m_Shape.m_vMiddle))
    , m_Paper(m_Page, a_rScreens.m_Look.m_pPage, 0.25f, 0.06f)
    , m_Header(m_Page, a_rScreens.m_Look.m_pHeader, 0.25f, 0.045f)
{
    if (!a_raTitle[0].empty())
    {
        m_Title.emplace(
            m_Page.AddText("Title", {}, 0.115f, m_Shape.m_fWidth - 0.1f, a_rScreens.m_Look.m_Title, "Title"));
        AddLabel(*m_Title, a_raTitle);
    }
    m_pRows = Follow(m_Page);
    AddKeys();
    // It comes from below, a little too far, and leaves the same way.
    const gfx::Movie::Pose there = m_Page.GetObject().m_Start;
    gfx::Movie::Pose above = there;
    gfx::Movie::Pose below = there;
    above.m_vPlace.y += 0.02f;
    below.m_vPlace.y -= 1.1f;
    m_Page.GetObject().m_Start = below;
    m_Page.On("", {{0.26f, above}, {0.36f, there}});
    Out(CKMenuInterfaceBase::k_OutClose,
        m_Page.On("Close", {{0.06f, above}, {0.26f, below}}, {{0.26f, In(CKMenuInterfaceBase::k_InClosed)}}));
}

// Below everything, the keys of whoever drives the page: who of two doesn't find his own waits for the other one.
void PageDraft::AddKeys()
{
    constexpr f32 k_fSize = 0.4f;
    m_Keys = m_pRows->m_aWidgets.size();
    AddTextOnPaper(k_fSize, {m_Shape.m_fWidth, k_fFoot}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu)->m_pTextSource =
        m_rScreens.AddWords({u"#$12# #$10# #$13# #$11# #$2# OK", u"#$12# #$10# #$13# #$11# #$2# OK"});
}

f32 PageDraft::GetColumnWidth() const
{
    return m_Shape.m_afColumns.empty() ? m_Shape.m_fWidth - 0.12f : m_Shape.m_afColumns[m_Column];
}

CKVector2 PageDraft::GetRowSize() const
{
    return {GetColumnWidth() - 0.04f, m_Shape.m_fRowStep - m_Shape.m_fRowGap};
}

// All columns at once: the page hears nothing until the last one has come.
f32 PageDraft::GetDelay() const
{
    return 0.1f + 0.03f * f32(std::ranges::count(m_aRows, m_Column, &Row::m_Column));
}

void PageDraft::AddRow(Row a_Row)
{
    a_Row.m_Column = m_Column;
    m_aRows.push_back(std::move(a_Row));
    Arrange();
    ConnectRows();
}

void PageDraft::Arrange()
{
    constexpr f32 k_fHeader = 0.12f;
    std::vector<f32> afHeights(m_Column + 1);
    for (const Row& rRow : m_aRows)
        afHeights[rRow.m_Column] += rRow.m_fHeight;
    const f32 height = k_fHeader + std::ranges::max(afHeights) + k_fFoot;
    const f32 top = height * 0.5f;
    m_Paper.SetPlace({}, {m_Shape.m_fWidth, height});
    m_Header.SetPlace({0.0f, top}, {m_Shape.m_fWidth + 0.04f, 0.14f});
    if (m_Title)
        m_Title->m_rObject.m_Start.m_vPlace.y = top - m_Title->m_rObject.m_Text->m_fHeight * 0.5f;
    for (const std::size_t title : m_aTitles)
        m_pRows->m_aWidgets[title].m_vOffset.y = top;
    m_pRows->m_aWidgets[m_Keys].m_vOffset.y = k_fFoot * 0.67f - top;

    const std::vector<f32>& rafColumns = m_Shape.m_afColumns;
    f32 left = std::accumulate(rafColumns.begin(), rafColumns.end(), 0.0f) * -0.5f;
    for (std::size_t column = 0; column <= m_Column; ++column)
    {
        const f32 width = rafColumns.empty() ? 0.0f : rafColumns[column];
        f32 y = top - k_fHeader;
        for (const Row& rRow : m_aRows)
            if (rRow.m_Column == column)
            {
                rRow.m_Place({left + width * 0.5f, y - rRow.m_fHeight * 0.5f});
                y -= rRow.m_fHeight;
            }
        left += width;
    }
}

// Up and down within a column, and sideways to the same height of the next one. Selectors use up what goes sideways:
// beside them, up and down lead through all columns.
void PageDraft::ConnectRows() const
{
    std::vector<std::vector<u8>> aaui8Columns;
    for (std::size_t column = 0; column <= m_Column; ++column)
    {
        std::vector<u8> aui8Widgets;
        for (const Row& rRow : m_aRows)
            if (rRow.m_Column == column && rRow.m_Widget)
                aui8Widgets.push_back(u8(*rRow.m_Widget));
        if (!aui8Widgets.empty())
            aaui8Columns.push_back(std::move(aui8Widgets));
    }
    const auto isSelector = [this](u8 a_ui8Widget)
    { return IsA<CKInterfaceButtonDouble>(m_rScreen.m_Widgets[a_ui8Widget]); };
    const bool bChained = std::ranges::any_of(aaui8Columns | std::views::join, isSelector);
    const std::size_t columns = aaui8Columns.size();
    for (std::size_t column = 0; column < columns; ++column)
    {
        const std::vector<u8>& raui8Widgets = aaui8Columns[column];
        const std::size_t count = raui8Widgets.size();
        for (std::size_t i = 0; i < count; ++i)
        {
            const auto getBeside = [&](std::size_t a_Column)
            { return aaui8Columns[a_Column][std::min(i, aaui8Columns[a_Column].size() - 1)]; };
            auto& raui8Neighbours = m_rScreen.m_Widgets[raui8Widgets[i]]->m_aui8Neighbours;
            const std::size_t before = bChained ? (column + columns - 1) % columns : column;
            const std::size_t next = bChained ? (column + 1) % columns : column;
            raui8Neighbours[k_MenuUp] = i > 0 ? raui8Widgets[i - 1] : aaui8Columns[before].back();
            raui8Neighbours[k_MenuDown] = i + 1 < count ? raui8Widgets[i + 1] : aaui8Columns[next].front();
            if (columns > 1)
            {
                raui8Neighbours[k_MenuLeft] = getBeside((column + columns - 1) % columns);
                raui8Neighbours[k_MenuRight] = getBeside((column + 1) % columns);
            }
        }
    }
}

template <class T>
T* PageDraft::AddWidget(u32 a_ui32Index)
{
    T* pWidget = m_rScreens.m_rLevel.New<T>();
    pWidget->m_pOwnerMenu = &m_rScreen;
    pWidget->m_pLayout = m_pRows;
    pWidget->m_pSoundList = m_rScreens.m_Look.m_pButtonSounds;
    pWidget->m_fItemSpeed = k_fItemSpeed;
    pWidget->m_fPressTime = 0.12f;
    pWidget->m_aui8Neighbours.fill(CKInterfaceWidgetBase::k_ui8NoNeighbour);
    pWidget->SetAppearanceDelay(GetDelay());
    if (m_rScreen.m_Widgets.size() <= a_ui32Index)
        m_rScreen.m_Widgets.resize(a_ui32Index + 1);
    m_rScreen.m_Widgets[a_ui32Index] = pWidget;
    return pWidget;
}

CBillboard2d* PageDraft::AddArrow(f32 a_fDegrees, CFlashHotSpot& a_rPlace)
{
    CBillboard2d* pArrow = m_rScreens.AddPicture({}, m_rScreens.m_Look.m_pArrow);
    pArrow->m_fAngle = a_fDegrees;
    a_rPlace.m_aWidgets.push_back({pArrow, {}, k_ui32DrivenByButton});
    return pArrow;
}

CKInterfaceButton* PageDraft::AddButton(u32 a_ui32Index, const Words& a_raCaption)
{
    return AddButton(a_ui32Index, m_rScreens.AddWords(a_raCaption));
}

CKInterfaceButton* PageDraft::AddButton(u32 a_ui32Index, CKLocTextAccessor* a_pCaption)
{
    CKInterfaceButton* pButton = AddButtonAt(a_ui32Index, a_pCaption, GetRowSize(), *m_pRows);
    pButton->SetAppearanceDelay(GetDelay());
    AddRow({m_Shape.m_fRowStep, [pButton](CKVector2 a_v) { pButton->SetPosition(a_v); }, a_ui32Index});
    return pButton;
}

CKInterfaceButton* PageDraft::AddDoor(u32 a_ui32Index, const Words& a_raCaption, Screen::Id a_eScreen)
{
    CKInterfaceButton* pButton = AddButton(a_ui32Index, a_raCaption);
    pButton->m_aStates[CKInterfaceButton::k_Pressed].m_aui8Screens = {a_eScreen};
    return pButton;
}

CKInterfaceButton* PageDraft::AddBack(u32 a_ui32Index, const Words& a_raCaption, std::optional<Screen::Id> a_Screen)
{
    Words aCaption = a_raCaption;
    for (std::u16string& rsCaption : aCaption)
        rsCaption.insert(0, u"#$105# ");
    CKInterfaceButton* pButton =
        a_Screen ? AddDoor(a_ui32Index, aCaption, *a_Screen) : AddButton(a_ui32Index, aCaption);
    pButton->m_ui8ShortcutAction = MenuAction::k_Back;
    return pButton;
}

CKInterfaceButton* PageDraft::AddLateButton(u32 a_ui32Index, const Words& a_raCaption, f32 a_fSeconds)
{
    constexpr f32 k_fOneFrame = 0.02f;
    Clip late = m_Page.AddClip({}, Clip::Hidden);
    late.On("", {{a_fSeconds, late.GetObject().m_Start}, {a_fSeconds + k_fOneFrame, {}}});
    CFlashHotSpot& rPlace = *Follow(late);
    CFlashHotSpot::Widget& rAtFoot = m_pRows->m_aWidgets[m_Keys]; // keys that nobody hears yet come with the button
    rPlace.m_aWidgets.push_back(std::exchange(rAtFoot, {}));
    CKInterfaceButton* pButton = AddButtonAt(a_ui32Index, m_rScreens.AddWords(a_raCaption), GetRowSize(), rPlace);
    pButton->SetAppearanceDelay(a_fSeconds);
    const auto place = [=, &rPlace, pRows = m_pRows, keys = m_Keys](CKVector2 a_vMiddle)
    {
        pButton->SetPosition(a_vMiddle);
        rPlace.m_aWidgets.front().m_vOffset = pRows->m_aWidgets[keys].m_vOffset;
    };
    AddRow({m_Shape.m_fRowStep, place, a_ui32Index});
    return pButton;
}

// The caption on the left, the value between its arrows on the right; or the value alone.
CKInterfaceButtonDouble* PageDraft::AddSelector(u32 a_ui32Index, const Words& a_raCaption, u8 a_ui8OptionKind,
                                                const std::vector<Words>& a_aaValues)
{
    using Selector = CKInterfaceButtonDouble;
    const ScreenLook& rLook = m_rScreens.m_Look;
    const CKVector2 vSize = GetRowSize();
    const bool bAlone = a_raCaption[0].empty();
    const f32 valueWidth = vSize.x * (bAlone ? 0.8f : 0.36f);
    Selector* pSelector = AddWidget<Selector>(a_ui32Index);
    pSelector->m_ui8OptionKind = a_ui8OptionKind;
    pSelector->m_ui8ValueFlags = Selector::k_Wraps;
    pSelector->m_pCaptionText = m_rScreens.AddWords(a_raCaption);
    pSelector->m_vCaptionBox = {vSize.x * 0.46f, vSize.y};
    pSelector->m_fCaptionOffsetX = vSize.x * -0.25f;
    pSelector->m_fValueOffsetX = bAlone ? 0.0f : vSize.x * 0.25f;
    pSelector->m_fArrowSpacing = valueWidth * 0.5f + 0.01f;
    for (const Words& rawValue : a_aaValues)
        pSelector->m_aValues.push_back({.m_pLabel = m_rScreens.AddWords(rawValue), .m_pTexture = {}, .m_Actions = {}});

    const auto addText = [&](CKVector2 a_vBox)
    {
        CText2d* pText = m_rScreens.AddText(k_fCaptionSize, a_vBox, rLook.m_Text, MenuFonts::k_Menu);
        m_pRows->m_aWidgets.push_back({pText, {}, k_ui32DrivenByButton});
        return pText;
    };
    pSelector->m_apFramePictures[0] = m_rScreens.AddPicture({}, rLook.m_pButton);
    m_pRows->m_aWidgets.push_back({pSelector->m_apFramePictures[0], {}, k_ui32DrivenByButton});
    pSelector->m_pCaptionWidget = addText(pSelector->m_vCaptionBox);
    pSelector->m_pValueWidget = addText({valueWidth, vSize.y});
    pSelector->m_apArrows = {AddArrow(180.0f, *m_pRows), AddArrow(0.0f, *m_pRows)};

    for (u8 state = 0; state < Selector::k_StateCount; ++state)
    {
        const bool focused = state >= Selector::k_Focused;
        const u8 alpha =
            state == Selector::k_IdleDisabled || state == Selector::k_FocusedDisabled ? k_ui8Disabled : 255;
        for (CKPictureLook& rArrow : pSelector->m_aArrowStates[state].m_aPictures)
        {
            rArrow.m_vSize = k_vArrow * (state > Selector::k_FocusedDisabled ? 1.35f : 1.0f);
            rArrow.m_Color = rLook.m_Text;
            rArrow.m_Color.a = focused ? alpha : alpha / 3;
        }
        if (state >= Selector::k_LookCount)
            continue;
        Selector::Look& rState = pSelector->m_aStates[state];
        rState.m_CaptionColor = rState.m_ValueColor = focused ? rLook.m_FocusedText : rLook.m_Text;
        rState.m_CaptionColor.a = rState.m_ValueColor.a = alpha;
        rState.m_vValueBox = {valueWidth, vSize.y};
        rState.m_aFrames[0].m_vSize = vSize;
        rState.m_aFrames[0].m_Color = focused ? rLook.m_Focus : rLook.m_Button;
        rState.m_aFrames[0].m_Color.a = alpha;
    }
    AddRow({m_Shape.m_fRowStep, [pSelector](CKVector2 a_v) { pSelector->SetPosition(a_v); }, a_ui32Index});
    return pSelector;
}

// Its arrows appear above and below while there is more to see. A list puts its items in the middle of where it hangs,
// so each column has a clip for it.
CKInterfaceScrollingMenu* PageDraft::AddList(u32 a_ui32Index, const std::vector<Words>& a_aaItems, u32 a_ui32Visible)
{
    using List = CKInterfaceScrollingMenu;
    constexpr f32 k_fForArrows = 0.09f;
    List* pList = AddWidget<List>(a_ui32Index);
    Clip column = m_Page.AddClip({});
    CFlashHotSpot& rPlace = *(pList->m_pLayout = Follow(column));
    const std::size_t widgets = m_rScreen.m_Widgets.size();
    for (const Words& rawItem : a_aaItems)
    {
        // Its items are no widgets of the page.
        const u32 place = u32(m_rScreen.m_Widgets.size());
        pList->m_aItems.push_back(AddButtonAt(place, m_rScreens.AddWords(rawItem), GetRowSize(), rPlace));
        m_rScreen.m_Widgets.resize(widgets);
    }
    pList->m_ui32NumVisible = a_ui32Visible;
    pList->m_fItemSpacing = m_Shape.m_fRowStep;
    pList->m_fItemFadeSpeed = 6.0f;
    pList->m_Scroll.speed = 1.5f;
    const f32 window = m_Shape.m_fRowStep * f32(a_ui32Visible);
    for (u32 side = 0; side < List::k_SideCount; ++side)
    {
        const f32 sign = side == List::k_First ? 1.0f : -1.0f;
        pList->m_aSides[side].m_apPictures[0] = AddArrow(90.0f * sign, rPlace);
        pList->m_aSides[side].m_fOffset = sign * (window * 0.5f + k_fForArrows * 0.25f);
    }
    for (u8 state = 0; state < List::k_ArrowStateCount; ++state)
    {
        CKPictureLook& rArrow = pList->m_aArrowStates[state].m_aPictures[0];
        const bool focused = state >= List::k_Focused;
        rArrow.m_vSize = k_vArrow * (focused ? 1.4f : 1.0f);
        rArrow.m_Color = focused ? m_rScreens.m_Look.m_Focus : m_rScreens.m_Look.m_Text;
    }
    const auto place = [pList, column](CKVector2 a_vMiddle)
    {
        pList->m_fBaseOffset = a_vMiddle.y;
        pList->SetPosition({});
        column.GetObject().m_Start.m_vPlace = {a_vMiddle.x, 0.0f};
    };
    AddRow({window + k_fForArrows, place, a_ui32Index});
    return pList;
}

CKInterfaceButton* PageDraft::AddKey(u32 a_ui32Index, u8 a_ui8MenuAction)
{
    auto* pButton = AddWidget<CKInterfaceButton>(a_ui32Index);
    pButton->m_ui8ShortcutAction = a_ui8MenuAction;
    return pButton;
}

CText2d* PageDraft::AddTextOnPaper(f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font, u32 a_ui32Flags)
{
    CText2d* pText = m_rScreens.AddText(a_fSize, a_vBox, a_Colour, a_i32Font);
    m_pRows->m_aWidgets.push_back({pText, {}, a_ui32Flags});
    return pText;
}

// The last widgets on the paper, so far beside the middle of their row.
std::function<void(CKVector2)> PageDraft::PlaceLast(std::initializer_list<f32> a_afAside) const
{
    return [pRows = m_pRows, first = m_pRows->m_aWidgets.size() - a_afAside.size(),
            afAside = std::vector<f32>(a_afAside)](CKVector2 a_vMiddle)
    {
        for (std::size_t i = 0; i < afAside.size(); ++i)
            pRows->m_aWidgets[first + i].m_vOffset = a_vMiddle + CKVector2{afAside[i], 0.0f};
    };
}

CText2d* PageDraft::AddHeading(const Words& a_raWords)
{
    constexpr f32 k_fSize = 0.42f;
    CText2d* pText =
        AddTextOnPaper(k_fSize, {GetColumnWidth(), k_fLineStep}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu);
    pText->m_pTextSource = m_rScreens.AddWords(a_raWords);
    AddRow({k_fLineStep, PlaceLast({0.0f})});
    return pText;
}

CText2d* PageDraft::AddLine(u32 a_ui32Bound, u32 a_ui32Lines)
{
    const f32 height = k_fLineStep * f32(a_ui32Lines);
    CText2d* pText =
        AddTextOnPaper(k_fCaptionSize, {GetColumnWidth(), height + 0.01f}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu);
    m_rScreen.m_BoundObjects[a_ui32Bound] = {m_pRows, pText};
    AddRow({height, PlaceLast({0.0f})});
    return pText;
}

void PageDraft::AddFact(u32 a_ui32Bound, const Words& a_raCaption)
{
    constexpr f32 k_fFactStep = 0.0535f;
    constexpr f32 k_fFactSize = 0.45f;
    const f32 width = GetColumnWidth() - 0.04f;
    const auto add = [&](f32 a_fShare, CText2d::HJustify a_eJustify)
    {
        CText2d* pText =
            AddTextOnPaper(k_fFactSize, {width * a_fShare, k_fFactStep}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu);
        pText->m_eHJustify = a_eJustify;
        return pText;
    };
    add(0.5f, CText2d::k_JustifyLeft)->m_pTextSource = m_rScreens.AddWords(a_raCaption);
    m_rScreen.m_BoundObjects[a_ui32Bound] = {m_pRows, add(0.5f, CText2d::k_JustifyRight)};
    AddRow({k_fFactStep, PlaceLast({width * -0.25f, width * 0.25f})});
}

void PageDraft::AddTitle(u32 a_ui32Bound, const Words& a_raTitle)
{
    constexpr u32 k_ui32ShownByPage = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode;
    CText2d* pTitle = AddTextOnPaper(1.0f, {m_Shape.m_fWidth, 0.12f}, m_rScreens.m_Look.m_Title, MenuFonts::k_Title,
                                     k_ui32ShownByPage);
    pTitle->m_pTextSource = m_rScreens.AddWords(a_raTitle);
    m_rScreen.m_BoundObjects[a_ui32Bound] = {m_pRows, pTitle};
    m_aTitles.push_back(m_pRows->m_aWidgets.size() - 1);
}
