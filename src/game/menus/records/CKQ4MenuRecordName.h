#pragma once

// Whoever has a new record signs it with three letters, which he turns to the right ones.

#include "game/menus/records/RecordHolder.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <string>

class CKQ4MenuRecordName : public CKClass<CKQ4MenuRecordName, CKMenuInterfaceBase, 12, 440>
{
public:
    enum Button : u8
    {
        k_Done,
        k_FirstBack, // two for each letter: to the one before in the alphabet, and to the next one
        k_FirstForward,
    };
    enum Bound : u8
    {
        k_FirstLetter,
        k_Portrait = 3,
        k_FirstMark, // one for each player
        k_BoundCount = 6
    };

    CKQ4MenuRecordName();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    // The letter that is chosen pulses between these sizes.
    f32 m_fLeastScale = 1.0f;
    f32 m_fMostScale = 1.0f;
    f32 m_fPulseSpeed = 0.0f; // a second

private:
    void Enter();
    void ShowLetters() const;
    void Pulse();

    u32 m_ui32Cursor = 0;
    f32 m_fScale = 1.0f;
    bool m_bGrows = false;
};
