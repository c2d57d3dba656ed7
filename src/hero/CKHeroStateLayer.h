#pragma once

// One of the four things that a hero decides in every frame: who drives him, what his hands do, how he moves, how that
// looks. A layer's rows stand in a table, the most urgent first, and the first whose condition holds runs. The last
// one's always does.
//
// A condition may write: what it has found is what its row begins with. So it is never asked out of turn.

#include "core/CKStateSwitch.h"

class CKHkHeroBase;

struct CKHeroStateRow
{
    using Handler = void (CKHkHeroBase::*)(CKStatePhase a_ePhase);
    using Condition = bool (CKHkHeroBase::*)();

    // Also those of a class derived from the hero's.
    template <class HandlerHero, class ConditionHero>
    CKHeroStateRow(void (HandlerHero::*a_pHandler)(CKStatePhase), bool (ConditionHero::*a_pCondition)(),
                   u16 a_ui16Clip = 0, f32 a_fFadeTime = 0.0f)
        : m_pHandler(static_cast<Handler>(a_pHandler))
        , m_pCondition(static_cast<Condition>(a_pCondition))
        , m_ui16Clip(a_ui16Clip)
        , m_fFadeTime(a_fFadeTime)
    {
    }

    Handler m_pHandler;
    Condition m_pCondition;
    u16 m_ui16Clip;  // the first of the row's clips, if they are its business
    f32 m_fFadeTime; // with which it begins
};

class CKHeroStateLayer
{
public:
    void SetRows(std::span<const CKHeroStateRow> a_aRows); // which must outlive the layer; none runs yet

    // Once a frame. True: another row runs from now on.
    bool Choose(CKHkHeroBase& a_rHero) { return SwitchTo(a_rHero, FindRow(a_rHero)); }
    void Update(CKHkHeroBase& a_rHero) const;

    const CKHeroStateRow* FindRow(CKHkHeroBase& a_rHero) const;
    bool SwitchTo(CKHkHeroBase& a_rHero, const CKHeroStateRow* a_pRow);
    void Stop(CKHkHeroBase& a_rHero) { SwitchTo(a_rHero, nullptr); } // somebody else has taken over
    void Forget() { m_pRow = nullptr; }                              // without leaving it

    const CKHeroStateRow* GetRow() const { return m_pRow; } // null: none runs

private:
    std::span<const CKHeroStateRow> m_aRows;
    const CKHeroStateRow* m_pRow = nullptr;
};
