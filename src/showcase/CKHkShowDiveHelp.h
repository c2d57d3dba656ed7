#pragma once

// Shows how one dives where that is of use, and says what was missing to whoever has tried. On a balance lift it takes
// two, one soon after the other.

#include "input/CKInputActions.h"
#include "showcase/CKHkShowHint.h"

#include <array>

class CKHkQ4StepPlatformAirlock;
class CKSekens;

class CKHkShowDiveHelp : public CKClass<CKHkShowDiveHelp, CKHkShowHint, 2, 497>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override;
    void OnLevelRestart() override { Forget(); }
    void Update(const CKTimer& a_rTimer) override;

    CKSekens* m_pNoDiveWords = nullptr; // he wasn't in his second jump
    CKSekens* m_pBesideWords = nullptr; // he has come down outside
    CKHkQ4StepPlatformAirlock* m_pLift = nullptr;
    CKSekens* m_pFriendWords = nullptr; // nobody else has dived onto the lift yet

protected:
    bool IsFor(const CKHeroAccess& a_rHero) const override;

private:
    struct Player
    {
        f32 m_fSinceJump = k_fLongAgo;
        f32 m_fWants = 0.0f; // to dive, for so long
    };
    static constexpr f32 k_fLongAgo = 99.0f;

    void Forget();
    bool IsFriendMissing() const; // on the lift
    bool IsNear(const CKHeroAccess& a_rHero) const;
    void Watch(const CKHeroAccess& a_rHero, Player& a_rPlayer, bool a_bPressed, f32 a_fSeconds) const;
    void WatchLift(f32 a_fSeconds);

    std::array<Player, k_ui32InputPlayerCount> m_aPlayers;
    f32 m_fAlone = 0.0f; // since one has dived onto the lift
};
