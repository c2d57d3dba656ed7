#pragma once

// What heroes can do: a list of moves with a film of each. Some of them are learned at the shop.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocTextAccessor;

class CKQ4MenuSkill : public CKClass<CKQ4MenuSkill, CKMenuInterfaceBase, 12, 444>
{
public:
    static constexpr u8 k_ui8MoveCount = 23;
    static constexpr std::array<u8, 9> k_aui8SoldMoves = {255, 2, 3, 11, 12, 13, 19, 21, 22}; // by the players' bits
    enum Widget : u8
    {
        k_Moves, // a list
        k_Back = 2,
    };
    enum Bound : u8
    {
        k_Money,
        k_Price,
        k_Status,
        k_Hint, // what the focused move does
        k_BoundCount
    };
    enum Status : u8 // also the page's texts
    {
        k_Learned,
        k_NotOffered,
        k_TooExpensive,
        k_ForSale,
    };
    struct Offer
    {
        Status m_eStatus = k_Learned;
        u32 m_ui32Cost = 0;
    };

    CKQ4MenuSkill();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    Offer GetOffer(u8 a_ui8Move) const; // to the player, as he is now

    std::array<u32, k_ui8MoveCount> m_aui32Prices = {};
    CKLocTextAccessor* m_pTexts = nullptr;

private:
    static constexpr i32 k_i32NoMove = -1;
    static constexpr i32 k_i32Unknown = -2;

    void Enter();
    i32 GetFocusedMove() const;
    void ShowMove(i32 a_i32Move);

    i32 m_i32Shown = k_i32Unknown;
};
