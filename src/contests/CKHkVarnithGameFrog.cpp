#include "contests/CKHkVarnithGameFrog.h"

#include "camera/CKCamera.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

static const CKClassDescriptor<CKHkVarnithGameFrog> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_FewerFrogs,
    k_Throws,
    k_Squibs,
    k_EmptyPools,
};
} // namespace

CKHkVarnithGameFrog::CKHkVarnithGameFrog() : CKClass(k_Balls)
{
    m_Heroes.m_bOwnMoves = true;
}

void CKHkVarnithGameFrog::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8FrogsInPlay, m_ui8BombsInPlay, m_ui8RefillCount);
    a_rIo.Unused<u8>();
    a_rIo.Fields(m_fFuseMin, m_fFuseMax, m_fBlinkThreshold, m_fBlinkRate, m_fBlinkRateStep, m_fDropHeight, m_fTimeLimit,
                 m_fSplashRise, m_fWaterLevel, m_fWaterDrop);
    a_rIo.Counted<u8>(m_apFrogs);
    a_rIo.Counted<u8>(m_apBombs);
    a_rIo.Unused<std::array<CKVector3, 2>>();
    a_rIo.Fields(m_Opponent.m_fNetHeight, m_aPools[1], m_aPools[0], m_SplashZone, m_Opponent.m_fPickHeight,
                 m_Opponent.m_aRows, m_Opponent.m_fBallWeight, m_Opponent.m_fDistanceWeight, m_Opponent.m_fTurnTime,
                 m_Opponent.m_fPickRange);
    a_rIo.Fields(m_View.m_pCamera, m_vTarget, m_fLowPercent, m_fHighPercent, m_vEye, m_vEyeWay, m_vTargetWay,
                 m_Lean.acceleration, m_Lean.deceleration, m_Lean.maximumSpeed, m_pSplashFx, m_pExplosionFx,
                 m_pSecondFx, m_Over, m_aOutcomes, m_Started, m_Voice.m_pLauncher, m_ui8CommentStep);
}

void CKHkVarnithGameFrog::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    std::erase(m_apFrogs, nullptr);
    std::erase(m_apBombs, nullptr);
    m_apBalls.assign(m_apFrogs.begin(), m_apFrogs.end());
    m_apBalls.insert(m_apBalls.end(), m_apBombs.begin(), m_apBombs.end());
}

// --- An attempt

void CKHkVarnithGameFrog::SetUp()
{
    m_bRunning = m_bWatched = false;
    m_Computer.End();
    m_Heroes.SetFree(false);
    HideBalls();
    ResetView();
    m_Heroes.ReturnToStart();
}

void CKHkVarnithGameFrog::Prepare()
{
    SetUp();
    m_bWatched = true;
    m_i32CommentMark = 0;
    m_aui32Balls = {};
    for (const u32 player : {0, 1})
    {
        Game().ShowPlayerScore(player, true);
        Game().SetPlayerScore(player, 0, false);
    }
    StartCountdown();
}

void CKHkVarnithGameFrog::Begin()
{
    m_bRunning = true;
    m_Started.Send(this);
    Game().StartEventTimer(m_fTimeLimit);
    FillPools();
    m_Heroes.SetFree(true);
    if (!PlaysAgainstComputer())
        return;
    const CKVector3 &vOther = m_aPools[0].m_vMiddle, &vOwn = m_aPools[1].m_vMiddle;
    m_Computer.Begin(*m_Heroes.Get(1), {&m_aPools[1], GetLevelWay(vOwn, vOther), FlattenXZ((vOwn + vOther) * 0.5f)},
                     m_apBalls, m_Opponent, GetRow(m_Opponent.m_aRows));
}

void CKHkVarnithGameFrog::Play(const CKContestTime& a_rTime)
{
    if (m_bRunning)
    {
        m_Computer.Update(a_rTime.m_fGame);
        CountThrows();
        CountBalls();
        CommentOnLead();
        for (CKHkCrapombeBall* pBomb : m_apBombs)
            if (pBomb->HasExploded())
                Explode(*pBomb);
    }
    if (m_bWatched)
        ShowView(a_rTime.m_fGame);
    HoldHeroesBack(true);
}

void CKHkVarnithGameFrog::TidyUp()
{
    m_bRunning = m_bWatched = false;
    m_Computer.End();
    HideBalls();
    HoldHeroesBack(false);
}

// They run and throw, and nothing else.
void CKHkVarnithGameFrog::HoldHeroesBack(bool a_bOn) const
{
    for (const u32 player : {0, 1})
        if (CKHeroAccess* pHero = m_Heroes.Get(player))
        {
            pHero->SetActionsDisabled(a_bOn);
            pHero->SetJumpsLocked(a_bOn);
        }
}

// --- Balls

void CKHkVarnithGameFrog::HideBalls()
{
    for (CKHkHeroBall* pBall : m_apBalls)
    {
        pBall->SetCarried(false);
        pBall->SetHidden(true);
    }
}

// Anywhere in a pool.
void CKHkVarnithGameFrog::Drop(CKHkHeroBall& a_rBall, u32 a_ui32Side) const
{
    const CKBallPool& rPool = m_aPools[a_ui32Side];
    const CKVector3 vPoint = {rPool.m_vMiddle.x + (rPool.m_vHalf.x - a_rBall.m_fLiveRadius) * RandSpread(),
                              m_fDropHeight,
                              rPool.m_vMiddle.z + (rPool.m_vHalf.z - a_rBall.m_fLiveRadius) * RandSpread()};
    a_rBall.Respawn(&vPoint);
    if (a_rBall.m_pNode)
        a_rBall.m_pNode->RotateInPlace(k_vWorldUp, RandFraction() * 360.0f);
}

void CKHkVarnithGameFrog::DropBomb(CKHkCrapombeBall& a_rBomb, u32 a_ui32Side) const
{
    a_rBomb.m_fFuseTime = std::lerp(m_fFuseMin, m_fFuseMax, RandFraction());
    a_rBomb.m_fBlinkThreshold = m_fBlinkThreshold;
    a_rBomb.SetBlinkRate(m_fBlinkRate, m_fBlinkRateStep);
    Drop(a_rBomb, a_ui32Side);
}

// Equally many for both, squibs included.
void CKHkVarnithGameFrog::FillPools()
{
    const std::size_t bombs = std::min<std::size_t>(m_ui8BombsInPlay, m_apBombs.size());
    const std::size_t frogs = std::min<std::size_t>(m_ui8FrogsInPlay, m_apFrogs.size());
    const std::size_t half = (bombs + frogs) / 2;
    std::size_t there = 0; // in the second player's pool
    for (std::size_t i = 0; i < bombs; ++i)
    {
        const u32 side = RandChance(0.5f) ? 1 : 0;
        there += side;
        DropBomb(*m_apBombs[i], side);
    }
    for (std::size_t i = 0; i < frogs; ++i)
        Drop(*m_apFrogs[i], there < half ? (++there, 1) : 0);
    m_aui32Balls = {u32(bombs + frogs - there), u32(there)};
}

// Over the net, from one pool into the other.
void CKHkVarnithGameFrog::CountThrows()
{
    for (const CKHkHeroBall* pBall : m_apBalls)
        for (const u32 player : {0, 1})
            if (pBall->IsInPlay() && m_aPools[player].Contains(pBall->GetLastPosition()) &&
                m_aPools[1 - player].Contains(pBall->GetPosition()))
                ++m_Results.At(player, k_Throws);
}

void CKHkVarnithGameFrog::CountBalls()
{
    const std::array<u32, 2> aui32Before = m_aui32Balls;
    m_aui32Balls = {};
    for (const CKHkHeroBall* pBall : m_apBalls)
        if (pBall->IsInPlay())
        {
            ++m_aui32Balls[GetSide(pBall->GetPosition())];
            Splash(*pBall);
        }
    for (const u32 player : {0, 1}) // everybody has what lies in the other's pool
        Game().SetPlayerScore(player, m_aui32Balls[1 - player], false);
    for (const u32 player : {0, 1})
        if (m_aui32Balls[player] == 0)
        {
            if (aui32Before[player] > 0)
                ++m_Results.At(player, k_EmptyPools);
            return Refill(player);
        }
}

void CKHkVarnithGameFrog::Refill(u32 a_ui32Side)
{
    for (u32 i = 0; i < m_ui8RefillCount; ++i)
        if (const auto frog = std::ranges::find(m_apFrogs, false, &CKHkHeroBall::IsInPlay); frog != m_apFrogs.end())
            Drop(**frog, a_ui32Side);
}

// It costs him in whose pool it has gone off, and goes on in the other one.
void CKHkVarnithGameFrog::Explode(CKHkCrapombeBall& a_rBomb)
{
    const CKVector3 vPoint = a_rBomb.GetExplosionPoint();
    CKVector3 vAbove = vPoint;
    if (vPoint.y - a_rBomb.m_fLiveRadius <= m_fWaterLevel)
        vAbove.y -= m_fWaterDrop;
    vAbove.y += m_fSplashRise;
    Blast(m_pExplosionFx, vPoint);
    Blast(m_pSecondFx, vAbove);
    const u32 side = GetSide(vPoint);
    --m_Results.At(side, k_Squibs);
    DropBomb(a_rBomb, 1 - side);
}

void CKHkVarnithGameFrog::Blast(CKExplosionFxData* a_pBlast, const CKVector3& a_vPoint)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pBlast = pEffects ? pEffects->Take<CKExplosionNodeFx>(a_pBlast, this) : nullptr;
    if (!pBlast)
        return;
    pBlast->SetPosition(a_vPoint, this);
    pBlast->SetVolumeOwner(this, this);
    pBlast->SetVolumeKind(VolumeKind::k_Thing, this);
    pBlast->SetVolumeMask(VolumeMask::k_Solid | 1, this);
    pBlast->Start(this);
    pBlast->Release(this);
}

// Where it hits what stands in or around the pools.
void CKHkVarnithGameFrog::Splash(const CKHkHeroBall& a_rBall)
{
    CKVector3 vPoint, vNormal;
    if (m_pSplashFx && a_rBall.GetContact(vPoint, vNormal) && m_SplashZone.Contains(vPoint))
        m_pSplashFx->StartBurst(vPoint, vNormal);
}

// --- Who is ahead

void CKHkVarnithGameFrog::CommentOnLead()
{
    const i32 lead = i32(m_aui32Balls[1]) - i32(m_aui32Balls[0]);
    const i32 change = lead - m_i32CommentMark;
    if (m_ui8CommentStep == 0 || std::abs(change) < m_ui8CommentStep)
        return;
    if (PlaysAgainstComputer())
        Comment(change >= 0);
    else
        m_Voice.Say(std::abs(lead) > std::abs(m_i32CommentMark) ? k_Ahead : k_Behind);
    m_i32CommentMark += change > 0 ? m_ui8CommentStep : -m_ui8CommentStep;
}

void CKHkVarnithGameFrog::Comment(bool a_bAhead)
{
    if (!Game().IsEventGame() && RandChance(0.5f))
        m_Voice.Say(a_bAhead ? k_StoryAhead : k_StoryBehind);
    else
        m_Voice.Say(a_bAhead ? k_Ahead : RandChance(0.5f) ? k_Behind : k_StillBehind);
}

// With equally many, whoever has more points.
void CKHkVarnithGameFrog::OnTimeUp()
{
    if (!std::exchange(m_bRunning, false))
        return;
    m_Over.Send(this);
    for (CKHkCrapombeBall* pBomb : m_apBombs)
        pBomb->Disarm();
    i32 ahead = i32(m_aui32Balls[1]) - i32(m_aui32Balls[0]);
    if (ahead != 0)
        ++m_Results.At(ahead > 0 ? 0 : 1, k_FewerFrogs);
    for (const u32 player : {0, 1})
        m_Results.At(player, k_Difficulty) = PlaysAgainstComputer() ? f32(m_ui8Difficulty) : 1.0f;
    if (ahead == 0)
        ahead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    m_aOutcomes[ahead == 0 ? 2 : ahead > 0 ? 1 : 0].Send(this);
    TellWinner(ahead >= 0 ? 0 : 1);
    if (PlaysAgainstComputer())
        Comment(ahead > 0);
    else
        m_Voice.Say(k_Ahead);
    m_Computer.End();
    m_Heroes.SetFree(false);
}

// --- The view leans towards the fuller pool

void CKHkVarnithGameFrog::ResetView()
{
    m_fShare = 0.5f;
    m_Lean.current = m_Lean.target = m_fLowPercent * 0.01f;
    m_Lean.velocity = 0.0f;
}

void CKHkVarnithGameFrog::ShowView(f32 a_fSeconds)
{
    constexpr f32 k_fLeast = 0.001f;
    const u32 balls = m_aui32Balls[0] + m_aui32Balls[1];
    const f32 share = balls > 0 ? f32(m_aui32Balls[0]) / f32(balls) : 0.5f;
    if (m_bRunning && balls > 0 && std::abs(m_fShare - share) - 1.0f / f32(balls) >= k_fLeast)
    {
        const f32 low = m_fLowPercent * 0.01f, high = m_fHighPercent * 0.01f;
        m_fShare = share <= low || share >= high ? share : share >= 0.5f ? high : low;
        m_Lean.target = 1.0f - m_fShare;
    }
    ApproachValueSmooth(m_Lean, a_fSeconds);
    m_View.Show(m_vEye - m_vEyeWay * m_Lean.current, m_vTarget - m_vTargetWay * m_Lean.current);
}
