#include "showcase/CKHkShowDance.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameDDRInterface.h"

static const CKClassDescriptor<CKHkShowDance> s_Descriptor;

namespace
{
constexpr f32 k_fTempo = 1.8f; // seconds
constexpr f32 k_fBeat = 0.55f;
constexpr u32 k_ui32Longest = 9; // right steps in a row
} // namespace

void CKHkShowDance::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fLaneLength, m_afRatingLimits, m_apArrows, m_pRatings);
}

template <class Function>
void CKHkShowDance::ForEachLane(Function a_Function)
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (auto* pLeft = rGame.GetHud<CKQ4InGameDDRLeftInterface>(Display::k_DanceLeft))
        a_Function(*pLeft);
    if (auto* pRight = rGame.GetHud<CKQ4InGameDDRRightInterface>(Display::k_DanceRight))
        a_Function(*pRight);
}

i32 CKHkShowDance::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bRunning = m_bMissed = false;
    ForEachLane([](CKQ4InGameDDRInterface& a_rLane) { a_rLane.Stop(); });
    if (a_ui16Message == k_MsgSwitchOff)
        return k_Handled;
    m_ui32Arrow = m_ui32Combo = 0;
    ForEachLane(
        [this](CKQ4InGameDDRInterface& a_rLane)
        {
            a_rLane.Start(*this);
            a_rLane.SetTempo(k_fTempo);
        });
    return k_Handled;
}

void CKHkShowDance::OnDanceStart()
{
    m_bRunning = true;
    m_fUntilNext = k_fBeat;
}

void CKHkShowDance::Update(const CKTimer& a_rTimer)
{
    if (!m_bRunning)
        return;
    m_fUntilNext -= a_rTimer.FrameTime();
    if (m_fUntilNext <= 0.0f)
    {
        constexpr u8 k_aui8Steps[] = {0, 2, 3, 1, 1, 3, 2, 0, 3, 3, 0};
        m_fUntilNext += k_fBeat;
        const u8 ui8Step = k_aui8Steps[m_ui32Arrow++ % std::size(k_aui8Steps)];
        ForEachLane([=](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SpawnArrow(ui8Step); });
    }
    bool bDue = false;
    ForEachLane([&](const CKQ4InGameDDRInterface& a_rLane) { bDue |= a_rLane.GetOldestArrowTime() >= k_fTempo; });
    if (!bDue || m_bMissed)
        return;
    m_bMissed = ++m_ui32Combo % k_ui32Longest == 0;
    ForEachLane([this](CKQ4InGameDDRInterface& a_rLane) { Answer(a_rLane); });
}

// The arrow that is missed passes.
void CKHkShowDance::OnDanceEnd()
{
    m_bMissed = false;
    m_ui32Combo = 0;
    ForEachLane([](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SetScore(0); });
}

void CKHkShowDance::Answer(CKQ4InGameDDRInterface& a_rLane) const
{
    constexpr u32 k_ui32Missed = 4; // its rating
    if (m_bMissed)
        a_rLane.MarkMiss();
    else
        a_rLane.DropOldestArrow();
    a_rLane.SetScore(m_ui32Combo);
    if (m_pRatings)
        a_rLane.ShowRating(m_pRatings->GetText(m_bMissed ? k_ui32Missed : m_ui32Combo % k_ui32Missed));
}
