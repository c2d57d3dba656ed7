#pragma once

// The five best results of a sports event. After one, whoever is new among them types his name here.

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

    struct Row
    {
        u8 m_ui8Event;
        CKQ4RecordTable::Entry m_Entry;
    };

    CKQ4MenuRecord();
    u8 GetDefaultFocus(u32 a_ui32Pad) const override; // whoever signs goes on from here
    bool IsTyping() const override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;
    void OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget) override;

    u8 GetEvent() const { return m_ui8Event; }
    std::optional<Row> TakeRow();                  // that the player wants to see more of; once
    u32 GetSigner() const { return m_ui32Signer; } // the player whose name is due

private:
    void ShowRecords() const;
    void ShowName(u32 a_ui32Rank, const std::u16string& a_rsName) const;
    void Choose(u32 a_ui32Rank);
    void Leave();

    // After an event.
    static bool IsSigned(); // new records are there
    void BeginSigning();
    void RecallLetters();
    void KeepLetters();
    void ReadLetters();
    void BeginName(u32 a_ui32Player);
    bool PassOn();

    u8 m_ui8Event = 0;
    std::optional<u32> m_Row;     // a rank
    bool m_bFromElsewhere = true; // it begins with the event that is played
    bool m_bTurnsOver = false;    // comes again, with another event
    u32 m_ui32Signer = 0;
    std::optional<std::u16string> m_sTyped; // none yet: his last name stands there
    f32 m_fBlink = 0.0f;                    // seconds
    // In a story's contests, friends take turns as the first player. Each goes on with his own letters.
    std::array<std::u16string, 2> m_asTurnLetters = {u"AAA", u"AAA"};
    bool m_bRecalled = false;
};
