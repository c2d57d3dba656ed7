#include "game/menus/CKQ4MenuShop.h"

#include "audio/CKSoundList.h"
#include "core/CKBits.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/PageParts.h"
#include "game/progress/CKQ4Player.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4MenuShop> s_Descriptor;

namespace
{
enum TextValue : u8 // of those that the game manager knows
{
    k_Money,
    k_ItemPrice,
};

void SetTextValue(TextValue a_eValue, u32 a_ui32Value)
{
    Pages().m_pLocManager->SetValue(CKQ4GameManager::Get()->m_ai32TextValueSlots[a_eValue], i32(a_ui32Value));
}

// Items are moves, of which the first one isn't sold.
constexpr u32 GetMove(u8 a_ui8Item)
{
    return a_ui8Item + 1;
}

bool HasMove(u16 a_ui16Moves, u8 a_ui8Item)
{
    return (a_ui16Moves >> GetMove(a_ui8Item) & 1) != 0;
}

CKQ4Player& GetPlayer()
{
    return *CKQ4GameManager::Get()->GetCurrentPlayer();
}
} // namespace

CKQ4MenuShop::CKQ4MenuShop() : CKClass({.m_ui8Screen = Screen::k_Shop, .m_ui32BoundObjects = k_BoundCount}) {}

void CKQ4MenuShop::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTexts, m_aui32Prices, m_pSounds);
}

CKQ4MenuShop::Text CKQ4MenuShop::GetStatus(const CKQ4Earnings& a_rEarnings, u8 a_ui8Item, u32 a_ui32Price)
{
    constexpr u8 k_ui8Third = 2;
    constexpr u8 k_ui8Seventh = 6;
    const u16 ui16Learned = a_rEarnings.m_ui16MovesLearned;
    if (HasMove(ui16Learned, a_ui8Item))
        return k_Bought;
    if (!HasMove(a_rEarnings.m_ui16MovesOffered, a_ui8Item))
        return k_NotOffered;
    if (a_rEarnings.m_ui32Money < a_ui32Price)
        return k_TooExpensive;
    if (a_ui8Item == k_ui8Third + 1 && !HasMove(ui16Learned, k_ui8Third))
        return k_NeedsThird;
    if (a_ui8Item == k_ui8Seventh + 1 && !HasMove(ui16Learned, k_ui8Seventh))
        return k_NeedsSeventh;
    return k_ForSale;
}

CKQ4MenuShop::Text CKQ4MenuShop::GetStatus(u8 a_ui8Item) const
{
    return GetStatus(GetPlayer(), a_ui8Item, m_aui32Prices[a_ui8Item]);
}

void CKQ4MenuShop::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
        return ResumeCurrentVideo();
    UpdateItems();
    if (a_ePhase != CKStatePhase::Enter)
        return;
    PauseCurrentVideo();
    Describe(GetDefaultFocus(0));
}

void CKQ4MenuShop::UpdateItems() const
{
    SetTextValue(k_Money, GetPlayer().m_ui32Money);
    for (u8 item = 0; item < k_ui8ItemCount; ++item)
    {
        const Text eStatus = GetStatus(item);
        if (CKInterfaceWidgetBase* pButton = GetWidget(item))
            pButton->SetDisabled(eStatus != k_Bought && eStatus != k_ForSale);
        if (auto* pMark = GetBoundObject<CWidget2dBase>(k_FirstMark + item))
            eStatus == k_Bought ? pMark->Show() : pMark->Hide();
    }
}

void CKQ4MenuShop::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8State == CKInterfaceButton::k_Focused || a_ui8State == CKInterfaceButton::k_FocusedDisabled)
        Describe(a_ui8Widget);
    else if (a_ui8State != CKInterfaceButton::k_Pressed)
        return;
    else if (a_ui8Widget == k_Back)
        CKQ4GameManager::Get()->RequestPhase(CKQ4GameManager::k_Play);
    else if (a_ui8Widget < k_ui8ItemCount && GetStatus(a_ui8Widget) == k_ForSale)
        Buy(a_ui8Widget);
}

void CKQ4MenuShop::Buy(u8 a_ui8Item) const
{
    if (!BuyOnPage(m_pTexts, k_AskPurchase, m_aui32Prices[a_ui8Item], m_pSounds))
        return;
    SetBitInWord(GetPlayer().m_ui16MovesLearned, GetMove(a_ui8Item), true);
    UpdateItems();
    SetTextValue(k_ItemPrice, 0);
    WriteLine(*this, k_Status, m_pTexts, k_Bought);
    ClearLine(*this, k_Price);
}

void CKQ4MenuShop::Describe(u8 a_ui8Widget) const
{
    if (a_ui8Widget >= k_ui8ItemCount)
    {
        ClearLine(*this, k_Price);
        ClearLine(*this, k_Status);
        return;
    }
    const Text eStatus = GetStatus(a_ui8Widget);
    WriteLine(*this, k_Status, m_pTexts, eStatus);
    SetTextValue(k_ItemPrice, eStatus == k_Bought ? 0 : m_aui32Prices[a_ui8Widget]);
    WriteLine(*this, k_Price, m_pTexts, k_PriceText);
}
