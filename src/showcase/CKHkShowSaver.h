#pragma once

// Asks whether to save, once a script has switched it on and nobody is busy: in the middle of a fight or of a run, the
// keys that somebody holds would answer.

#include "engine/CKHkBase.h"

#include <optional>

class CKHkShowSaver : public CKClass<CKHkShowSaver, CKHkBase, 2, 472>
{
public:
    static constexpr u32 k_ui32IsJustSettled = 100; // a condition for scripts: it has just been saved, or asked about

    // k_MsgSwitchOn; with true after a great deed, which is asked about however long ago the last question was.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsJustSettled() const;

private:
    bool m_bWanted = false;
    bool m_bAtOnce = false;
    f32 m_fWanted = 0.0f;        // the play time since when,
    f32 m_fAtRest = 0.0f;        // and seconds since anybody was busy
    std::optional<f32> m_fAsked; // the play time when it last did
};
