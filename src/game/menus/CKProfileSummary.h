#pragma once

// What a profile has reached, on eleven lines of a page.

#include "core/CKTypes.h"

class CKMenuInterfaceBase;
class CKQ4Player;

class CKProfileSummary
{
public:
    enum Line : u8 // bound objects of the page
    {
        k_Place,
        k_Completion,
        k_PlayTime,
        k_Money,
        k_Enemies,
        k_Birds,
        k_BestCombo,
        k_FightGauge,
        k_SpecialItems,
        k_Health,
        k_Coins,
        k_LineCount
    };

    explicit CKProfileSummary(const CKMenuInterfaceBase& a_rPage) : m_rPage(a_rPage) {}

    void Write(const CKQ4Player& a_rPlayer) const; // all but the first two lines
    void WritePlace(const CKQ4Player& a_rPlayer) const;
    void WriteCompletion(u32 a_ui32Done, u32 a_ui32Total) const;
    void Clear() const;

private:
    void WriteLine(Line a_eLine, const char* a_szFormat, ...) const __attribute__((format(printf, 3, 4)));

    const CKMenuInterfaceBase& m_rPage;
};
