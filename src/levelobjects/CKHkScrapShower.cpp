#include "levelobjects/CKHkScrapShower.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKDetectorBase.h"
#include "fx/Chance.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/CKScrapShowerCpnt.h"
#include "levelobjects/projectiles/CKProjectile.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkScrapShower> s_Descriptor;

void CKHkScrapShower::Unload()
{
    Super::Unload();
    m_aDelays.clear();
}

void CKHkScrapShower::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    for (u32 i = 0; i < 3; ++i)
        a_rIo.Unused<u32>();
    a_rIo.Fields(m_fDropHeight, m_fFallSpeed);
    a_rIo.CountedRecords<u8>(m_aDelays, [](CKBodyIo& a_rIo, Delay& a_rDelay)
                             { a_rIo.Fields(a_rDelay.m_fLeast, a_rDelay.m_fMost); });
    a_rIo.Fields(m_fWarnTime, m_fLeadChance, m_fSpread);
    for (Range* pRange : {&m_ShadowSize, &m_Volume, &m_Pitch})
        a_rIo.Fields(pRange->m_fStart, pRange->m_fEnd);
    a_rIo.Fields(m_ui8Damage, m_afHit, m_pComponent, m_pZone, m_vFixedPoint, m_vFixedSpread, m_EnterEvents,
                 m_LeaveEvents, m_pSounds, m_bArmedWhenDisabled, m_bArmedWhenEnabled);
    a_rIo.Unused<u8>();
    for (u32 i = 0; i < 3; ++i)
        a_rIo.Unused<f32>();
}

void CKHkScrapShower::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    SetFlags(k_Armed, true);
}

i32 CKHkScrapShower::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr u16 k_MsgNothing = 0x1304;
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        m_NextDelay = 0;
        DrawDelay();
        m_NextDelay = 0;
        SetFlags(k_Armed, true);
        return k_Handled;
    case k_MsgSwitchOff:
        SetFlags(k_Armed, false);
        return k_Handled;
    case k_MsgStart:
        if ((m_ui32Flags & (k_Armed | k_Dropping)) == k_Armed)
        {
            m_fDelay = 0.0f;
            SetFlags(k_DropsAtOnce, true);
        }
        return k_Handled;
    case k_MsgNothing:
        return k_Handled;
    case k_MsgGetHit:
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>())
        {
            const auto& [speed, up, brake] = m_afHit;
            pHit->m_fSpeed = speed;
            pHit->m_fVerticalSpeed = up;
            pHit->m_fBrakeFactor = brake;
            pHit->m_vSource = m_pNode->GetWorldPosition();
            pHit->m_ui8Damage = pHit->m_pHero && pHit->m_pHero->IsControlled() ? m_ui8Damage : 0;
            return k_Handled;
        }
        return k_BadPayload;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkScrapShower::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsHeroThere)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkScrapShower::IsHeroThere>();
    return 0;
}

// --- Phases

void CKHkScrapShower::OnLevelStart()
{
    m_i32Shadow = CKScrapShowerCpnt::k_i32None;
    OnLevelRestart();
}

void CKHkScrapShower::OnLevelRestart()
{
    EndDrop();
    m_fDelay = 0.0f;
    m_NextDelay = 0;
    SetFlags(k_DropsAtOnce | k_HeroIsThere, false);
}

void CKHkScrapShower::Activate()
{
    Super::Activate();
    if (CKSound* pFall = GetListItem(m_pSounds, 0))
        pFall->SetLoop(true);
}

void CKHkScrapShower::Deactivate()
{
    Super::Deactivate();
    EndDrop();
}

void CKHkScrapShower::SetEnabled(bool a_bEnabled)
{
    SetFlags(k_Armed, a_bEnabled ? m_bArmedWhenEnabled : m_bArmedWhenDisabled);
}

// --- From frame to frame

// Any of those in its zone.
const CKHeroAccess* CKHkScrapShower::ChooseHero() const
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || pHeroes->GetControlledHeroes().empty())
        return nullptr;
    const CKHeroAccess* pChosen = pHeroes->GetControlledHeroes().front();
    f32 there = 0.0f;
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (m_pZone && m_pZone->Contains(pHero->GetPosition()) && RandChance(1.0f / ++there))
            pChosen = pHero;
    return pChosen;
}

void CKHkScrapShower::DrawDelay()
{
    if (m_aDelays.empty())
        return;
    const Delay& rDelay = m_aDelays[m_NextDelay];
    m_fDelay = std::max(0.0f, rDelay.m_fMost - RandFraction() * (rDelay.m_fMost - rDelay.m_fLeast));
    m_NextDelay = (m_NextDelay + 1) % m_aDelays.size();
}

void CKHkScrapShower::Update(const CKTimer& a_rTimer)
{
    if (!(m_ui32Flags & (k_Armed | k_Dropping)) || !m_pComponent || !a_rTimer.IsRunning())
        return;
    WatchZone();
    if (m_ui32Flags & k_Dropping)
        return ContinueDrop(a_rTimer.FrameTime());
    if (m_fDelay > 0.0f)
        m_fDelay = std::max(m_fDelay - a_rTimer.FrameTime(), 0.0f);
    if (m_fDelay == 0.0f && m_ui32Flags & k_Armed &&
        (m_ui32Flags & k_DropsAtOnce || (m_ui32Flags & k_HeroIsThere && FindLandingPoint())))
        BeginDrop();
}

void CKHkScrapShower::WatchZone()
{
    if (!m_pZone)
        return;
    m_pZone->Evaluate();
    if (m_pZone->HasResult(CKDetectorBase::k_HasEntered))
        m_EnterEvents.Send(this);
    else if (m_pZone->HasResult(CKDetectorBase::k_HasExited))
        m_LeaveEvents.Send(this);
    SetFlags(k_HeroIsThere, m_pZone->HasResult(CKDetectorBase::k_IsInside));
}

void CKHkScrapShower::BeginDrop()
{
    m_pNode->UpdateWorldMatrix();
    m_Shadow.m_vPoint = m_pNode->GetWorldPosition();
    m_Shadow.m_vNormal = m_pNode->GetWorldMatrix().up;
    m_Shadow.m_fHeight = 0.0f;
    m_i32Shadow = m_pComponent->TakeShadow(*m_pNode, m_Shadow);
    if (m_i32Shadow == CKScrapShowerCpnt::k_i32None)
        return;
    SetFlags(k_DropsAtOnce, false);
    SetFlags(k_Dropping, true);
    m_fDropTime = 0.0f;
    m_bThrown = false;
    m_pComponent->SetShadowSize(m_i32Shadow, m_ShadowSize.m_fStart);
    if (CKSound* pFall = GetListItem(m_pSounds, 0))
    {
        pFall->AttachToNode(m_pNode);
        pFall->SetVolume(m_Volume.m_fStart);
        pFall->SetPitch(m_Pitch.m_fStart);
        pFall->Play();
    }
}

void CKHkScrapShower::ContinueDrop(f32 a_fSeconds)
{
    m_fDropTime += a_fSeconds;
    const f32 fall = m_fFallSpeed > 0.0f ? m_fDropHeight / m_fFallSpeed : 0.0f;
    if (!m_bThrown && m_fWarnTime >= fall && m_fDropTime >= m_fWarnTime - fall)
        Throw();
    if (m_fDropTime < m_fWarnTime)
    {
        const f32 share = m_fDropTime / m_fWarnTime;
        m_pComponent->SetShadowSize(m_i32Shadow, m_ShadowSize.At(share));
        if (CKSound* pFall = GetListItem(m_pSounds, 0))
        {
            pFall->SetVolume(m_Volume.At(share));
            pFall->SetPitch(m_Pitch.At(share));
        }
        return;
    }
    EndDrop();
    DrawDelay();
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (const CKHeroAccess* pHero = pHeroes ? pHeroes->FindNearestPlayer(m_Shadow.m_vPoint) : nullptr)
        m_pComponent->ShakeIfNear(DistanceVector3(pHero->GetPosition(), m_Shadow.m_vPoint));
}

void CKHkScrapShower::Throw()
{
    m_bThrown = true;
    m_pComponent->Launch({.m_vStart = m_Shadow.m_vPoint + k_vWorldUp * m_fDropHeight,
                          .m_vDirection = -k_vWorldUp,
                          .m_fSpeed = m_fFallSpeed,
                          .m_pOwner = this},
                         m_Shadow.m_vPoint);
}

void CKHkScrapShower::EndDrop()
{
    if (m_pComponent)
        m_pComponent->ReleaseShadow(m_i32Shadow, m_Shadow);
    m_i32Shadow = CKScrapShowerCpnt::k_i32None;
    if (CKSound* pFall = m_ui32Flags & k_Dropping ? GetListItem(m_pSounds, 0) : nullptr)
        pFall->Stop(true);
    SetFlags(k_Dropping, false);
}

// --- Where it lands

CKVector3 CKHkScrapShower::ChoosePoint(const CKHeroAccess& a_rHero, CKVector3& a_rvCentre) const
{
    a_rvCentre = a_rHero.GetPosition();
    if (RandFraction() * 100.0f < m_fLeadChance)
        return a_rvCentre + a_rHero.GetDirection() * (a_rHero.GetSpeed() * m_fWarnTime);
    CKVector2 vSpread = {m_fSpread, m_fSpread};
    if (m_ui32Flags & k_AroundPoint)
    {
        a_rvCentre = m_vFixedPoint;
        vSpread = m_vFixedSpread;
    }
    return RandAround(a_rvCentre, {vSpread.x, 0.0f, vSpread.y});
}

// Where there is no ground, it comes nearer to the middle.
bool CKHkScrapShower::FindLandingPoint()
{
    constexpr u32 k_ui32Tries = 4;
    constexpr f32 k_fNearer = 0.25f;
    const CKHeroAccess* pHero = ChooseHero();
    if (!pHero)
        return false;
    const CKCollisionFilter filter = {.m_fTolerance1 = 1.0f, .m_fTolerance2 = m_fDropHeight};
    CKVector3 vCentre;
    CKVector3 vPoint = ChoosePoint(*pHero, vCentre);
    CKGroundHit ground;
    for (u32 i = 0; i < k_ui32Tries && ground.m_ui32Status == CKGroundHit::k_None;
         ++i, vPoint -= (vPoint - vCentre) * k_fNearer)
        Pages().m_pSrvCollision->FindGroundBelowPoints(filter, &ground, &vPoint, 1);
    if (ground.m_ui32Status == CKGroundHit::k_None || ground.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow)
        return false;
    CKVector3 vNormal;
    ground.GetWorldNormal(vNormal);
    ground.GetWorldPoint(vPoint);
    m_pNode->SetPosition(vPoint);
    m_pNode->AlignUpAxisWithAt(vNormal, {1.0f, 0.0f, 0.0f});
    return true;
}
