#pragma once

// A contest that plays by itself and shows all that the displays of contests have: attempts, with a clock that runs
// down or up, a false start, scores and gauges.

#include "contests/CKHkVarnithGameBase.h"

class CKHkShowContest : public CKClass<CKHkShowContest, CKHkVarnithGameBase, 2, 395>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void OnLevelRestart() override { m_eStep = Step::Idle; }
    void Update(const CKTimer& a_rTimer) override;
    f32 GetResult(u32 a_ui32Player, u32 a_ui32Category) const override { return 0.0f; }
    bool IsFinished() const override { return false; } // nothing follows its winner

private:
    void Begin();
    enum class Step : u8
    {
        Idle,
        Called, // the displays lead on
        FalseStart,
        Running,
        Won,
    };

    void Enter(Step a_eStep);
    void ShowRunning();
    void Score(u32 a_ui32Player);
    static void HideAll();

    Step m_eStep = Step::Idle;
    f32 m_fTime = 0.0f; // of the step
    u8 m_ui8Attempt = 0;
    std::array<u32, 2> m_aui32Scores = {};
};
