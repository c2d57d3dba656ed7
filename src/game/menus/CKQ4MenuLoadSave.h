#pragma once

// The page of save slots. It only asks: the sequences that save and load watch what the player wants, and close it.

#include "game/menus/CKProfileSummary.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuLoadSave : public CKClass<CKQ4MenuLoadSave, CKMenuInterfaceBase, 12, 428>
{
public:
    enum Button : u8
    {
        k_FirstSlot,
        k_Back = 5,
    };
    enum Bound : u8 // after the lines of the summary
    {
        k_Hint = CKProfileSummary::k_LineCount, // how to erase a slot
        k_LoadTitle,
        k_SaveTitle,
        k_BoundCount
    };

    CKQ4MenuLoadSave();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    void RequestClose(); // then the game goes on where it should

    bool m_bErase = false; // what the player wants of the chosen slot
    bool m_bMark = false;
    bool m_bBack = false; // there was nothing to choose, or he has given up

private:
    static constexpr u8 k_ui8NoSlot = 255;

    void Enter();
    void SelectSlot(u8 a_ui8Widget); // shows what is in it
    void WatchEraseKey();
    void StartClosing();
    void GoOn() const;
    const CKQ4Player* GetProfile() const; // the selected slot's; null when it is empty

    u8 m_ui8Slot = k_ui8NoSlot;
    bool m_bClosePending = false;
};
