#pragma once

// Films for those who have freed enough birds, and the ways to the albums.

#include "game/menus/CKPageFilm.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuBonus : public CKClass<CKQ4MenuBonus, CKMenuInterfaceBase, 12, 423>
{
public:
    static constexpr u8 k_ui8FilmCount = 3;
    enum Button : u8
    {
        k_PostCards,
        k_Gallery,
        k_FirstFilm,
        k_Back = 5,
    };

    CKQ4MenuBonus();
    void TransferBody(CKBodyIo& a_rIo) override;
    u8 GetDefaultFocus(u32) const override { return k_Back; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    std::array<u32, k_ui8FilmCount> m_aui32Thresholds = {}; // birds that have to be free
    CKPageFilm m_Film{*this};

private:
    void OfferFilms() const;
};
