// Pictures on menu pages.

#include "authoring/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"

CKInterfaceButton* PageDraft::AddPictureButton(u32 a_ui32Index, gfx::Ref<gfx::Texture> a_pPicture,
                                               CKLocTextAccessor* a_pTexts)
{
    constexpr f32 k_fGap = 0.018f;
    constexpr f32 k_fBorder = 0.02f;
    constexpr CKColour k_Faded = {150, 142, 136, 255};
    const f32 width = GetColumnWidth() - k_fGap;
    const CKVector2 vPicture = {width - k_fBorder, (width - k_fBorder) * 9.0f / 16.0f};
    const CKVector2 vFrame = vPicture + CKVector2{k_fBorder, k_fBorder};

    using Button = CKInterfaceButton;
    constexpr std::size_t k_Picture = 2;
    Button* pButton = AddPlateButton(a_ui32Index, vFrame, *m_pRows);
    pButton->SetAppearanceDelay(0.1f + 0.015f * f32(m_aRows.size()));
    pButton->m_apPictures[k_Picture] = m_rScreens.AddPicture({}, std::move(a_pPicture));
    m_pRows->m_aWidgets.push_back({pButton->m_apPictures[k_Picture], {}, k_ui32DrivenByButton});
    for (Button::Look& rState : pButton->m_aStates)
    {
        const bool bDisabled = rState.m_TextColor.a < 255;
        const f32 scale = rState.m_aPictures[Button::k_MainPicture].m_vSize.x / vFrame.x;
        rState.m_pText = a_pTexts;
        rState.m_aPictures[k_Picture].m_vSize = vPicture * scale;
        rState.m_aPictures[k_Picture].m_Color = bDisabled ? k_Faded : CKColour{255, 255, 255, 255};
    }
    AddRow({vFrame.y + k_fGap, [pButton](CKVector2 a_v) { pButton->SetPosition(a_v); }, a_ui32Index});
    return pButton;
}

void PageDraft::AddMark(u32 a_ui32Bound, gfx::Ref<gfx::Texture> a_pPicture)
{
    constexpr u32 k_ui32ShownByPage = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode;
    const f32 size = GetRowSize().y * 0.8f;
    const f32 aside = GetRowSize().x * 0.5f - size * 0.7f;
    Carry(a_ui32Bound, *m_pRows, m_rScreens.AddPicture({size, size}, std::move(a_pPicture)), k_ui32ShownByPage);
    const auto place = [placeButton = std::move(m_aRows.back().m_Place), pRows = m_pRows,
                        entry = m_pRows->m_aWidgets.size() - 1, aside](CKVector2 a_vMiddle)
    {
        placeButton(a_vMiddle);
        pRows->m_aWidgets[entry].m_vOffset = a_vMiddle + CKVector2{aside, 0.0f};
    };
    m_aRows.back().m_Place = place;
    Arrange();
}
