#include "input/CKInputMappingSet.h"

#include "core/CKText.h"

#include <span>

using platform::Key;
using platform::MouseButton;
using platform::PadAxis;
using platform::PadButton;
using Motion = CKInputBinding::Motion;

namespace
{
struct DefaultBindings
{
    u8 m_ui8Action = 0;
    CKInputBinding m_Pad;
    CKInputBinding m_aKeys[k_ui32InputPlayerCount] = {};
    CKInputBinding m_Mouse = {}; // in the game the first player's
};

// Two can sit at one keyboard without a number pad. What is shown in a hurry is a digit or a letter, and neither
// I nor O, which look like digits. The view's keys lie in a circle: left, up, right, down.
constexpr DefaultBindings k_aGameDefaults[] = {
    {GameAction::k_Pause, PadButton::Start, {Key::Escape, Key::F10}},
    {GameAction::k_Select, PadButton::Back, {Key::Return, Key::Period}},
    {GameAction::k_Jump, PadButton::South, {Key::Space, Key::RightControl}},
    {GameAction::k_Hit, PadButton::West, {Key::F, Key::RightShift}, MouseButton::Left},
    {GameAction::k_Grab, PadButton::North, {Key::E, Key::Slash}},
    {GameAction::k_Special, PadButton::East, {Key::R, Key::L}, MouseButton::Right},
    {GameAction::k_Aim, PadButton::LeftShoulder, {Key::Q, Key::P}},
    {GameAction::k_Target, {PadAxis::LeftTrigger, true}, {Key::C, Key::N}},
    {GameAction::k_SwitchHero, PadButton::RightShoulder, {Key::Tab, Key::Backspace}, MouseButton::Middle},
    {GameAction::k_CallHero, {PadAxis::RightTrigger, true}, {Key::G, Key::M}},
    {GameAction::k_Left, {PadAxis::LeftX, false}, {Key::A, Key::Left}},
    {GameAction::k_Right, {PadAxis::LeftX, true}, {Key::D, Key::Right}},
    {GameAction::k_Up, {PadAxis::LeftY, false}, {Key::W, Key::Up}},
    {GameAction::k_Down, {PadAxis::LeftY, true}, {Key::S, Key::Down}},
    {GameAction::k_CursorLeft, {PadAxis::RightX, false}, {Key::Digit1, Key::H}, Motion::Left},
    {GameAction::k_CursorRight, {PadAxis::RightX, true}, {Key::Digit3, Key::K}, Motion::Right},
    {GameAction::k_CursorUp, {PadAxis::RightY, false}, {Key::Digit2, Key::U}, Motion::Up},
    {GameAction::k_CursorDown, {PadAxis::RightY, true}, {Key::Digit4, Key::J}, Motion::Down},
};

// Pads are their players', keyboard and mouse belong to whoever drives the menus. Beside these keys he has those that
// he plays with.
constexpr DefaultBindings k_aMenuDefaults[] = {
    {MenuAction::k_Left, PadButton::Left, {Key::Left, Key::Left}},
    {MenuAction::k_Right, PadButton::Right, {Key::Right, Key::Right}},
    {MenuAction::k_Up, PadButton::Up, {Key::Up, Key::Up}},
    {MenuAction::k_Down, PadButton::Down, {Key::Down, Key::Down}},
    {MenuAction::k_Validate, PadButton::South, {Key::Return, Key::Return}, MouseButton::Left},
    {MenuAction::k_Back, PadButton::East, {Key::Escape, Key::Escape}, MouseButton::Right},
    {MenuAction::k_StickLeft, {PadAxis::LeftX, false}},
    {MenuAction::k_StickRight, {PadAxis::LeftX, true}},
    {MenuAction::k_StickUp, {PadAxis::LeftY, false}},
    {MenuAction::k_StickDown, {PadAxis::LeftY, true}},
    {MenuAction::k_LeftShoulder, PadButton::LeftShoulder, {Key::Q}},
    {MenuAction::k_RightShoulder, PadButton::RightShoulder, {Key::E}},
    {MenuAction::k_LeftTrigger, {PadAxis::LeftTrigger, true}, {Key::PageUp}},
    {MenuAction::k_RightTrigger, {PadAxis::RightTrigger, true}, {Key::PageDown}},
    {MenuAction::k_Start, PadButton::Start, {Key::Escape}},
    {MenuAction::k_Select, PadButton::Back, {Key::Backspace, Key::Backspace}},
    {MenuAction::k_Shortcut, PadButton::West, {Key::F}},
    {MenuAction::k_Delete, PadButton::North, {Key::Delete}},
    {MenuAction::k_PadValidate, PadButton::South},
    {MenuAction::k_PadBack, PadButton::East},
};

CKInputMappingSet MakeSet(const char* a_szName, CKControlGroup a_eGroup, u32 a_ui32RowSize,
                          std::span<const DefaultBindings> a_aDefaults)
{
    CKInputMappingSet set = {HashName(a_szName), a_ui32RowSize, {}};
    std::vector<CKInputControl>& raControls = set.m_Actions.m_aControls;
    raControls.resize(k_ui32InputPlayerCount * a_ui32RowSize);
    for (u32 i = 0; i < raControls.size(); ++i)
    {
        raControls[i].m_eGroup = a_eGroup;
        raControls[i].m_ui8Player = u8(i / a_ui32RowSize);
    }
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        for (const DefaultBindings& rDefaults : a_aDefaults)
        {
            const CKInputBinding key = rDefaults.m_aKeys[player];
            const bool bHasMouse = player == 0 || a_eGroup == k_MenuControls;
            const CKInputBinding mouse = bHasMouse ? rDefaults.m_Mouse : CKInputBinding();
            raControls[player * a_ui32RowSize + rDefaults.m_ui8Action].m_aSlots = {rDefaults.m_Pad, key, mouse, key,
                                                                                   key};
        }
    return set;
}
} // namespace

CKInputMappingSet CKInputMappingSet::MakeGameSet()
{
    CKInputMappingSet set = MakeSet(GameAction::k_szSetName, k_GameControls, GameAction::k_RowSize, k_aGameDefaults);
    std::vector<CKInputControl>& raControls = set.m_Actions.m_aControls;
    for (u8 player = 0; player < k_ui32InputPlayerCount; ++player)
    {
        for (u32 button = 0; button < GameAction::k_Left; ++button)
            raControls[GameAction::GetIndex(button, player)].m_bPulse = true;
        for (u32 i = 0; i < GameAction::k_ui32ExtrasPerPlayer; ++i)
            raControls.emplace_back().m_ui8Player = player;
    }
    return set;
}

CKInputMappingSet CKInputMappingSet::MakeMenuSet()
{
    return MakeSet(MenuAction::k_szSetName, k_MenuControls, MenuAction::k_RowSize, k_aMenuDefaults);
}
