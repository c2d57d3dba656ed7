#pragma once

// A state machine whose states are operations of its owner, listed in a table. A class derived from the owner replaces
// a state by overriding its operation.

#include "core/CKTypes.h"

#include <span>
#include <utility>

class CKTimer;

enum class CKStatePhase : u8
{
    Update, // answers the state to be in next: its own to stay
    Enter,  // the other state is the one that was left
    Leave,  // the other state is the one to come
};

constexpr u8 k_ui8NoState = 255;

template <class Owner>
class CKStateSwitch
{
public:
    // The timer is null for a switch outside a frame.
    using Handler = u8 (Owner::*)(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    // The table must outlive the machine. A state that it doesn't list does nothing.
    CKStateSwitch(Owner& a_rOwner, std::span<const Handler> a_aHandlers) : m_rOwner(a_rOwner), m_aHandlers(a_aHandlers)
    {
    }

    // Also to the current state, which is left and entered anew.
    void SwitchTo(u8 a_ui8State, const CKTimer* a_pTimer = nullptr)
    {
        Run(a_pTimer, CKStatePhase::Leave, a_ui8State);
        const u8 ui8Left = std::exchange(m_ui8Current, a_ui8State);
        Run(a_pTimer, CKStatePhase::Enter, ui8Left);
    }

    // The state that the current one asks for is entered at once, and updated with the next frame.
    void Update(const CKTimer& a_rTimer)
    {
        const u8 ui8Next = Run(&a_rTimer, CKStatePhase::Update, m_ui8Current);
        if (ui8Next != m_ui8Current)
            SwitchTo(ui8Next, &a_rTimer);
    }

    u8 m_ui8Current = k_ui8NoState;

private:
    u8 Run(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
    {
        if (m_ui8Current >= m_aHandlers.size())
            return m_ui8Current;
        return (m_rOwner.*m_aHandlers[m_ui8Current])(a_pTimer, a_ePhase, a_ui8Other);
    }

    Owner& m_rOwner;
    std::span<const Handler> m_aHandlers;
};
