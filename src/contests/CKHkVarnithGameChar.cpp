#include "contests/CKHkVarnithGameChar.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "contests/CKHkChar.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/manager/StoryTurns.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CViewManager.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkVarnithGameChar> s_Descriptor;

static constexpr f32 k_fSlowest = 0.05f; // or it would never end

void CKHkVarnithGameChar::CounterShot::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_avEyes, m_avTargets, m_fSeconds);
}

void CKHkVarnithGameChar::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vStart, m_vEye, m_vTarget, m_vPromptEye, m_vPromptTarget, m_aCounterShots, m_avWreckOffsets);
    a_rIo.Unused<std::array<CKVector3, 2>>();
    a_rIo.Fields(m_fWreckTime, m_avClosingEyes, m_avClosingTargets, m_fClosingTime, m_fSlowMotion, m_fScrollSpeed,
                 m_ui32LoopStart, m_ui32LoopEnd, m_fShortestPause, m_fLongestPause, m_ui8CentreChance,
                 m_ui8EdgeShiftChance, m_fCentreOffset, m_fCentreSpread, m_fSideOffset, m_fSideSpread,
                 m_fObstacleHalfWidth, m_fObjectLength, m_fBobHeight, m_fBobSpeed, m_fPromptSpeed, m_ui8ChipCount,
                 m_ui32ChipKind, m_fChipSpread, m_fLashLength, m_fLashTime, m_fBasketScale, m_fThrowSpeed,
                 m_fThrowHeight, m_fFallSpeed);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fRaceTime, m_fWreckMargin, m_fFadeRate, m_fBasketFadeRate, m_pCatchPoint, m_apChariots);
    u32 ui32Variants = static_cast<u32>(m_aSlots[0].m_apNodes.size());
    a_rIo.Fields(ui32Variants);
    for (Slot& rSlot : m_aSlots)
    {
        a_rIo.Elements(rSlot.m_apNodes, ui32Variants);
        a_rIo.Elements(rSlot.m_apMeshes, ui32Variants);
    }
    a_rIo.Counted<u32>(m_aui32Sequence);
    a_rIo.Counted<u32>(m_apObjects);
    a_rIo.Fields(m_apPromptClips, m_apPromptNodes, m_View.m_pCamera, m_pSlowMotionFx, m_apQuakes, m_pChips, m_apEffects,
                 m_apTrails, m_apExplosions, m_apIcons, m_pSounds, m_aEvents, m_Voice.m_pLauncher, m_afGaps);
}

void CKHkVarnithGameChar::AfterLoad(CKLoadContext a_eContext)
{
    constexpr CKColour k_aPaint[] = {{255, 128, 104, 255}, {128, 184, 255, 255}}; // of the carts
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    for (std::size_t i = 0; i < m_apIcons.size(); ++i)
        if (m_apIcons[i])
            m_apIcons[i]->m_Colour = k_aPaint[2 * i / m_apIcons.size()];
    m_aObjects.resize(m_apObjects.size());
    m_aui32Active.reserve(m_apObjects.size());
    if (IsComplete())
        std::ranges::copy(m_apChariots, m_Heroes.m_apOwners.begin());
}

i32 CKHkVarnithGameChar::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease: // they belong to the carts
        return k_NotHandled;
    case k_MsgRun:
    case k_MsgHoldOn:
        m_bRolling = a_ui16Message == k_MsgRun;
        return k_NotHandled; // whoever else listens may
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// --- From the start to the end

bool CKHkVarnithGameChar::IsComplete() const
{
    for (const u32 player : {0, 1})
    {
        const CKHkChar* pChariot = m_apChariots[player];
        if (!pChariot || pChariot->m_pRace != this || pChariot->m_ui8Player != player ||
            pChariot->m_pRival != m_apChariots[1 - player])
            return false;
    }
    return true;
}

void CKHkVarnithGameChar::SetUp()
{
    m_bWatched = false;
    m_bRolling = true;
    ResetRace();
}

void CKHkVarnithGameChar::Prepare()
{
    m_bWatched = true;
    ResetRace();
    HideHealth();
    Game().StopEventTimer();
    StartCountdown();
}

void CKHkVarnithGameChar::ResetRace()
{
    SetRaceState(Shot::Race);
    m_SlowMotion.End();
    m_bStopped = true;
    m_bEndDue = m_bTellDue = m_bClosed = m_bDriversChanged = false;
    m_fTime = m_fStart = m_fLastSpawn = 0.0f;
    m_i32Comment = -1;
    m_Eye = {.target = m_vEye, .current = m_vEye};
    m_Target = {.target = m_vTarget, .current = m_vTarget};
    for (const u32 player : {0, 1})
    {
        m_Results.BeginAttempt(player);
        m_Results.At(player, k_Difficulty) = m_Heroes.AreForTwo() ? 1.0f : f32(m_ui8Difficulty);
    }
    ResetTrack();
    ClearObjects(true);
    ClearPrompts();
    for (const auto& [sound, prompt] : {std::pair{k_WhipWhirls, k_Whip}, std::pair{k_MissileFalls, k_Missile}})
        if (CKSound* pSound = GetListItem(m_pSounds, sound))
        {
            pSound->AttachToNode(m_apPromptNodes[prompt]);
            pSound->SetLoop(true);
        }
    if (!IsComplete())
        return;
    for (const u32 player : {0, 1})
    {
        m_apChariots[player]->SetDriven(player == 1 && !m_Heroes.AreForTwo());
        m_apChariots[player]->Reset(SeatDriver(player));
    }
}

u8 CKHkVarnithGameChar::SeatDriver(u32 a_ui32Player)
{
    const CKHeroAccess* pHero = m_Heroes.Get(a_ui32Player);
    const u8 ui8Hero = pHero ? u8(pHero->GetHeroIndex() % m_Heroes.m_apClips.size()) : u8(a_ui32Player);
    m_Heroes.m_apClips[ui8Hero] = m_apChariots[a_ui32Player]->m_apClips[ui8Hero];
    return ui8Hero;
}

// Of two friends in the story, each drives half of the way.
void CKHkVarnithGameChar::ChangeDrivers()
{
    if (m_bStopped || m_bDriversChanged || m_fTime - m_fStart < 0.5f * m_fRaceTime || !StoryTurns::Get(Game()) ||
        !std::ranges::all_of(m_apChariots, &CKHkChar::MayChangeDriver))
        return;
    m_bDriversChanged = true;
    PassTurn();
    Game().ShowNotice(GameText::YourTurn, StoryTurns::Describe(Game()));
    for (const u32 player : {0, 1})
    {
        SeatDriver(player);
        m_apChariots[player]->Reseat();
    }
}

void CKHkVarnithGameChar::Begin()
{
    m_fStart = m_fTime;
    m_fLastSpawn = m_fTime - m_fLongestPause; // so the first thing comes at once
    m_bStopped = false;
    for (const u32 player : {0, 1})
    {
        if (IsComplete())
            m_apChariots[player]->Start();
        ShowHealthGauge(player, 1.0f);
    }
    Game().StartEventTimer(m_fRaceTime);
    m_aEvents[k_Started].Send(this);
}

void CKHkVarnithGameChar::TidyUp()
{
    ClearPrompts();
    if (HasToldWinner()) // who is honoured now, without his cart
        HideHealth();
    if (CKFxBase* pEffect = std::exchange(m_pHeldFx, nullptr))
        pEffect->ReleaseAndStop(this);
    m_eShot = Shot::Race;
    m_bStopped = true;
    for (CKHkChar* pChariot : m_apChariots)
        if (pChariot)
            pChariot->TidyUp();
}

void CKHkVarnithGameChar::Play(const CKContestTime& a_rTime)
{
    m_fTime += a_rTime.m_fGame;
    m_fShotTime += a_rTime.m_fGame;
    if (IsComplete())
    {
        ChangeDrivers();
        for (CKHkChar* pChariot : m_apChariots)
            pChariot->Play(a_rTime);
    }
    if (!m_bStopped)
        CommentGap();
    if (std::exchange(m_bEndDue, false) && !m_bStopped)
        EndNow();
    if (std::exchange(m_bTellDue, false))
        TellResult();
    if (!m_bRolling)
        return;
    Scroll(a_rTime.m_fGame);
    UpdateObjects(a_rTime);
    if (m_bWatched)
        ShowView(a_rTime);
    AnimatePrompts(a_rTime.m_fGame);
}

// Only how far one is ahead by now, and each of these once.
void CKHkVarnithGameChar::CommentGap()
{
    if (!IsComplete() || Game().IsEventGame() || m_eShot >= Shot::Wreck || !m_Voice.IsSilent())
        return;
    const f32 gap = m_apChariots[0]->GetHealth() - m_apChariots[1]->GetHealth();
    i32 i32Comment = -1;
    for (i32 i = 0; i < i32(m_afGaps.size()); ++i)
        if (std::abs(gap) > m_afGaps[i])
            i32Comment = gap >= 0.0f ? k_CommentCount - 1 - i : i;
    if (i32Comment < 0 || i32Comment == m_i32Comment)
        return;
    m_i32Comment = i32Comment;
    m_Voice.Say(u8(i32Comment));
}

void CKHkVarnithGameChar::EndRace(u32 a_ui32Side, u32 a_ui32Wrecked)
{
    m_bEndDue = true;
    m_ui32EndSide = a_ui32Side;
    m_ui32Wrecked = a_ui32Wrecked;
}

void CKHkVarnithGameChar::EndNow()
{
    constexpr u32 k_ui32Run = 5; // pieces before the loop's end
    m_bStopped = true;
    const f32 left = Game().StopEventTimer();
    std::array<f32, 2> afHealths = {};
    for (const u32 player : {0, 1})
        afHealths[player] = IsComplete() ? m_apChariots[player]->GetHealth() : 0.0f;
    m_aEvents[k_Over].Send(this);
    for (const u32 player : {0, 1})
    {
        const bool bWins = afHealths[player] > afHealths[1 - player];
        m_Results.At(player, k_SecondsLeft) = afHealths[player] > 0.0f ? std::max(left, 0.0f) : 0.0f;
        m_Results.At(player, k_HasWon) = bWins ? 1.0f : 0.0f;
        m_Results.At(player, k_Health) = afHealths[player];
        if (!bWins)
            continue;
        m_aEvents[k_FirstWins + player].Send(this);
        m_apChariots[player]->Finish();
    }
    if (IsComplete())
        for (CKHkChar* pChariot : m_apChariots)
            pChariot->Stop();
    ClearObjects(false);
    ClearPrompts();
    m_ui32Position = std::max(m_ui32LoopEnd, k_ui32Run) - k_ui32Run;
    if (afHealths[0] == afHealths[1])
    {
        m_aEvents[k_Draw].Send(this);
        m_bTellDue = true;
    }
    else if (std::min(afHealths[0], afHealths[1]) <= 0.0f)
    {
        SetRaceState(Shot::Wreck, m_ui32EndSide);
        m_Voice.Stop();
    }
    else
    {
        const u32 loser = afHealths[0] < afHealths[1] ? 0 : 1;
        const bool bUpX = m_apChariots[loser]->GetPoint().x > m_apChariots[1 - loser]->GetPoint().x;
        SetRaceState(Shot::Closing, bUpX ? 0 : 1); // as after a wreck
    }
}

// Nobody need see the rest of it.
void CKHkVarnithGameChar::Conclude()
{
    if (m_eShot >= Shot::Wreck || m_bTellDue)
        TellResult();
}

void CKHkVarnithGameChar::TellResult()
{
    TellWinner(m_Results.At(0, k_Health) < m_Results.At(1, k_Health) ? 1 : 0);
}

// --- What the carts make seen and heard

void CKHkVarnithGameChar::ShowRaceEffect(u32 a_ui32Effect, const CKVector3& a_vPoint, bool a_bOnScreen)
{
    CParticlesNodeFx* pEffect = a_ui32Effect < m_apEffects.size() ? m_apEffects[a_ui32Effect] : nullptr;
    if (!pEffect)
        return;
    CKVector3 vPoint = a_vPoint;
    if (a_bOnScreen)
    {
        CKVector2 vScreen;
        if (!Pages().m_pViewManager || !Pages().m_pViewManager->ProjectToScreen(a_vPoint, vScreen, false))
            return;
        vPoint = {vScreen.x, vScreen.y, 1.0f};
    }
    pEffect->StartBurst(vPoint);
}

void CKHkVarnithGameChar::StartRaceExplosion(Blast a_eBlast, const CKVector3& a_vPoint)
{
    auto* pExplosion =
        Pages().m_pSrvFx ? Pages().m_pSrvFx->Take<CKExplosionNodeFx>(m_apExplosions[a_eBlast], this) : nullptr;
    if (!pExplosion)
        return;
    pExplosion->SetPosition(a_vPoint, this);
    pExplosion->Start(this);
    pExplosion->Release(this);
}

void CKHkVarnithGameChar::PlaceRaceTrail(u32 a_ui32Trail, const CKVector3& a_vPoint)
{
    CKSparkFxData* pTrail = a_ui32Trail < m_apTrails.size() ? m_apTrails[a_ui32Trail] : nullptr;
    if (!pTrail || !Pages().m_pSrvFx)
        return;
    pTrail->m_Placement = CKMatrix();
    SetMatrixPosition(pTrail->m_Placement, a_vPoint);
    Pages().m_pSrvFx->AcquireEffect(pTrail, this);
}

void CKHkVarnithGameChar::PlayRaceSound(u32 a_ui32Sound, const CKVector3& a_vPoint) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
        pSound->SetPosition(a_vPoint);
    PlayListSound(m_pSounds, a_ui32Sound);
}

void CKHkVarnithGameChar::SetRaceSoundPlaying(u32 a_ui32Sound, bool a_bOn) const
{
    a_bOn ? LoopListSound(m_pSounds, a_ui32Sound) : StopListSound(m_pSounds, a_ui32Sound);
}

void CKHkVarnithGameChar::Shake(Quake a_eQuake) const
{
    if (m_apQuakes[a_eQuake])
        m_apQuakes[a_eQuake]->Launch();
}

void CKHkVarnithGameChar::HideHealth() const
{
    for (const u32 player : {0, 1})
        Game().HidePlayerGauges(2 + player);
}

void CKHkVarnithGameChar::ShowHealthGauge(u32 a_ui32Player, f32 a_fShare) const
{
    Game().ShowPlayerGauges(2 + a_ui32Player, a_fShare, 1.0f);
}

// --- The view

void CKHkVarnithGameChar::SetRaceState(Shot a_eShot, u32 a_ui32Side)
{
    if (a_eShot == m_eShot)
        return;
    m_eShot = a_eShot;
    m_ui32ShotSide = a_ui32Side;
    m_fShotTime = 0.0f;
    if (a_eShot == Shot::Counter || a_eShot == Shot::Wreck)
    {
        m_SlowMotion.Begin(std::max(m_fSlowMotion, k_fSlowest));
        if (a_eShot == Shot::Wreck)
            return;
        m_pHeldFx = m_pSlowMotionFx && Pages().m_pSrvFx ? Pages().m_pSrvFx->Take(m_pSlowMotionFx, this) : nullptr;
        PlayRaceSound(k_SlowMotionBegins, m_vEye);
        return;
    }
    if (CKFxBase* pEffect = std::exchange(m_pHeldFx, nullptr))
        pEffect->ReleaseAndStop(this);
    m_SlowMotion.End();
    if (a_eShot == Shot::Prompt)
    {
        constexpr f32 k_fSpeed = 1.0f;
        m_Eye = {m_vPromptEye, m_Eye.current, k_fSpeed};
        m_Target = {m_vPromptTarget, m_Target.current, k_fSpeed};
    }
}

void CKHkVarnithGameChar::CounterBegins(u32 a_ui32Side)
{
    SetRaceState(Shot::Counter, a_ui32Side);
    m_aEvents[k_Countered].Send(this);
}

bool CKHkVarnithGameChar::IsInSecondCounterShot() const
{
    const f32 first = m_aCounterShots[0].m_fSeconds;
    return m_eShot == Shot::Counter && m_fShotTime > first && m_fShotTime < first + m_aCounterShots[1].m_fSeconds;
}

f32 CKHkVarnithGameChar::GetCartsMiddle() const
{
    return 0.5f * (m_apChariots[0]->GetCartPoint().x + m_apChariots[1]->GetCartPoint().x);
}

void CKHkVarnithGameChar::ShowView(const CKContestTime& a_rTime)
{
    switch (m_eShot)
    {
    case Shot::Race:
        m_Eye.current = m_vEye;
        m_Target.current = m_vTarget;
        break;
    case Shot::Prompt:
        m_Eye.Advance(a_rTime.m_fGame);
        m_Target.Advance(a_rTime.m_fGame);
        break;
    case Shot::Counter:
        return ShowCounter();
    case Shot::Wreck:
        return ShowWreck();
    case Shot::Closing:
        m_View.Show(m_avClosingEyes[m_ui32ShotSide], m_avClosingTargets[m_ui32ShotSide], 0.0f, true);
        if (m_fShotTime > m_fClosingTime && !std::exchange(m_bClosed, true))
            m_bTellDue = true;
        return;
    }
    m_View.Show(m_Eye.current, m_Target.current);
}

void CKHkVarnithGameChar::ShowCounter()
{
    f32 end = 0.0f;
    for (const CounterShot& rShot : m_aCounterShots)
    {
        end += rShot.m_fSeconds;
        if (m_fShotTime >= end)
            continue;
        CKVector3 vEye = rShot.m_avEyes[m_ui32ShotSide];
        vEye.x += GetCartsMiddle();
        return m_View.Show(vEye, rShot.m_avTargets[m_ui32ShotSide]);
    }
    SetRaceState(Shot::Race);
}

void CKHkVarnithGameChar::ShowWreck()
{
    constexpr f32 k_fBefore = 0.1f; // seconds
    if (m_fShotTime < k_fBefore)
        return m_View.Stay();
    const CKVector3 vWreck = m_apChariots[m_ui32Wrecked]->GetCartPoint();
    CKVector3 vEye = m_avWreckOffsets[m_ui32ShotSide];
    if (std::abs(vWreck.x + vEye.x - m_vStart.x) >= k_fHalfTrack)
        vEye.x = m_avWreckOffsets[1 - m_ui32ShotSide].x;
    vEye.x += vWreck.x;
    m_View.Show(vEye, m_apChariots[m_ui32Wrecked]->GetDriverPoint());
    if (m_fShotTime >= m_fWreckTime)
        SetRaceState(Shot::Closing, 1 - m_ui32EndSide);
}
