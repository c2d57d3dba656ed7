#include "contests/CKHkHonours.h"

#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInputActions.h"
#include "render/CAnimationDictionary.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKHkHonours> s_Descriptor;

void CKHkHonours::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pContest, m_fContestsEnd, m_fSeconds, m_fSeriesSeconds, m_avPlaces, m_vFacing, m_vEye, m_vTarget,
                     m_Heroes.m_apClips, m_View.m_pCamera, m_apConfetti, m_pSounds, m_SeriesBegins, m_SeriesOver);
}

i32 CKHkHonours::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_HonourSeries:
        HonourSeries(a_rPayload.GetValue().m_ui32);
        return k_Handled;
    case k_MsgHeroRelease: // for something else than the contest
        EndSeries();
        if (m_pContest)
            m_pContest->OnLevelStop();
        GiveBack();
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkHonours::Deactivate()
{
    Super::Deactivate();
    GiveBack();
}

void CKHkHonours::GiveBack()
{
    m_bSeries = false;
    m_fTime = 0.0f;
    if (!std::exchange(m_bOn, false))
        return;
    m_View.GiveBack();
    m_Heroes.GiveBack();
    m_Heroes.CutClips();
}

void CKHkHonours::Update(const CKTimer& a_rTimer)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!a_rTimer.IsRunning() || !pGame)
        return;
    if (!m_pContest || !m_pContest->HasToldWinner() || !pGame->IsEventGame())
        return GiveBack();
    m_fTime += a_rTimer.FrameTime();
    if (!m_bOn && !m_bSeries && m_fTime < m_fContestsEnd)
        return;
    if (!m_bOn)
    {
        m_pContest->BeginHonours();
        m_Heroes.Call();
        m_bOn = m_Heroes.Take();
        if (m_bOn)
            LineUp(m_bSeries ? (m_ui32Winner == 0 ? 1 : -1) : m_pContest->GetLead());
    }
    for (const u32 player : {0, 1})
        m_Heroes.Advance(player, a_rTimer.FrameTime());
    if (m_bOn)
        ShowView();
    if (m_bSeries)
        Celebrate();
    else if (m_fTime >= m_fContestsEnd + m_fSeconds)
        m_pContest->EndHonours();
}

void CKHkHonours::LineUp(i32 a_i32Lead)
{
    const bool bAlone = !m_bSeries && m_pContest->IsForOne();
    for (const u32 player : {0, 1})
    {
        const CKVector3 vPlace = bAlone && player == 0 ? 0.5f * (m_avPlaces[0] + m_avPlaces[1]) : m_avPlaces[player];
        m_Heroes.Get(player)->PlaceAt(vPlace, m_vFacing); // whatever he was at
        m_Heroes.Place(player, vPlace, m_vFacing);
        m_Heroes.Play(player, (player == 0 ? a_i32Lead : -a_i32Lead) >= 0 ? k_Joy : k_Sorrow, 0.0f);
    }
    if (bAlone)
        m_Heroes.ShowOnly(0);
}

// --- After a series

void CKHkHonours::HonourSeries(u32 a_ui32Winner)
{
    m_bSeries = true;
    if (!m_pContest || !m_pContest->HasToldWinner())
        return EndSeries();
    m_ui32Winner = a_ui32Winner == 0 ? 0 : 1;
    m_ui32Confetti = 0;
    m_fTime = 0.0f;
    m_aButtons = {};
    m_pContest->BeginHonours();
    m_pContest->HideDisplays();
    m_SeriesBegins.Send(this);
    if (auto* pCentre = CKQ4GameManager::Get()->GetHud<CKQ4InGameVarnithCenter>(Display::k_EventCentre))
        pCentre->ShowSeriesWinner(m_ui32Winner);
    for (u32 sound = 0; sound < k_SoundCount; ++sound)
        PlayListSound(m_pSounds, sound);
    if (m_bOn)
        LineUp(m_ui32Winner == 0 ? 1 : -1);
}

// After a series it comes nearer to whoever has won that.
void CKHkHonours::ShowView()
{
    constexpr f32 k_fNearer = 0.3f, k_fSeconds = 3.0f;
    const f32 share = m_bSeries ? std::min(m_fTime / k_fSeconds, 1.0f) : 0.0f;
    const f32 eased = share * share * (3.0f - 2.0f * share);
    const CKVector3 vAside = (m_avPlaces[m_ui32Winner] - m_avPlaces[1 - m_ui32Winner]) * (0.5f * eased);
    m_View.Show(m_vEye + (m_vTarget - m_vEye) * (k_fNearer * eased) + vAside, m_vTarget + vAside, 0.0f, true);
}

void CKHkHonours::Celebrate()
{
    constexpr f32 k_fBetween = 0.45f, k_fAside = 0.6f, k_fAbove = 2.6f;
    if (m_fTime >= f32(m_ui32Confetti) * k_fBetween)
        if (CParticlesNodeFx* pConfetti = m_apConfetti[m_ui32Confetti++ % m_apConfetti.size()])
            pConfetti->StartBurst(m_avPlaces[m_ui32Winner] +
                                  CKVector3{k_fAside * RandSpread(), k_fAbove, k_fAside * RandSpread()});
    if (IsSeriesOver())
        EndSeries();
}

void CKHkHonours::EndSeries()
{
    if (!std::exchange(m_bSeries, false))
        return;
    if (m_pContest)
        m_pContest->EndHonours();
    m_SeriesOver.Send(this);
}

// Or somebody has seen enough.
bool CKHkHonours::IsSeriesOver()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    bool bOver = m_fTime >= m_fSeriesSeconds;
    for (u32 player = 0; player < rGame.GetPlayerCount(); ++player)
    {
        const bool bDown = rGame.GetPlayerActionState(GameAction::k_Jump, player) > 0 ||
                           rGame.GetPlayerActionState(GameAction::k_Hit, player) > 0;
        bOver |= m_aButtons[player].Hear(bDown) == CKContestButton::Grip::LetGo;
    }
    return bOver;
}
