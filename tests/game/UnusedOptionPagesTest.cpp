// The pages of the options that this game leads nobody to.

#include "core/CKClassRegistry.h"
#include "tests/ui/MenuBox.h"

TEST_F(MenuBox, PagesThatNobodyReachesWorkAllTheSame)
{
    const std::pair<u32, Screen::Id> aPages[] = {
        {374, Screen::k_Main},
        {434, Screen::k_OptionOutGame},
        {502, Screen::k_OptionOutGamePS2},
        {472, Screen::k_OptionScreenInGame},
        {473, Screen::k_OptionGraphicInGame},
        {471, Screen::k_OptionSoundInGame},
        {469, Screen::k_OptionScreenOutGame},
        {470, Screen::k_OptionGraphicOutGame},
        {433, Screen::k_OptionInGame},
    };
    for (const auto& [ui32Class, eScreen] : aPages)
    {
        SCOPED_TRACE(ui32Class);
        auto* pPage = static_cast<CKMenuInterfaceBase*>(CreateObject(12, ui32Class));
        ASSERT_NE(pPage, nullptr);
        EXPECT_EQ(pPage->GetScreenId(), eScreen);
        std::optional<TestMovie> movie(std::in_place, *pPage, m_Sector);
        Game().m_Screens.m_apMenus[eScreen] = pPage;
        Game().RequestScreen(eScreen);
        Wait(1.0f);
        EXPECT_EQ(Game().GetScreen(), eScreen);
        Game().RequestScreen(Screen::k_InPlay);
        Step(2);
        Game().m_Screens.m_apMenus[eScreen] = nullptr;
        movie.reset();
        DestroyObject(pPage);
    }
}
