// What menu pages show beside buttons and lines: faces, and texts of the movie.

#include "authoring/MenuFonts.h"
#include "authoring/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static constexpr f32 k_fTileGap = 0.016f;
static constexpr f32 k_fNameHeight = 0.06f;

CKInterfaceButton* PageDraft::AddTile(u32 a_ui32Index, f32 a_fSize, const gfx::Ref<gfx::Texture>& a_rpPicture,
                                      const gfx::Ref<gfx::Texture>& a_rpDisabled, const Words& a_raName)
{
    using Button = CKInterfaceButton;
    Button* pTile = AddButtonAt(a_ui32Index, nullptr, {a_fSize, a_fSize}, *m_pRows);
    pTile->SetAppearanceDelay(0.1f + 0.015f * f32(m_aRows.size()));
    for (u8 state = 0; state < Button::k_StateCount; ++state)
    {
        CKPictureLook& rLook = pTile->m_aStates[state].m_aPictures[Button::k_MainPicture];
        const bool bDisabled = state == Button::k_IdleDisabled || state == Button::k_FocusedDisabled;
        rLook.m_pTexture = bDisabled ? a_rpDisabled : a_rpPicture;
        rLook.m_Color = {255, 255, 255, 255};
        if (state == Button::k_Focused || state == Button::k_FocusedDisabled)
            rLook.m_vSize = CKVector2{a_fSize, a_fSize} * 1.1f;
    }
    std::optional<std::size_t> name;
    if (!a_raName[0].empty())
    {
        CText2d* pName = AddTextOnPaper(k_fCaptionSize, {GetColumnWidth(), k_fNameHeight}, m_rScreens.m_Look.m_Text,
                                        MenuFonts::k_Menu);
        pName->m_pTextSource = m_rScreens.AddWords(a_raName);
        name = m_pRows->m_aWidgets.size() - 1;
    }
    const f32 below = name ? k_fNameHeight : 0.0f;
    const auto place = [=, pRows = m_pRows](CKVector2 a_vMiddle)
    {
        pTile->SetPosition(a_vMiddle + CKVector2{0.0f, below * 0.5f});
        if (name)
            pRows->m_aWidgets[*name].m_vOffset = a_vMiddle - CKVector2{0.0f, (a_fSize + k_fTileGap) * 0.5f};
    };
    AddRow({a_fSize + k_fTileGap + below, place, a_ui32Index});
    return pTile;
}

void PageDraft::AddPicture(u32 a_ui32Bound, f32 a_fSize)
{
    m_pRows->m_aWidgets.push_back({m_rScreens.AddPicture({a_fSize, a_fSize}), {}});
    m_rScreen.m_BoundObjects[a_ui32Bound] = {m_pRows, m_pRows->m_aWidgets.back().m_pWidget};
    AddRow({a_fSize + k_fTileGap, PlaceLast({0.0f})});
}

void PageDraft::AddMovieLine(u32 a_ui32Out, f32 a_fHeight, CKColour a_Colour)
{
    const CKVector2 vSize = {GetColumnWidth(), a_fHeight};
    const Clip::Text text = m_Page.AddText("Line" + std::to_string(a_ui32Out), {}, vSize.y, vSize.x, a_Colour, "Menu");
    Out(a_ui32Out, text);
    AddRow({a_fHeight, [&rObject = text.m_rObject, vSize](CKVector2 a_vMiddle)
            { rObject.m_Start.m_vPlace = a_vMiddle - vSize * 0.5f; }});
}

void PageDraft::AddCount(u32 a_ui32Out, const Words& a_raCaption, std::optional<u32> a_Caption)
{
    constexpr f32 k_fHeight = 0.075f, k_fGap = 0.02f;
    const f32 half = GetColumnWidth() * 0.5f;
    const f32 split = half * 0.24f; // beyond the middle: there are more letters than digits
    const CKColour colour = m_rScreens.m_Look.m_Text;
    const u32 ui32Flags = CFlashHotSpot::k_HideWithTarget | (a_Caption ? u32(CFlashHotSpot::k_ShownByCode) : 0u);
    CText2d* pCaption = AddTextOnPaper(k_fCaptionSize, {half + split, k_fHeight}, colour, MenuFonts::k_Menu, ui32Flags);
    pCaption->m_eHJustify = CText2d::k_JustifyRight;
    pCaption->m_pTextSource = m_rScreens.AddWords(a_raCaption);
    if (a_Caption)
        m_rScreen.m_BoundObjects[*a_Caption] = {m_pRows, pCaption};
    const Clip::Text number =
        m_Page.AddText("Count" + std::to_string(a_ui32Out), {}, k_fHeight, half - split - k_fGap, colour, "Menu");
    number.m_rObject.m_Text->m_eJustify = gfx::Movie::Justify::Left;
    Out(a_ui32Out, number);
    AddRow({k_fHeight,
            [&rNumber = number.m_rObject, split, place = PlaceLast({(split - half) * 0.5f})](CKVector2 a_vMiddle)
            {
                place(a_vMiddle);
                rNumber.m_Start.m_vPlace = a_vMiddle + CKVector2{split + k_fGap, k_fHeight * -0.5f};
            }});
}
