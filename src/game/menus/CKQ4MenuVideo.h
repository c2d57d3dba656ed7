#pragma once

// The films of the adventure, for those who have seen them already.

#include "game/menus/CKPageFilm.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuVideo : public CKClass<CKQ4MenuVideo, CKMenuInterfaceBase, 12, 447>
{
public:
    enum Button : u8
    {
        k_List, // a film and its words for each entry
        k_Back,
    };

    CKQ4MenuVideo();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    CKPageFilm m_Film{*this};

private:
    void OfferFilms() const;
};
