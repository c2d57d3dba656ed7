#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/menus/CKQ4MenuNunchuk.h"
#include "game/menus/CKQ4MenuShop.h"
#include "game/progress/CKQ4Player.h"
#include "tests/support/SaveSlots.h"
#include "tests/ui/MenuBox.h"

TEST(Shop, SellsWhatIsOfferedPaidForAndPrepared)
{
    using Shop = CKQ4MenuShop;
    constexpr u32 k_ui32Price = 50;
    constexpr u16 k_ui16All = 0x1FE;
    const struct
    {
        u8 m_ui8Item;
        u16 m_ui16Offered;
        u16 m_ui16Learned;
        u32 m_ui32Money;
        Shop::Text m_eStatus;
    } aCases[] = {
        {0, k_ui16All, 0, k_ui32Price, Shop::k_ForSale}, // to the last penny
        {0, k_ui16All, 0, k_ui32Price - 1, Shop::k_TooExpensive},
        {0, k_ui16All & ~(1 << 1), 0, 500, Shop::k_NotOffered},
        {0, 1, 1, 500, Shop::k_NotOffered}, // the first move isn't sold
        {0, 0, 1 << 1, 0, Shop::k_Bought},
        {7, k_ui16All, 1 << 8, 0, Shop::k_Bought},
        {3, k_ui16All, 0, 500, Shop::k_NeedsThird},
        {3, k_ui16All, 0, 0, Shop::k_TooExpensive},
        {3, k_ui16All, 1 << 3, 500, Shop::k_ForSale},
        {7, k_ui16All, 1 << 3, 500, Shop::k_NeedsSeventh},
        {7, k_ui16All, 1 << 7, 500, Shop::k_ForSale},
        {2, k_ui16All, 0, 500, Shop::k_ForSale},
    };
    for (const auto& rCase : aCases)
    {
        CKQ4Earnings earnings;
        earnings.m_ui16MovesOffered = rCase.m_ui16Offered;
        earnings.m_ui16MovesLearned = rCase.m_ui16Learned;
        earnings.m_ui32Money = rCase.m_ui32Money;
        EXPECT_EQ(Shop::GetStatus(earnings, rCase.m_ui8Item, k_ui32Price), rCase.m_eStatus)
            << u32(rCase.m_ui8Item) << " with " << rCase.m_ui32Money;
    }
}

TEST_F(MenuBox, ThePricePaidIsTheOneOnTheTag)
{
    AgreeingBox box;
    Pages().m_pManager2d->m_pMessageBox = &box;
    Pages().m_pLocManager->m_NamedValues.resize(2);
    Game().m_ai32TextValueSlots[0] = 0;
    Game().m_ai32TextValueSlots[1] = 1;
    CKStdText text;
    CKLocTextAccessor texts;
    texts.m_apTexts = {&text};
    CKQ4MenuShop shop;
    shop.m_pTexts = &texts;
    shop.m_aui32Prices = {10, 25, 40};
    TestMovie movie(shop, m_Sector);
    std::list<TestButton> buttons;
    for (std::size_t i = 0; i < 3; ++i)
        shop.m_Widgets.push_back(&buttons.emplace_back(shop, i, 3).m_Button);
    Game().m_Screens.m_apMenus[Screen::k_Shop] = &shop;
    CKQ4Player& rPlayer = *Game().GetCurrentPlayer();
    rPlayer.m_ui16MovesOffered = 0xFFFF;
    rPlayer.m_ui32Money = 100;

    Game().RequestScreen(Screen::k_Shop);
    Wait(0.7f);
    for (const auto& [price, eKey] :
         {std::pair{10u, Key::Return}, {25u, Key::F}, {40u, Key::RightShift}}) // either friend's
    {
        const u32 before = rPlayer.m_ui32Money;
        EXPECT_EQ(Game().GetPriceDisplay(), price);
        Tap(eKey);
        EXPECT_EQ(before - rPlayer.m_ui32Money, price);
        EXPECT_EQ(Game().GetPriceDisplay(), 0u) << "it is paid";
        Tap(eKey);
        EXPECT_EQ(before - rPlayer.m_ui32Money, price) << "once";
        Tap(Key::Down);
    }
}

TEST_F(MenuBox, ANoticeStaysForAMomentAndGoesByItself)
{
    AddPage(Screen::k_Main_PC, 1);
    CKQ4MenuNunchuk notice;
    TestMovie movie(notice, m_Sector);
    Game().m_Screens.m_apMenus[Screen::k_Nunchuk] = &notice;
    const auto show = [&]
    {
        Game().RequestScreen(Screen::k_Nunchuk);
        Wait(0.5f);
        Tap(Key::Return); // too early
        Wait(0.2f);
        EXPECT_EQ(Game().GetScreen(), Screen::k_Nunchuk);
    };
    show();
    Wait(0.5f);
    Tap(Key::Return);
    Wait(0.4f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Main_PC);
    show();
    Wait(3.5f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Nunchuk);
    Wait(1.2f);
    EXPECT_EQ(Game().GetScreen(), Screen::k_Main_PC);
}
