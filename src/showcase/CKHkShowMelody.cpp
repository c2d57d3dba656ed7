#include "showcase/CKHkShowMelody.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameSoundActivator.h"

static const CKClassDescriptor<CKHkShowMelody> s_Descriptor;

namespace
{
constexpr std::array<u8, 12> k_aui8Melody = {0, 0, 2, 3, 2, 0, 1, 1, 3, 2, 1, 0};
constexpr f32 k_fFirstLook = 1.5f; // seconds
constexpr f32 k_fNote = 0.6f;
constexpr f32 k_fPause = 1.5f;
} // namespace

template <class Function>
void CKHkShowMelody::ForEachDisplay(Function a_Function) const
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (const u32 place :
         {Display::k_SoundActivator, Display::k_EventSoundActivatorLeft, Display::k_EventSoundActivatorRight})
        if (auto* pNotes = rGame.GetHud<CKQ4InGameSoundActivator>(place);
            pNotes && m_bForPlayers == (place != Display::k_SoundActivator))
            a_Function(*pNotes);
}

i32 CKHkShowMelody::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (m_bOn)
        ForEachDisplay([](CKQ4InGameSoundActivator& a_rNotes) { a_rNotes.Hide(); });
    m_bOn = a_ui16Message == k_MsgSwitchOn;
    m_bForPlayers = false;
    if (m_bOn)
        Begin();
    return k_Handled;
}

void CKHkShowMelody::Begin()
{
    ForEachDisplay([](CKQ4InGameSoundActivator& a_rNotes) { a_rNotes.SetNoteSequence(k_aui8Melody); });
    m_ui32Note = 0;
    m_fUntilNext = k_fFirstLook;
}

void CKHkShowMelody::Update(const CKTimer& a_rTimer)
{
    m_fUntilNext -= a_rTimer.FrameTime();
    if (!m_bOn || m_fUntilNext > 0.0f)
        return;
    constexpr u32 k_ui32Length = k_aui8Melody.size();
    m_fUntilNext += k_fNote;
    if (++m_ui32Note < k_ui32Length)
        ForEachDisplay([=, this](CKQ4InGameSoundActivator& a_rNotes) { a_rNotes.SetNoteProgress(m_ui32Note); });
    else if (m_ui32Note == k_ui32Length)
        ForEachDisplay([](CKQ4InGameSoundActivator& a_rNotes) { a_rNotes.ShowEnd(); });
    else if (m_ui32Note == k_ui32Length + 4)
    {
        ForEachDisplay([](CKQ4InGameSoundActivator& a_rNotes) { a_rNotes.Hide(); });
        m_fUntilNext = k_fPause;
    }
    else if (m_ui32Note > k_ui32Length + 4)
    {
        m_bForPlayers = !m_bForPlayers;
        Begin();
    }
}
