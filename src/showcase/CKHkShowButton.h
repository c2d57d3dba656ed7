#pragma once

// Shows a button that a contest hears all the time, only from the moment on when it is of use: scripts switch it on.
// It goes when the contest hears it no longer. Whoever holds it down reads what comes next.

#include "contests/CKContestButton.h"
#include "core/CKMath.h"
#include "engine/CKHkBase.h"

#include <array>

class CKInputBlockSequential;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKSekens;

class CKHkShowButton : public CKClass<CKHkShowButton, CKHkBase, 2, 486>
{
public:
    enum Words : u8
    {
        k_Hold,
        k_LetGo,
        k_WordsCount,
        k_Silence = k_WordsCount
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // on
    void OnLevelRestart() override { SwitchOff(); }
    void OnLevelStop() override { SwitchOff(); }
    void Freeze() override; // in a pause the contest, too, forgets who holds it
    void Update(const CKTimer& a_rTimer) override;

    u32 m_ui32Block = 0;                 // of CKSrvInput
    CKInputIconFxData* m_pKey = nullptr; // may be missing, like any words
    CKVector3 m_vPlace;                  // on the screen
    std::array<CKSekens*, k_WordsCount> m_apWords = {};

private:
    void SwitchOff();
    void ShowKey(const CKInputBlockSequential& a_rBlock);
    void Say(Words a_eWords);

    bool m_bOn = false;
    bool m_bSeen = false; // since it is on
    bool m_bPaused = false;
    CKContestButton m_Button;
    Words m_eWords = k_Silence;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
