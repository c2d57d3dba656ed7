#pragma once

// Moves the whole picture, for screens that cut it off at an edge.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionScreenOutGame : public CKClass<CKQ4MenuOptionScreenOutGame, CKMenuInterfaceBase, 12, 469>
{
public:
    enum Button : u8
    {
        k_Back,
    };
    enum OutMessage : u8 // texts
    {
        k_ShiftX = 1,
        k_ShiftY,
        k_OutCount
    };

    CKQ4MenuOptionScreenOutGame();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void MovePicture() const;
    void ShowShift() const;
};
