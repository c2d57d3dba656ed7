// Menu pages: rows of several things, and letters to choose.

#include "authoring/MenuFonts.h"
#include "authoring/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static constexpr u32 k_ui32SizedByPage = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_SizedByCode;

CKInterfaceButton* PageDraft::AddEntry(u32 a_ui32Index, u32 a_ui32Picture, u32 a_ui32Text)
{
    constexpr f32 k_fGap = 0.02f;
    const CKVector2 vRow = GetRowSize();
    const f32 picture = m_Shape.m_fRowStep * 0.94f;
    const f32 text = vRow.x * 0.26f;
    const CKVector2 vButton = {vRow.x - picture - text - 2.0f * k_fGap, vRow.y};
    CKInterfaceButton* pButton = AddButtonAt(a_ui32Index, nullptr, vButton, *m_pRows);
    pButton->SetAppearanceDelay(GetDelay());

    m_pRows->m_aWidgets.push_back({m_rScreens.AddPicture({picture, picture}), {}});
    m_rScreen.m_BoundObjects[a_ui32Picture] = {m_pRows, m_pRows->m_aWidgets.back().m_pWidget};
    CText2d* pText =
        AddTextOnPaper(k_fCaptionSize * 1.15f, {text, vRow.y}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu);
    pText->m_eHJustify = CText2d::k_JustifyRight;
    m_rScreen.m_BoundObjects[a_ui32Text] = {m_pRows, pText};
    const f32 left = vRow.x * -0.5f;
    const auto place =
        [=, this, rest = PlaceLast({left + picture * 0.5f, vRow.x * 0.5f - text * 0.5f})](CKVector2 a_vMiddle)
    {
        pButton->SetPosition(a_vMiddle + CKVector2{left + picture + k_fGap + vButton.x * 0.5f, 0.0f});
        rest(a_vMiddle);
    };
    AddRow({m_Shape.m_fRowStep, place, a_ui32Index});
    return pButton;
}

void PageDraft::AddCells(f32 a_fHeight, const std::vector<Cell>& a_raCells)
{
    std::vector<std::pair<gfx::Movie::Object*, f32>> aTexts; // and where they begin
    f32 left = GetColumnWidth() * -0.5f;
    for (const Cell& rCell : a_raCells)
    {
        const f32 width = GetColumnWidth() * rCell.m_fShare;
        const Clip::Text text = m_Page.AddText("Cell" + std::to_string(rCell.m_ui32Out), {}, a_fHeight, width,
                                               m_rScreens.m_Look.m_Text, "Menu");
        text.m_rObject.m_Text->m_eJustify = rCell.m_eJustify;
        if (rCell.m_aWords[0].empty())
            Out(rCell.m_ui32Out, text);
        else
            Out(rCell.m_ui32Out, text, m_rScreens.AddWords(rCell.m_aWords));
        aTexts.emplace_back(&text.m_rObject, left);
        left += width;
    }
    AddRow({a_fHeight, [aTexts, a_fHeight](CKVector2 a_vMiddle)
            {
                for (const auto& [pText, from] : aTexts)
                    pText->m_Start.m_vPlace = a_vMiddle + CKVector2{from, a_fHeight * -0.5f};
            }});
}

// Arrows above and below.
void PageDraft::AddLetter(u32 a_ui32Bound, u32 a_ui32Back, u32 a_ui32Forward)
{
    constexpr CKVector2 k_vButton = {0.13f, 0.075f};
    constexpr f32 k_fLetter = 0.2f;
    using Button = CKInterfaceButton;
    const auto addArrow = [&](u32 a_ui32Index, f32 a_fDegrees)
    {
        Button* pButton = AddButtonAt(a_ui32Index, nullptr, k_vButton, *m_pRows);
        pButton->SetAppearanceDelay(GetDelay());
        pButton->m_apPictures[Button::k_PictureCount - 1] = AddArrow(a_fDegrees, *m_pRows);
        for (Button::Look& rLook : pButton->m_aStates)
        {
            CKPictureLook& rArrow = rLook.m_aPictures[Button::k_PictureCount - 1];
            rArrow.m_vSize = {0.034f, 0.04f};
            rArrow.m_Color = rLook.m_TextColor;
        }
        AddRow({k_vButton.y + 0.02f, [pButton](CKVector2 a_v) { pButton->SetPosition(a_v); }, a_ui32Index});
    };
    addArrow(a_ui32Forward, 90.0f);
    CText2d* pLetter = AddTextOnPaper(1.2f, {k_fLetter, 1.5f * k_fLetter}, m_rScreens.m_Look.m_Text, MenuFonts::k_Title,
                                      k_ui32SizedByPage);
    m_rScreen.m_BoundObjects[a_ui32Bound] = {m_pRows, pLetter};
    AddRow({k_fLetter, PlaceLast({0.0f})});
    addArrow(a_ui32Back, -90.0f);
}

void PageDraft::AddEither(u32 a_ui32FirstBound, const std::vector<Words>& a_aaTexts)
{
    constexpr f32 k_fHeight = 0.06f;
    std::vector<std::size_t> aPlaces;
    for (const Words& raText : a_aaTexts)
    {
        CText2d* pText =
            AddTextOnPaper(k_fCaptionSize, {GetColumnWidth(), k_fHeight}, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu,
                           CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode);
        pText->m_pTextSource = m_rScreens.AddWords(raText);
        m_rScreen.m_BoundObjects[a_ui32FirstBound++] = {m_pRows, pText};
        aPlaces.push_back(m_pRows->m_aWidgets.size() - 1);
    }
    AddRow({k_fHeight, [pRows = m_pRows, aPlaces](CKVector2 a_vMiddle)
            {
                for (const std::size_t place : aPlaces)
                    pRows->m_aWidgets[place].m_vOffset = a_vMiddle;
            }});
}

void PageDraft::AddScreen(const gfx::Ref<gfx::Texture>& a_rpPicture, CKVector2 a_vSize)
{
    m_pRows->m_aWidgets.push_back({m_rScreens.AddPicture(a_vSize, a_rpPicture), {}});
    AddRow({a_vSize.y + 0.02f, PlaceLast({0.0f})});
}
