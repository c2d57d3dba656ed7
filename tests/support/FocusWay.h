#pragma once

// The way to a button, by the neighbours that each one has.

#include "platform/Keys.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CKInterfaceWidgetBase.h"

#include <algorithm>
#include <vector>

inline bool HearsKeys(const CKMenuInterfaceBase& a_rPage)
{
    return !a_rPage.m_Focus.IsLocked() && !a_rPage.IsClosing() &&
           std::ranges::all_of(a_rPage.m_Widgets, [](const CKInterfaceWidgetBase* a_pWidget)
                               { return !a_pWidget || a_pWidget->IsAppearanceDelayOver(); });
}

// None: there is none, or the focus is there.
inline platform::Key FindWayToButton(const CKMenuInterfaceBase& a_rPage, u8 a_ui8Button, u32 a_ui32Player = 0)
{
    using platform::Key;
    constexpr Key k_aeKeys[] = {Key::Up, Key::Down, Key::Left, Key::Right};
    const u8 ui8Focus = a_rPage.m_Focus.m_aui8Focus[a_ui32Player];
    if (ui8Focus == a_ui8Button)
        return Key::None;
    std::vector<std::pair<u8, Key>> aWays = {{ui8Focus, Key::None}};
    for (std::size_t i = 0; i < aWays.size(); ++i)
        for (u32 way = 0; way < k_MenuDirectionCount; ++way)
        {
            const CKInterfaceWidgetBase* pWidget = a_rPage.GetWidget(aWays[i].first);
            const u8 ui8Next = pWidget ? pWidget->GetNeighbour(way) : CKMenuFocus::k_ui8None;
            const Key eFirst = i == 0 ? k_aeKeys[way] : aWays[i].second;
            if (ui8Next == a_ui8Button)
                return eFirst;
            if (a_rPage.GetWidget(ui8Next) && !std::ranges::count(aWays, ui8Next, &std::pair<u8, Key>::first))
                aWays.push_back({ui8Next, eFirst});
        }
    return Key::None;
}
