#include "mechanisms/push/CKHkPushStackType1.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/push/CKPushColumn.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkPushStackType1> s_Descriptor;

namespace
{
enum Clip : u32
{
    k_Runs = 3, // on, back, to either side
    k_Stops = 7,
    k_Dazed = 11,
};
constexpr u32 k_ui32ChaseLine = 6, k_ui32OwnLine = 8;
} // namespace

void CKHkPushStackType1::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fFleeDistance, m_fFleeSpeed, m_fFleeAcceleration, m_fRestDuration, m_pFleeEffects);
}

void CKHkPushStackType1::Activate()
{
    Super::Activate();
    m_bCornered = false;
    m_fRestTime = 0.0f;
}

void CKHkPushStackType1::Deactivate()
{
    Super::Deactivate();
    StopListSound(m_pSounds, k_RestlessSound);
}

void CKHkPushStackType1::SetCornered(bool a_bCornered)
{
    m_fRestTime = 0.0f;
    if (std::exchange(m_bCornered, a_bCornered) && !a_bCornered)
        PlayListSound(m_pSounds, k_WakesSound);
}

// --- On the watch

u8 CKHkPushStackType1::StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        StopListSound(m_pSounds, k_RestlessSound);
    if (a_ePhase != CKStatePhase::Update || m_fStateTimer > 0.0f || m_pCarrier)
        return Super::StateIdle(a_pTimer, a_ePhase, a_ui8Other);
    if (m_bCornered && (m_fRestTime += a_pTimer->FrameTime()) > m_fRestDuration)
        SetCornered(false);
    m_bCornered ? StopListSound(m_pSounds, k_RestlessSound) : LoopListSound(m_pSounds, k_RestlessSound);
    if (m_bCornered || m_pBelow || m_pAbove || IsAwaited() || HasLostGround())
        return Super::StateIdle(a_pTimer, a_ePhase, a_ui8Other);
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Idle);
    return ChooseFlight() ? k_Slide : k_Idle;
}

// Away from the nearest hero: straight on, or else to the side that is free.
bool CKHkPushStackType1::ChooseFlight()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKHeroAccess* pNear = nullptr;
    for (const CKHeroAccess* pHero : pTeam ? pTeam->GetControlledHeroes() : std::span<CKHeroAccess* const>())
        if (const f32 distance = DistanceVector3(pHero->GetPosition(), GetFoot());
            distance <= m_fFleeDistance && (!pNear || distance < DistanceVector3(pNear->GetPosition(), GetFoot())))
            pNear = pHero;
    if (!pNear)
        return false;
    const CKVector3 vAway = GetFoot() - pNear->GetPosition();
    const CKVector3 vX = {std::copysign(1.0f, vAway.x), 0, 0}, vZ = {0, 0, std::copysign(1.0f, vAway.z)};
    const bool bAlongX = std::abs(vAway.x) > std::abs(vAway.z);
    const CKVector3 vFirst = bAlongX ? vX : vZ, vSecond = bAlongX ? vZ : vX;
    if (CanRun(vFirst, true) || CanRun(vSecond, false) || CanRun(-vSecond, true))
        return true;
    SetCornered(true);
    EndMove();
    return false;
}

// Over edges, too. Once it runs, nobody stops it.
bool CKHkPushStackType1::CanRun(const CKVector3& a_vWay, bool a_bMindsHeroes)
{
    constexpr f32 k_fEdge = 0.15f;
    m_Move = {.m_vWay = a_vWay};
    CKVector3& rvGoal = m_Move.m_vGoal = Snap(GetFoot() + a_vWay * CKPFCellGrid::GetCellSize());
    CKGroundHit hit;
    if (!FindGround(rvGoal, hit) || rvGoal.y >= GetFoot().y + GetTolerance() || (a_bMindsHeroes && IsHeroAt(rvGoal)) ||
        !IsWayFree(GetFoot(), rvGoal, 0.5f * m_fBlockHeight))
        return false;
    m_Move.m_bFalls = rvGoal.y < GetFoot().y - k_fEdge * m_fBlockHeight;
    CKHkPushStack* pOnto = m_pGroup->FindByMesh(hit.m_pMesh);
    m_Move.m_pOnto = m_Move.m_bFalls ? nullptr : pOnto;
    m_Move.m_pStone = pOnto ? nullptr : FindStone(rvGoal, hit);
    return pOnto ? CanStandOn(*pOnto) : m_Move.m_pStone ? !IsPressedByOther(*m_Move.m_pStone) : IsCellFree(rvGoal);
}

// --- On the run

u8 CKHkPushStackType1::StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
        SetCornered(false);
    return Super::StateReady(a_pTimer, a_ePhase, a_ui8Other);
}

// Whoever sends it off runs after it until it stops, and has to recover his breath.
u8 CKHkPushStackType1::StateSlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    UpdateOwnAnimation(a_pTimer, a_ePhase, k_Slide);
    if (a_ePhase == CKStatePhase::Enter)
        BeginRun();
    if (a_ePhase == CKStatePhase::Leave)
        StopListSound(m_pSounds, k_ScrapeSound);
    if (a_ePhase != CKStatePhase::Update)
        return k_Slide;
    if (m_bCornered)
        AnimateIdle(a_pTimer, a_ePhase);
    else if (!Run(a_pTimer->FrameTime()))
        return k_Fall;
    if (m_pHero)
        MoveHero(a_pTimer->FrameTime());
    if (!m_bCornered || (m_pHero && !PlaysHeroClip(GetGrabClip())))
        return k_Slide;
    if (m_pHero)
        m_aEvents[k_MovedEvent].Send(this);
    return m_pHero ? k_Ready : k_Idle;
}

// As it looks at the way: on, back, to either side.
u32 CKHkPushStackType1::GetQuarter() const
{
    const f32 turn = WrapAngleSigned(HeadingAngle(m_Move.m_vWay) - HeadingAngle(m_pNode->m_Frame.m_Modelling.at));
    const u32 quarter = u32(std::lround(std::abs(turn) / (0.5f * k_fPi)));
    return quarter == 0 ? 0 : quarter == 2 ? 1 : turn < 0.0f ? 2 : 3;
}

void CKHkPushStackType1::BeginRun()
{
    using Group = CKGrpPushStack;
    static constexpr u32 k_aui32ChaseClips[] = {1, 0, 3, 2}; // by side
    m_Profile = {m_fFleeSpeed, m_fFleeAcceleration, 0.0f};
    FadeToClip(k_Runs + GetQuarter(), false);
    HoldCells({GetFoot(), m_Move.m_vGoal});
    if (!m_pHero)
        return;
    m_aEvents[k_MoveEvent].Send(this);
    const bool bHeaves = m_pAbove && m_Move.m_eSide != k_Back;
    if (!bHeaves && m_Move.m_eSide != k_Back)
        Speak(*m_pHero, k_ui32ChaseLine);
    Speak(*m_pHero, 0);
    m_Reach.Start(*m_pHero);
    PlayHeroClip(bHeaves ? u32(Group::k_HeaveClip) + m_Move.m_eSide
                         : Group::k_ChaseClip + k_aui32ChaseClips[m_Move.m_eSide]);
}

// False: it is over an edge.
bool CKHkPushStackType1::Run(f32 a_fSeconds)
{
    const f32 before = m_Profile.current;
    f32 left = 0.5f * (before + ApproachValue(m_Profile, a_fSeconds)) * a_fSeconds;
    Scrape(m_fFleeSpeed > 0.0f ? m_Profile.current / m_fFleeSpeed : 0.0f);
    CKMatrix place = m_pNode->m_Frame.m_Modelling;
    while (left > 0.0f)
    {
        const CKVector3 vGoal = {m_Move.m_vGoal.x, m_Move.m_bFalls ? GetFoot().y : m_Move.m_vGoal.y, m_Move.m_vGoal.z};
        const f32 distance = DistanceVector3(vGoal, GetFoot());
        const f32 step = std::min(left, distance);
        left -= step;
        SetMatrixPosition(place, MoveTowards(GetFoot(), vGoal, step));
        PlaceNode(place);
        if (step < distance)
            break;
        const Move move = m_Move;
        DropLoad();
        StandOn(move.m_pOnto);
        m_pStone = move.m_pStone;
        if (!move.m_bFalls && CanRun(move.m_vWay, false))
        {
            HoldCells({GetFoot(), m_Move.m_vGoal});
            continue;
        }
        m_Move = {.m_vWay = move.m_vWay};
        EndRun(move.m_bFalls);
        return !move.m_bFalls;
    }
    return true;
}

void CKHkPushStackType1::EndRun(bool a_bFalls)
{
    SetCornered(true);
    StopListSound(m_pSounds, k_ScrapeSound);
    if (a_bFalls)
    {
        if (m_pHero)
            m_aEvents[k_MovedEvent].Send(this);
        return ReleaseHero();
    }
    CKVector3 vFoot = GetFoot();
    FindGround(vFoot, 0.5f * m_fBlockHeight, m_Support);
    PlaceUpright(m_pStone ? CKVector3{vFoot.x, m_pStone->m_pNode->GetWorldPosition().y, vFoot.z} : vFoot);
    PutHeroesAside();
    PlayListSound(m_pSounds, k_ThudSound);
    if (m_pImpactFx)
        m_pImpactFx->StartBurst(GetFoot());
    FadeToClip(k_Stops + GetQuarter(), false);
}

bool CKHkPushStackType1::PlaysHeroClip(u32 a_ui32Clip) const
{
    return m_pHero->GetAnimation() == m_pGroup->GetHeroClip(*m_pHero, a_ui32Clip);
}

// Whoever held it from the side swings round behind it. Whoever pulled it, or sent it off below a load, lets it run.
void CKHkPushStackType1::MoveHero(f32 a_fSeconds)
{
    using Group = CKGrpPushStack;
    SetMatrixPosition(m_RigPlace, GetFoot());
    SetRig(Group::k_RestRig, 0.0f);
    m_Reach.Advance(*m_pHero, GetHeroPlace(), a_fSeconds);
    for (const u32 side : {k_Ahead, k_ToX, k_FromX})
        if (PlaysHeroClip(Group::k_HeaveClip + side))
            a_fSeconds *= m_fRigAnimSpeed;
    const bool bEnds = m_pHero->IsAnimationEnding(a_fSeconds);
    if (PlaysHeroClip(Group::k_ChaseClip + 2) || PlaysHeroClip(Group::k_ChaseClip + 3))
    {
        if (bEnds || m_bCornered)
        {
            for (u8 side = 0; side < 4; ++side)
                m_ui8Side = GetAxis(side) == m_Move.m_vWay ? side : m_ui8Side;
            SetUpRig();
            return PlayHeroClip(Group::k_ChaseClip + 1);
        }
    }
    else if (PlaysHeroClip(Group::k_ChaseClip + 1))
    {
        if (m_bCornered)
            return PlayHeroClip(Group::k_RecoverClip);
    }
    else if (bEnds && PlaysHeroClip(Group::k_RecoverClip) && !WantsToLetGo())
        return PlayHeroClip(GetGrabClip());
    else if (bEnds)
    {
        m_aEvents[k_MovedEvent].Send(this);
        return ReleaseHero();
    }
    m_pHero->AdvanceOwnerAnimationTime(a_fSeconds);
}

u8 CKHkPushStackType1::StateTeamPush(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        SetCornered(true);
    return Super::StateTeamPush(a_pTimer, a_ePhase, a_ui8Other);
}

u8 CKHkPushStackType1::StateFall(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Leave)
        SetCornered(true);
    return Super::StateFall(a_pTimer, a_ePhase, a_ui8Other);
}

// --- Its looks

bool CKHkPushStackType1::IsAnimationBusy() const
{
    return Super::IsAnimationBusy() && !PlaysClip(k_Dazed);
}

// It pants until it runs again: once in each clip, at the latest when that ends.
void CKHkPushStackType1::AnimateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase)
{
    constexpr f32 k_fPants = 1.2f;
    if (!m_bCornered || a_ePhase != CKStatePhase::Update)
        return Super::AnimateIdle(a_pTimer, a_ePhase);
    GetNearestHeroDistanceSq(a_pTimer->FrameTime(), k_Dazed);
    const CKAnmKeyFrameController* pPlayer = m_AnimBlend.GetActiveController();
    bool bStops = false;
    for (u32 clip = k_Stops; clip < k_Dazed; ++clip)
        bStops = bStops || PlaysClip(clip);
    if (!pPlayer || PlaysClip(k_ui32StoodOnClip) || (bStops && !pPlayer->IsEnding(a_pTimer->FrameTime())))
        return;
    const u32 clip = m_pAbove ? 0 : u32(k_Dazed);
    if (!PlaysClip(clip))
    {
        m_fDazedTime = 0.0f;
        return FadeToClip(clip, false);
    }
    const f32 before = std::exchange(m_fDazedTime, std::fmod(pPlayer->m_fTime, std::max(pPlayer->GetDuration(), 0.1f)));
    if (clip != k_Dazed || before >= k_fPants || (m_fDazedTime < k_fPants && m_fDazedTime >= before))
        return;
    PlayListSound(m_pSounds, k_DazedSound);
    if (m_pFleeEffects)
        m_pFleeEffects->StartBurst(GetFoot());
    if (m_pSekensLauncher && m_pSekensLauncher->IsSekensIdle(k_ui32OwnLine))
        m_pSekensLauncher->PlaySekens(k_ui32OwnLine);
}
