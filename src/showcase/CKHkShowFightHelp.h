#pragma once

// Shows each player the key that helps him in a fight just now: what to do with whoever is dizzy, and with whoever
// guards himself. The first time, somebody says what that is good for, and why a hero has grabbed nobody.

#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>

class CKHeroAccess;
class CKLocTextAccessor;
class CKSekens;

class CKHkShowFightHelp : public CKClass<CKHkShowFightHelp, CKHkBase, 2, 466>
{
public:
    enum Help : u8
    {
        k_Grab,
        k_Lift,
        k_Throw,
        k_ThrowAtTarget,
        k_Leap,
        k_Strike, // until he has done it once
        k_None,
    };

    CKHkShowFightHelp() { m_ui32Priority = 0; } // of a player's hints, the last one counts: a lesson's comes before

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void OnLevelStart() override { m_aAdvice = {}; }
    void OnLevelRestart() override { m_aAdvice = {}; }
    void Update(const CKTimer& a_rTimer) override;

    CKLocTextAccessor* m_pPrompts = nullptr;      // by Help; the last one may be missing
    std::array<CKSekens*, k_None> m_apWords = {}; // the same; each is said once
    CKSekens* m_pNotDizzyWords = nullptr;
    CKSekens* m_pTooFarWords = nullptr;

private:
    struct Advice
    {
        Help m_eHelp = k_None;
        f32 m_fSeconds = 0.0f;       // for so long
        f32 m_fNobodyToGrab = 60.0f; // seconds since there was one beside him
        bool m_bHasStruck = false;
        bool m_bHasHeld = false; // somebody, and let go of him
    };

    void Advise(CKHeroAccess& a_rHero, Advice& a_rAdvice, f32 a_fSeconds);
    CKSekens* FindWhyNobodyIsGrabbed(const CKHeroAccess& a_rHero) const;
    void HushWithoutDizzyOne(f32 a_fSeconds);
    Help FindHelp(const CKHeroAccess& a_rHero, bool a_bHasStruck) const;

    std::array<Advice, k_ui32InputPlayerCount> m_aAdvice;
    f32 m_fNobodyDizzy = 0.0f; // seconds
};
