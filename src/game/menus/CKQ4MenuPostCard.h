#pragma once

// An album of post cards. Each is bought once, and then shows its film as often as one likes.

#include "game/menus/CKPageFilm.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <array>

class CKInterfaceButton;
class CKLocTextAccessor;
class CKSoundList;

class CKQ4MenuPostCard : public CKClass<CKQ4MenuPostCard, CKMenuInterfaceBase, 12, 474>
{
public:
    static constexpr u8 k_ui8CardCount = 16;
    enum Button : u8 // the second text of a card describes it
    {
        k_FirstCard,
        k_Back = k_ui8CardCount,
    };
    enum Bound : u8
    {
        k_Money,
        k_Price,
        k_Status,
        k_Description = 7,
        k_BoundCount
    };
    enum Text : u8
    {
        k_Bought,
        k_ForSale,
        k_TooExpensive,
        k_AskPurchase,
        k_TextCount
    };

    CKQ4MenuPostCard();
    void TransferBody(CKBodyIo& a_rIo) override;
    u8 GetDefaultFocus(u32 a_ui32Pad) const override { return k_Back; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    std::array<u32, k_ui8CardCount> m_aui32Prices = {};
    CKPageFilm m_Film{*this};
    CKLocTextAccessor* m_pTexts = nullptr;
    CKSoundList* m_pSounds = nullptr; // the first one: money changes hands

private:
    CKInterfaceButton* GetCard(u8 a_ui8Card) const; // null when there is none
    Text GetStatus(u8 a_ui8Card) const;
    void Enter();
    void OfferCards() const;
    void ReleaseFilm(u8 a_ui8Card) const;
    void OnPressed(u8 a_ui8Widget);
    void Buy(u8 a_ui8Card);
    void Describe(u8 a_ui8Widget) const;

    bool m_bBoughtNow = false; // something, since the page was entered
};
