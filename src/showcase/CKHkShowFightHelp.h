#pragma once

// Shows each player the key that helps him in a fight just now: what to do with whoever is dizzy, and with whoever
// guards himself. The first time, somebody says what that is good for.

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
        k_Leap,
        k_None,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void Update(const CKTimer& a_rTimer) override;

    CKLocTextAccessor* m_pPrompts = nullptr;      // by Help
    std::array<CKSekens*, k_None> m_apWords = {}; // the same; each is said once

private:
    static Help FindHelp(const CKHeroAccess& a_rHero);

    std::array<Help, k_ui32InputPlayerCount> m_aeHelp = {k_None, k_None};
};
