#pragma once

// Somebody tells those who ride what they can do, when it is of use for the first time; and why a cart doesn't leap,
// whenever a player wants it to and it can't.

#include "engine/CKHkBase.h"

#include <array>

class CKHkChar;
class CKHkVarnithGameChar;
class CKSekens;

class CKHkShowRideHelp : public CKClass<CKHkShowRideHelp, CKHkBase, 2, 485>
{
public:
    enum Help : u8
    {
        k_FirstPrompt, // something flies that can be caught: by CKHkVarnithGameChar::Prompt
        k_ItemAhead = 3,
        k_SideBySide,
        k_TooNear, // to leap
        k_HelpCount
    };
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    CKHkVarnithGameChar* m_pRace = nullptr;
    std::array<CKSekens*, k_HelpCount> m_apWords = {};

private:
    void Advise(const CKHkChar& a_rCart) const;
    void Say(u32 a_ui32Help) const;
};
