#pragma once

// The five best results of a sports event.

#include "game/progress/CKQ4RecordTable.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <optional>

class CKQ4MenuRecord : public CKClass<CKQ4MenuRecord, CKMenuInterfaceBase, 12, 438>
{
public:
    enum Widget : u8
    {
        k_Event,       // a selector
        k_FirstHolder, // a button for each rank, with his name
        k_Back = 6,
    };
    enum Bound : u8 // one for each rank
    {
        k_FirstPortrait,
        k_FirstScore = 5,
        k_BoundCount = 10
    };

    // Among the screen's flags: whoever has just signed his record goes on with a press.
    static constexpr u32 k_SignedLeadsOn = 1 << 5;

    struct Row
    {
        u8 m_ui8Event;
        CKQ4RecordTable::Entry m_Entry;
    };

    CKQ4MenuRecord();
    u8 GetDefaultFocus(u32 a_ui32Player) const override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
    void OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget) override;

    u8 GetEvent() const { return m_ui8Event; }
    std::optional<Row> TakeRow(); // that the player wants to see more of; once

private:
    void ShowRecords() const;
    void Leave();

    u8 m_ui8Event = 0;
    std::optional<u32> m_Row;     // a rank
    bool m_bFromElsewhere = true; // it begins with the event that is played
};
