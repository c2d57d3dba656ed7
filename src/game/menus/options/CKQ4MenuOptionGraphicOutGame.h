#pragma once

// The options of the picture. A new display mode stays only if the player says that he can see it.

#include "game/CKScreens.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuOptionGraphicOutGame : public CKClass<CKQ4MenuOptionGraphicOutGame, CKMenuInterfaceBase, 12, 470>
{
public:
    enum Widget : u8
    {
        k_Aspect = 1, // these are selectors
        k_Gamma,
        k_AntiAliasing,
        k_DisplayMode,
        k_Back,
        k_TryMode,
    };

    explicit CKQ4MenuOptionGraphicOutGame(u8 a_ui8Screen = Screen::k_OptionGraphicOutGame);
    u8 GetDefaultFocus(u32) const override { return k_Gamma; }
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

private:
    void FollowAspect() const;
    void TryDisplayMode() const;
    void TakeAspectOfMode() const;
    void ShowOption(Widget a_eSelector) const;
};
