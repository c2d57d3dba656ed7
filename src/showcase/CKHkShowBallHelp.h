#pragma once

// Shows each player the key for the ball at his feet, until he has kicked a few. Who stood too near to what the ball
// had to fly over is told so.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>
#include <vector>

class CKHeroAccess;
class CKHkHeroBall;
class CKLocText;

class CKHkShowBallHelp : public CKClass<CKHkShowBallHelp, CKHkBase, 2, 473>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CKHkBase*> m_apBalls;
    CKLocText* m_pPrompt = nullptr;
    CKLocText* m_pTooNear = nullptr; // instead of it

private:
    struct Player
    {
        const CKHkHeroBall* m_pBall = nullptr;   // at his feet
        const CKHkHeroBall* m_pKicked = nullptr; // until it lands
        CKVector3 m_vKickedFrom;
        CKVector3 m_vKickedTo; // that way
        u32 m_ui32Kicks = 0;
        bool m_bTooNear = false;
    };
    static void WatchKick(Player& a_rPlayer);
    const CKHkHeroBall* FindBall(const CKHeroAccess& a_rHero) const;

    std::array<Player, k_ui32InputPlayerCount> m_aPlayers;
};
