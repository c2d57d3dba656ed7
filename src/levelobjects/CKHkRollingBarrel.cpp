#include "levelobjects/CKHkRollingBarrel.h"

#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/shadow/CKSrvShadow.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/CKRollingBarrelPool.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKFlaggedPath.h"
#include "render/CNode.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <cmath>

static const CKClassDescriptor<CKHkRollingBarrel> s_Descriptor;

constexpr f32 k_fStep = 0.01f;
constexpr CKVector3 k_vAxle = {1.0f, 0.0f, 0.0f};

void CKHkRollingBarrel::Unload()
{
    Super::Unload();
    m_aSpawnTimes.clear();
    m_apActive.clear();
}

void CKHkRollingBarrel::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSaved, m_pPool, m_pTrack, m_EndEvents, m_fPeriod);
    a_rIo.Counted<u32>(m_aSpawnTimes);
    a_rIo.Fields(m_fMinSpeed, m_fMaxSpeed, m_fUphillDecel, m_fAccel);
}

void CKHkRollingBarrel::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
    if (m_pSaved && !IsA<CKHkRollingBarrel>(m_pSaved)) // they might name each other
        m_pSaved->RegisterForSave(a_eSave);
}

i32 CKHkRollingBarrel::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgStartLaunching:
        SetFlags(k_Launches, true);
        m_fClock = 0.0f;
        return k_Handled;
    case k_MsgStopLaunching:
        SetFlags(k_Launches, false);
        return k_Handled;
    case k_MsgLaunch:
        Launch();
        return k_Handled;
    case k_MsgRemoveAll:
        RemoveAll();
        return k_Handled;
    case k_MsgGetHit:
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>(); pHit && m_pPool)
        {
            pHit->m_fSpeed = m_pPool->m_fHitSpeed;
            pHit->m_fVerticalSpeed = m_pPool->m_fHitVerticalSpeed;
            pHit->m_fBrakeFactor = m_pPool->m_fHitBrakeFactor;
            pHit->m_ui8Damage = m_pPool->m_ui8Damage;
            if (pHit->m_pVolume)
                pHit->m_vSource = pHit->m_pVolume->GetWorldPosition();
            return k_Handled;
        }
        break;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

// --- Its level and its sector

void CKHkRollingBarrel::Notify(u32)
{
    SetFlags(k_Launches, m_ui32Flags & k_LaunchesAtStart);
}

i32 CKHkRollingBarrel::ApplyState(const CKStateRecord& a_rState)
{
    if (Super::ApplyState(a_rState) != 0)
        return 1;
    if (a_rState.m_ui32Kind != k_ui32LaunchState)
        return 0;
    SetFlags(k_Launches, a_rState.m_ui32Value != 0);
    return 1;
}

void CKHkRollingBarrel::OnLevelStart()
{
    OnLevelRestart();
    m_fStepCarry = 0.0f;
    if (m_pPool)
        m_apActive.reserve(m_pPool->m_aBarrels.size());
}

void CKHkRollingBarrel::OnLevelRestart()
{
    RemoveAll();
    m_fClock = 0.0f;
}

void CKHkRollingBarrel::Activate()
{
    Super::Activate();
    m_fClock = 0.0f;
}

void CKHkRollingBarrel::Deactivate()
{
    Super::Deactivate();
    RemoveAll();
}

void CKHkRollingBarrel::RemoveAll()
{
    for (CKRollingBarrel* pBarrel : m_apActive)
        PutAway(*pBarrel);
    m_apActive.clear();
}

void CKHkRollingBarrel::PutAway(CKRollingBarrel& a_rBarrel) const
{
    a_rBarrel.m_pSpinning->SetHidden(true);
    Pages().m_pSrvCollision->DisableTargetVolume(a_rBarrel.m_pVolume);
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(a_rBarrel.m_Shadow);
    StopListSound(a_rBarrel.m_pSounds, CKRollingBarrelPool::k_RollSound);
    CKRollingBarrelPool::GiveBack(a_rBarrel);
}

// --- Frame by frame

void CKHkRollingBarrel::Update(const CKTimer& a_rTimer)
{
    if (!m_pTrack || !m_pPool || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    if (m_pPool->m_bExplodeOnContact)
        FeelContacts();
    if (m_ui32Flags & k_Launches)
        FollowTimetable(seconds);
    const u32 steps = TakeSteps(seconds);
    for (std::size_t i = m_apActive.size(); i-- > 0;)
    {
        CKRollingBarrel& rBarrel = *m_apActive[i];
        const bool bRolls = Advance(rBarrel, seconds, steps);
        Place(rBarrel, seconds);
        if (bRolls)
            continue;
        Remove(i);
        m_EndEvents.Send(this);
    }
}

void CKHkRollingBarrel::FollowTimetable(f32 a_fSeconds)
{
    if (!(m_fPeriod > 0.0f))
        return;
    const f32 before = m_fClock;
    m_fClock += a_fSeconds;
    const bool bAnew = m_fClock > m_fPeriod;
    if (bAnew)
        m_fClock = std::fmod(m_fClock, m_fPeriod);
    for (const f32 time : m_aSpawnTimes)
        if (bAnew ? time > before || time < m_fClock : time > before && time < m_fClock)
            Launch();
}

void CKHkRollingBarrel::Launch()
{
    CKRollingBarrel* pBarrel = m_pTrack && m_pPool ? m_pPool->TakeBarrel() : nullptr;
    if (!pBarrel)
        return;
    pBarrel->m_fDistance = pBarrel->m_fShown = pBarrel->m_fSquashTime = 0.0f;
    pBarrel->m_fSpeed = m_fMinSpeed;
    pBarrel->m_vTangent = k_vWorldUp;
    CKVector3 vStart, vWay;
    m_pTrack->EvaluateQuiet(vStart, 0.0f, &vWay);
    pBarrel->m_vHeading = FlattenXZ(vWay);
    if (NormalizeVector3(pBarrel->m_vHeading) == 0.0f)
        pBarrel->m_vHeading = {0, 0, 1};
    pBarrel->m_pBody->SetPosition(vStart);
    pBarrel->m_pSpinning->SetHidden(false);
    pBarrel->m_pSpinning->RotateInPlace(k_vAxle, RandFraction() * 360.0f);
    if (pBarrel->m_pVolume)
        pBarrel->m_pVolume->m_pOwner = this;
    Pages().m_pSrvCollision->EnableTargetVolume(pBarrel->m_pVolume);
    pBarrel->m_Shadow = {};
    pBarrel->m_Shadow.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->AddCaster(m_pPool->m_pShadow, pBarrel->m_pSpinning, pBarrel->m_Shadow);
    AttachSoundsToNode(pBarrel->m_pSounds, pBarrel->m_pSpinning);
    if (m_pPool->m_bRollSound)
        LoopListSound(pBarrel->m_pSounds, CKRollingBarrelPool::k_RollSound);
    m_apActive.push_back(pBarrel);
}

void CKHkRollingBarrel::FeelContacts()
{
    const auto isBroken = [](const CKRollingBarrel& a_rBarrel)
    {
        for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(a_rBarrel.m_pVolume))
            if (pContact->IsActive() &&
                pContact->GetOther(a_rBarrel.m_pVolume)->m_ui16VolumeMask & VolumeMask::k_BreaksBarrels)
                return true;
        return false;
    };
    for (std::size_t i = m_apActive.size(); i-- > 0;)
        if (m_apActive[i]->m_pVolume && isBroken(*m_apActive[i]))
            Remove(i);
}

void CKHkRollingBarrel::Remove(std::size_t a_Index)
{
    CKRollingBarrel& rBarrel = *m_apActive[a_Index];
    m_apActive[a_Index] = m_apActive.back();
    m_apActive.pop_back();
    if (m_pPool->m_bExplodeOnContact)
        Explode(rBarrel);
    PutAway(rBarrel);
}

void CKHkRollingBarrel::Explode(const CKRollingBarrel& a_rBarrel)
{
    CKExplosionNodeFx* pBlast =
        Pages().m_pSrvFx ? Pages().m_pSrvFx->Take<CKExplosionNodeFx>(m_pPool->m_pExplosionData, this) : nullptr;
    if (!pBlast)
        return;
    pBlast->SetPosition(a_rBarrel.m_pBody->GetPosition() + k_vWorldUp * m_pPool->m_fRadius, this);
    pBlast->SetVolumeOwner(this, this);
    pBlast->SetVolumeKind(VolumeKind::k_Thing, this);
    pBlast->SetVolumeMask(VolumeMask::k_HurtsHeroes | VolumeMask::k_Shoves | VolumeMask::k_Presses, this);
    pBlast->Start(this);
    pBlast->Release(this);
}

// --- A barrel

u32 CKHkRollingBarrel::TakeSteps(f32 a_fSeconds)
{
    if (!(m_ui32Flags & k_BySteps))
        return 0;
    m_fStepCarry += a_fSeconds;
    u32 steps = 0;
    for (; m_fStepCarry > k_fStep; m_fStepCarry -= k_fStep)
        ++steps;
    return steps;
}

bool CKHkRollingBarrel::Advance(CKRollingBarrel& a_rBarrel, f32 a_fSeconds, u32 a_ui32Steps) const
{
    constexpr f32 k_fPerStep = 0.0001f;
    const auto limit = [this](f32 a_fSpeed) { return std::max(std::min(a_fSpeed, m_fMaxSpeed), m_fMinSpeed); };
    f32& rfSpeed = a_rBarrel.m_fSpeed;
    const f32 length = m_pTrack->GetLength();
    if (!(m_ui32Flags & k_BySteps))
    {
        rfSpeed = limit(rfSpeed + a_fSeconds * (a_rBarrel.m_vTangent.y > 0.0f ? -m_fUphillDecel : m_fAccel));
        a_rBarrel.m_fDistance += rfSpeed * a_fSeconds;
        return a_rBarrel.m_fDistance <= length;
    }
    for (u32 step = 0; step < a_ui32Steps && a_rBarrel.m_fDistance <= length; ++step)
    {
        const f32 push = m_pTrack->GetStepValue(a_rBarrel.m_fDistance);
        rfSpeed = push == k_fNoPush ? m_fMinSpeed : limit(rfSpeed + push * m_fAccel * k_fPerStep);
        a_rBarrel.m_fDistance += rfSpeed * k_fStep;
    }
    return a_rBarrel.m_fDistance <= length;
}

// Between two steps it rolls on, or one would see them.
void CKHkRollingBarrel::Place(CKRollingBarrel& a_rBarrel, f32 a_fSeconds) const
{
    const f32 ahead = m_ui32Flags & k_BySteps ? a_rBarrel.m_fSpeed * m_fStepCarry : 0.0f;
    const f32 before =
        std::exchange(a_rBarrel.m_fShown,
                      std::max(std::min(a_rBarrel.m_fDistance + ahead, m_pTrack->GetLength()), a_rBarrel.m_fShown));
    CKVector3 vPlace, vTangent;
    m_pTrack->m_fCurrentDistance = before; // another barrel has left its own there
    m_pTrack->Evaluate(vPlace, a_rBarrel.m_fShown, &vTangent);
    a_rBarrel.m_pBody->SetPosition(vPlace);

    const bool bBounces = vTangent.y > 0.0f && !(a_rBarrel.m_vTangent.y > 0.0f);
    a_rBarrel.m_vTangent = vTangent;
    if (bBounces)
    {
        a_rBarrel.m_fSquashTime = a_fSeconds;
        m_pPool->AddBounceMark(vPlace);
        PlayListSound(a_rBarrel.m_pSounds, CKRollingBarrelPool::k_BounceSound,
                      std::lerp(m_pPool->m_fBounceRateMin, m_pPool->m_fBounceRateMax, RandFraction()));
    }
    Turn(a_rBarrel, a_fSeconds);
    if (m_pPool->m_fRadius > 0.0f)
        a_rBarrel.m_pSpinning->RotateInPlace(k_vAxle,
                                             (a_rBarrel.m_fShown - before) / m_pPool->m_fRadius * k_fRadiansToDegrees);
    m_pPool->AddTrail(*a_rBarrel.m_pSpinning);
}

void CKHkRollingBarrel::Turn(CKRollingBarrel& a_rBarrel, f32 a_fSeconds) const
{
    constexpr f32 k_fSteep = 0.99f, k_fTurnRate = 0.5f * k_fPi;
    if (std::abs(a_rBarrel.m_vTangent.y) < k_fSteep)
    {
        CKVector3 vWanted = FlattenXZ(a_rBarrel.m_vTangent);
        NormalizeVector3(vWanted);
        a_rBarrel.m_vHeading = MoveTowards(a_rBarrel.m_vHeading, vWanted, k_fTurnRate * a_fSeconds);
        if (NormalizeVector3(a_rBarrel.m_vHeading) == 0.0f) // halfway round
            a_rBarrel.m_vHeading = vWanted;
    }
    a_rBarrel.m_pBody->AlignAtAxisWithRight(a_rBarrel.m_vHeading, k_vWorldUp);
    if (a_rBarrel.m_fSquashTime <= 0.0f)
        return;
    const f32 scale = m_pPool->SquashScale(a_rBarrel.m_fSquashTime);
    a_rBarrel.m_pBody->ScaleLocalXYZ(1.0f, scale, 2.0f - scale);
    a_rBarrel.m_fSquashTime =
        a_rBarrel.m_fSquashTime < m_pPool->m_fSquashTime ? a_rBarrel.m_fSquashTime + a_fSeconds : 0.0f;
}
