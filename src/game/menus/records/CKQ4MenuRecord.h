#pragma once

// The five best results of a sports event.

#include "ui/menu/CKMenuInterfaceBase.h"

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

    CKQ4MenuRecord();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
    void OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget) override;

    u8 GetEvent() const { return m_ui8Event; }
    u8 GetRank() const { return m_ui8Rank; } // whose result the player wants to see

private:
    void ShowRecords() const;
    void Leave();

    u8 m_ui8Event = 0;
    u8 m_ui8Rank = 0;
    bool m_bFromElsewhere = true; // it begins with the event that is played
    bool m_bTurnsOver = false;    // comes again, with another event
};
