#include "levelobjects/CKHkQ4DDR.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "audio/CKSoundList.h"
#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameDDRInterface.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInputBlock.h"
#include "input/CKSrvInput.h"
#include "levelobjects/CKHkTelepher.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CNode.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "script/CKSrvCinematic.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkQ4DDR> s_Descriptor;

// Who dances, to which music, and how well. What the floor looks like is in the other file.

void CKHkQ4DDR::Chart::TransferBody(CKBodyIo& a_rIo)
{
    u32 count = static_cast<u32>(m_afBeats.size());
    a_rIo.Fields(m_pTrack);
    a_rIo.Unused<CKBaseObject*>();
    a_rIo.Fields(m_pQuake, m_fLeadTime, count);
    a_rIo.Elements(m_aui8Directions, count);
    a_rIo.Elements(m_afBeats, count);
}

void CKHkQ4DDR::UnloadMecaData()
{
    m_aCharts.clear();
    m_aColours.clear();
    m_apPlayLists.clear();
}

void CKHkQ4DDR::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pFloor);
    a_rIo.Counted<u8>(m_apPlayLists);
    a_rIo.Counted<u8>(m_aColours);
    a_rIo.Fields(m_pVideo, m_ui8SegmentCount, m_vScale, m_avMarkers, m_fLaneLength);
    a_rIo.Unused<u32>();
    a_rIo.Counted<u8>(m_aCharts);
    a_rIo.Fields(m_pRatings, m_afRatingLimits, m_fHitVideoDelay, m_fMissVideoDelay, m_pSounds, m_apArrows);
}

i32 CKHkQ4DDR::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease: // somebody else wants him
        Stop();
        return k_Handled;
    case k_MsgSwitchOn:
    case k_MsgSwitchOff:
        m_bArmed = a_ui16Message == k_MsgSwitchOn;
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// --- Phases

void CKHkQ4DDR::OnLevelStart()
{
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->m_pDancePad = this;
    OnLevelRestart();
}

void CKHkQ4DDR::OnLevelRestart()
{
    m_bArmed = false;
    Stop();
}

void CKHkQ4DDR::Activate()
{
    Super::Activate();
    m_bArmed = false;
}

void CKHkQ4DDR::Deactivate()
{
    Super::Deactivate();
    m_bArmed = false;
    Stop();
    StopVideo(); // which may wait for the next dance
}

// --- Who dances

template <class Function>
void CKHkQ4DDR::ForBothLanes(Function a_Function)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (auto* pLeft = pGame ? pGame->GetHud<CKQ4InGameDDRLeftInterface>(Display::k_DanceLeft) : nullptr)
        a_Function(*pLeft);
    if (auto* pRight = pGame ? pGame->GetHud<CKQ4InGameDDRRightInterface>(Display::k_DanceRight) : nullptr)
        a_Function(*pRight);
}

CKQ4InGameDDRInterface* CKHkQ4DDR::GetLane() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return nullptr;
    if (m_bLeft)
        return pGame->GetHud<CKQ4InGameDDRLeftInterface>(Display::k_DanceLeft);
    return pGame->GetHud<CKQ4InGameDDRRightInterface>(Display::k_DanceRight);
}

bool CKHkQ4DDR::TakeDancer(CKHeroAccess& a_rDancer)
{
    if (a_rDancer.AttachToOwner(*this, CKHeroAccess::k_AttachAlways))
    {
        a_rDancer.SetMovementOwnerDriven(true);
        a_rDancer.SetTurningLocked(true);
        return true;
    }
    if (!IsA<CKHkTelepher>(a_rDancer.GetOwner())) // who rides may dance there
        return false;
    a_rDancer.SetJumpsLocked(true);
    return true;
}

void CKHkQ4DDR::Start()
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    CKSrvInput* pInput = Pages().m_pSrvInput;
    if (!pHeroes || !pInput || pHeroes->GetControlledHeroes().size() < 2 || m_apPlayLists.empty())
        return;
    const CKHeroAccess* pLeader = pHeroes->GetLeader();
    CKHeroAccess* pDancer = nullptr;
    for (CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (pHero != pLeader)
            pDancer = pHero;
    if (!pLeader || !pDancer || !TakeDancer(*pDancer))
        return;
    m_pDancer = pDancer;
    m_bLeft = pLeader->GetHeroIndex() == 1;
    m_ePhase = Phase::Starting;
    m_ui32Combo = 0;
    m_vMarkerOffset = {};
    m_i32Chart = -1;
    m_PlayList = static_cast<std::size_t>(RandInt()) * m_apPlayLists.size() >> 15;
    for (u32 i = 0; i < k_DirectionCount; ++i)
    {
        CKInputBlockSequential* pBlock = pInput->GetBlock(CKSrvInput::k_Dance + i);
        pBlock->SetPlayer(pDancer->GetControllingPlayer() == 0);
        pBlock->Activate();
        m_apSteps[i] = pBlock;
    }
    StartVideo();
    PlaceFloor();
    if (CKQ4InGameDDRInterface* pLane = GetLane())
        pLane->Start(*this);
}

void CKHkQ4DDR::Stop()
{
    if (m_ePhase == Phase::Idle)
        return;
    EndCombo();
    m_ePhase = Phase::Idle;
    StopVideo();
    if (CKHeroAccess* pDancer = std::exchange(m_pDancer, nullptr))
    {
        if (pDancer->GetOwner() == this)
            pDancer->DetachFromOwner();
        else
            pDancer->SetJumpsLocked(false);
    }
    if (Pages().m_pSrvMusic && m_PlayList < m_apPlayLists.size())
        Pages().m_pSrvMusic->ReleasePlayList(m_apPlayLists[m_PlayList]);
    ForBothLanes([](CKQ4InGameDDRInterface& a_rLane) { a_rLane.Stop(); });
    for (u32 i = 0; i < k_DirectionCount; ++i)
        if (std::exchange(m_apSteps[i], nullptr))
            Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Dance + i)->Deactivate();
}

// While nobody waits for a dance, the dancer leaves with a step aside.
bool CKHkQ4DDR::MayGoOn()
{
    constexpr u32 k_aSteps[] = {GameAction::k_Left, GameAction::k_Right, GameAction::k_Up, GameAction::k_Down};
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const auto* pGame = CKQ4GameManager::Get();
    if (!pHeroes || !pGame || !m_pDancer->IsControlled() || pHeroes->GetControlledHeroes().size() < 2)
    {
        m_bArmed = false;
        return false;
    }
    if (m_bArmed && pHeroes->GetLeader() != m_pDancer)
        return true;
    return std::ranges::none_of(
        k_aSteps, [&](u32 a_ui32Action)
        { return pGame->GetPlayerActionHeldTime(a_ui32Action, m_pDancer->GetControllingPlayer()) > 0.0f; });
}

// --- The music

void CKHkQ4DDR::OnDanceStart()
{
    m_ePhase = Phase::Running;
    RequestMusic(false);
}

void CKHkQ4DDR::RequestMusic(bool a_bAnother)
{
    CKSrvMusic* pMusic = Pages().m_pSrvMusic;
    if (!pMusic || m_apPlayLists.empty())
        return;
    if (a_bAnother)
    {
        pMusic->ReleasePlayList(m_apPlayLists[m_PlayList]);
        const std::size_t drawn = static_cast<std::size_t>(RandInt()) * m_apPlayLists.size() >> 15;
        m_PlayList = drawn != m_PlayList ? drawn : (drawn + 1) % m_apPlayLists.size();
    }
    pMusic->RequestPlayList(m_apPlayLists[m_PlayList], CKSrvMusic::k_CrossFade);
}

void CKHkQ4DDR::FollowMusic(f32 a_fSeconds)
{
    constexpr f32 k_fStartsAgain = 1.0f;
    const CKMusicPlayList* pList = Pages().m_pSrvMusic ? Pages().m_pSrvMusic->GetCurrentPlayList() : nullptr;
    const CKMusicTrack* pTrack = pList ? pList->GetCurrentTrack() : nullptr;
    const auto chart = std::ranges::find(m_aCharts, pTrack, &Chart::m_pTrack);
    if (!pTrack || chart == m_aCharts.end())
    {
        if (std::exchange(m_i32Chart, -1) >= 0)
            RequestMusic(true);
        return;
    }
    const f32 heard = pTrack->GetPlayTime();
    const i32 now = i32(chart - m_aCharts.begin());
    if (now == m_i32Chart && heard > m_fPlayTime - k_fStartsAgain)
        return KeepTime(heard, a_fSeconds);
    m_i32Chart = now;
    m_fPlayTime = heard;
    m_NextArrow = 0;
    ResetQuake();
    ForBothLanes([&](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SetTempo(chart->m_fLeadTime); });
}

// The play time comes in steps, and slow frames are cut short. The arrows are led after it without a jerk.
void CKHkQ4DDR::KeepTime(f32 a_fHeard, f32 a_fSeconds)
{
    constexpr f32 k_fTooFar = 0.1f, k_fRate = 5.0f;
    const f32 error = a_fHeard - m_fPlayTime - a_fSeconds;
    const f32 shift = std::abs(error) > k_fTooFar ? error : error * std::min(k_fRate * a_fSeconds, 1.0f);
    m_fPlayTime += a_fSeconds + shift;
    ForBothLanes([=](CKQ4InGameDDRInterface& a_rLane) { a_rLane.ShiftArrows(shift); });
}

// One a frame, and none that comes too late.
void CKHkQ4DDR::SendArrow()
{
    const Chart& rChart = m_aCharts[static_cast<std::size_t>(m_i32Chart)];
    const auto getAge = [&](std::size_t a_Arrow)
    { return a_Arrow < rChart.m_afBeats.size() ? m_fPlayTime - rChart.m_afBeats[a_Arrow] + rChart.m_fLeadTime : 0.0f; };
    const f32 age = getAge(m_NextArrow);
    if (age <= 0.0f)
        return;
    const std::size_t arrow = m_NextArrow++;
    if (getAge(m_NextArrow) <= 0.0f)
        ForBothLanes([&](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SpawnArrow(rChart.m_aui8Directions[arrow], age); });
}

// --- Steps

void CKHkQ4DDR::ReadSteps()
{
    const CKQ4InGameDDRInterface* pLane = GetLane();
    if (!pLane || pLane->GetOldestArrowTime() < 0.0f)
        return;
    bool bRight = false, bWrong = false;
    for (u8 i = 0; i < k_DirectionCount; ++i)
        if (m_apSteps[i] && m_apSteps[i]->HasSucceeded())
            (i == pLane->GetOldestArrowDirection() ? bRight : bWrong) = true;
    const f32 lead = m_aCharts[static_cast<std::size_t>(m_i32Chart)].m_fLeadTime;
    if (bWrong)
        return Rate(m_afRatingLimits.size());
    if (!bRight || lead <= 0.0f)
        return;
    const f32 error = std::abs(lead - pLane->GetOldestArrowTime()) / lead;
    const auto limit = std::ranges::find_if(m_afRatingLimits, [=](f32 a_fLimit) { return error <= a_fLimit; });
    Rate(static_cast<std::size_t>(limit - m_afRatingLimits.begin()));
}

void CKHkQ4DDR::Rate(std::size_t a_Rating)
{
    const bool bRight = a_Rating < m_afRatingLimits.size();
    const CKLocText* pText = m_pRatings ? m_pRatings->GetText(a_Rating) : nullptr;
    if (bRight)
        ++m_ui32Combo;
    else
        EndCombo();
    ForBothLanes(
        [=](CKQ4InGameDDRInterface& a_rLane)
        {
            a_rLane.ShowRating(pText);
            if (bRight)
                a_rLane.DropOldestArrow();
            else
                a_rLane.MarkMiss();
        });
    ShowScore();
    ShowStep(bRight);
    PlayListSound(m_pSounds, bRight ? k_RightSound : k_WrongSound);
}

void CKHkQ4DDR::OnDanceEnd()
{
    ShowStep(false);
    EndCombo();
    ShowScore();
    PlayListSound(m_pSounds, k_MissedSound);
}

void CKHkQ4DDR::ShowScore() const
{
    ForBothLanes([this](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SetScore(m_ui32Combo); });
}

// The longer the row, the more each of its steps is worth.
void CKHkQ4DDR::EndCombo()
{
    const f32 combo = static_cast<f32>(std::exchange(m_ui32Combo, 0));
    const u32 coins = static_cast<u32>(combo * std::sqrt(combo));
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (coins == 0 || !pGame)
        return;
    pGame->AddMoney(coins, 0);
    pGame->ShowCoinBurst(coins, m_vMarkerOffset);
}

void CKHkQ4DDR::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    if (m_ePhase == Phase::Idle)
    {
        if (m_bArmed)
            Start();
        return;
    }
    const bool bScene = Pages().m_pSrvCinematic && Pages().m_pSrvCinematic->HidesHud();
    if (m_ePhase == Phase::Running)
    {
        FollowMusic(a_rTimer.FrameTime());
        UpdateFloor(a_rTimer.FrameTime());
        if (m_i32Chart >= 0)
        {
            SendArrow();
            ReadSteps();
        }
    }
    if (!MayGoOn())
        return Stop();
    ShowFloor(!bScene);
    ForBothLanes([=](CKQ4InGameDDRInterface& a_rLane) { a_rLane.SetArrowsHidden(bScene); });
}
