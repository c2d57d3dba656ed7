#pragma once

// The first page of the options. It opens their editing, which goes on through the pages behind it: what is changed
// shows at once, and is kept or dropped here.

#include "game/CKScreens.h"
#include "input/CKInputBinding.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <optional>

class CKQ4MenuOptionOutGame : public CKClass<CKQ4MenuOptionOutGame, CKMenuInterfaceBase, 12, 434>
{
public:
    enum Widget : u8
    {
        k_Language, // these are selectors of the options
        k_Subtitles,
        k_Vibration,
        k_InvertX,
        k_InvertY,
        k_Picture,
        k_Sound,
        k_Controls,
        k_Defaults,
        k_Keep,
        k_Back,
    };

    explicit CKQ4MenuOptionOutGame(u8 a_ui8Screen = Screen::k_OptionOutGame);
    u8 GetDefaultFocus(u32) const override { return k_Subtitles; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void ShowOptions() const;
    bool IsChanged() const;
    void WriteBackCaption() const;
    void TakeKeysBack();

    std::optional<std::vector<CKInputBinding>> m_KeysBefore; // the defaults, which are in force at once
    std::vector<CKInputBinding> m_DefaultKeys;
};
