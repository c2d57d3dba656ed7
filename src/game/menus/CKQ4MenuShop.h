#pragma once

// The stall of the adventure: it sells the moves that scripts have offered. Two of them need another one first.

#include "ui/menu/CKMenuInterfaceBase.h"

#include <array>

class CKLocTextAccessor;
class CKSoundList;
struct CKQ4Earnings;

class CKQ4MenuShop : public CKClass<CKQ4MenuShop, CKMenuInterfaceBase, 12, 477>
{
public:
    static constexpr u8 k_ui8ItemCount = 8;
    enum Button : u8
    {
        k_FirstItem,
        k_Back = k_ui8ItemCount,
    };
    enum Bound : u8
    {
        k_Effect, // the buttons write it
        k_Price,
        k_Status,
        k_FirstMark, // of the items that are bought
        k_BoundCount = k_FirstMark + k_ui8ItemCount
    };
    enum Text : u8
    {
        k_Bought,
        k_NotOffered,
        k_TooExpensive,
        k_ForSale,
        k_NeedsThird, // the third item first
        k_NeedsSeventh,
        k_AskPurchase,
        k_PriceText,
        k_TextCount
    };

    CKQ4MenuShop();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    static Text GetStatus(const CKQ4Earnings& a_rEarnings, u8 a_ui8Item, u32 a_ui32Price);

    CKLocTextAccessor* m_pTexts = nullptr;
    std::array<u32, k_ui8ItemCount> m_aui32Prices = {};
    CKSoundList* m_pSounds = nullptr; // the first one: money changes hands

private:
    Text GetStatus(u8 a_ui8Item) const;
    void UpdateItems() const;
    void Buy(u8 a_ui8Item) const;
    void Describe(u8 a_ui8Widget) const;
};
