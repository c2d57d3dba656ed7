#pragma once

// Tells each player how to kick the ball at his feet over a net, until he has done so a few times, and again when he
// misses: what it says is what the kick would do in that moment. Whoever holds the key for nothing always reads why.
// Over a ball that somebody has hangs its key.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>
#include <vector>

class CKHeroAccess;
class CKHkHeroBall;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocText;

class CKHkShowBallHelp : public CKClass<CKHkShowBallHelp, CKHkBase, 2, 473>
{
public:
    enum Advice : u8
    {
        k_FaceNet,
        k_Hold,
        k_LetGo,
        k_FetchBall, // there is none at his feet
        k_AdviceCount
    };
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void OnLevelRestart() override;
    void OnLevelStop() override { OnLevelRestart(); }
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CKHkBase*> m_apBalls;
    CKVector3 m_vNetTop = {0, 1, 0};
    CKVector3 m_vAcross = {1, 0, 0}; // the net
    std::array<CKLocText*, k_AdviceCount> m_apAdvice = {};
    CKInputIconFxData* m_pKey = nullptr;

private:
    struct Player
    {
        const CKHkHeroBall* m_pBall = nullptr;   // at his feet
        const CKHkHeroBall* m_pKicked = nullptr; // until it is over, or lands
        f32 m_fSide = 0.0f;                      // of the net, where he has kicked it
        u32 m_ui32Kicks = 0;                     // that went over
        u32 m_ui32Misses = 0;                    // in a row, since then
        Advice m_eAdvice = k_FaceNet;
        CKInputIconNodeFx* m_pKey = nullptr;
    };
    void ShowKey(u32 a_ui32Player);
    void WatchKick(Player& a_rPlayer) const;
    bool NeedsHelp(const Player& a_rPlayer, CKHeroAccess& a_rHero) const;
    Advice GetAdvice(const CKHkHeroBall& a_rBall) const;
    f32 GetSide(const CKHkHeroBall& a_rBall) const;
    const CKHkHeroBall* FindBall(const CKHeroAccess& a_rHero) const;
    bool MayFetchBall(const CKHeroAccess& a_rHero) const; // on his side

    std::array<Player, k_ui32InputPlayerCount> m_aPlayers;
};
