#pragma once

// The main menu, as consoles have it. On a computer CKQ4MenuMain_PC takes its place.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKVideoPlayerBase;

class CKQ4MenuMain : public CKClass<CKQ4MenuMain, CKMenuInterfaceBase, 12, 374>
{
public:
    enum Button : u8
    {
        k_NewGame,
        k_LoadGame,
        k_Options,
        k_Contests,
        k_Records,
        k_Chapters,
        k_Film, // the first film of its pressed look
        k_Quit,
    };

    explicit CKQ4MenuMain(u8 a_ui8Screen = 0);
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    static void BeginNewGame();
    void FollowFilm();
    CKVideoPlayerBase* FindFilm() const;
};
