#pragma once

// Who plays a fight against whoever has no friend. It can also play for both, and fight itself: so tests play whole
// games.

#include "contests/CKContestHeroes.h"

template <class Opponent>
struct CKContestComputers
{
    bool ArePlaying(const CKContestHeroes& a_rHeroes, u32 a_ui32Player) const
    {
        return m_bForBoth || (a_ui32Player == 1 && !a_rHeroes.AreForTwo());
    }
    void Update(const auto& a_rTime) // as its opponents measure it
    {
        for (Opponent& rOpponent : m_aPlayers)
            if (rOpponent.IsPlaying())
                rOpponent.Update(a_rTime);
    }
    void End()
    {
        for (Opponent& rOpponent : m_aPlayers)
            rOpponent.End();
    }

    std::array<Opponent, 2> m_aPlayers;
    bool m_bForBoth = false;
};
