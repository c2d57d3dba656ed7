#include "showcase/CKHkShowRockfall.h"

#include "camera/CKCameraPose.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKGameModule.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/shadow/CKSrvShadow.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "render/CNode.h"
#include "world/CKGroundProbe.h"

static const CKClassDescriptor<CKHkShowRockfall> s_Descriptor;

namespace
{
constexpr f32 k_fHeight = 9.0f;  // from which they fall
constexpr f32 k_fWarning = 1.1f; // seconds in which they only tremble
constexpr f32 k_fGravity = 22.0f;
} // namespace

void CKHkShowRockfall::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Area, m_fPause, m_pShadow, m_pDust, m_pCrash, m_pTremor, m_pTask);
    a_rIo.Counted<u32>(m_apRocks);
}

i32 CKHkShowRockfall::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pHit = a_ui16Message == k_MsgGetHit ? a_rPayload.GetRecord<CKHitQuery>() : nullptr;
    if (!pHit)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pHit->m_fSpeed = 3.0f;
    pHit->m_fVerticalSpeed = 3.0f;
    pHit->m_fBrakeFactor = 1.0f;
    pHit->m_vSource = m_vLanded;
    pHit->m_ui8Damage = 1;
    return k_Handled;
}

void CKHkShowRockfall::OnLevelStart()
{
    Clear();
    m_aRocks.assign(m_apRocks.size(), {});
}

void CKHkShowRockfall::OnLevelRestart()
{
    Clear();
}

void CKHkShowRockfall::OnLevelStop()
{
    Clear();
}

void CKHkShowRockfall::Clear()
{
    m_fWait = 0.0f;
    for (u32 i = 0; i < m_aRocks.size(); ++i)
    {
        if (Pages().m_pSrvShadow)
            Pages().m_pSrvShadow->RemoveCaster(m_aRocks[i].m_Shadow);
        m_aRocks[i].m_fTime = -1.0f;
        if (m_apRocks[i])
            m_apRocks[i]->SetHidden(true);
    }
}

void CKHkShowRockfall::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFirst = 0.35f; // of a pause, before the first one
    const auto* pTeam = CKGrpHeroBase::Get();
    if (!pTeam || !a_rTimer.IsRunning())
        return;
    const f32 time = a_rTimer.FrameTime();
    for (u32 i = 0; i < m_aRocks.size(); ++i)
        if (m_aRocks[i].m_fTime >= 0.0f)
            Fall(i, *pTeam, time);

    const CKHeroAccess* pLeader = pTeam->GetLeader();
    if (!pLeader || !IsPointInBox(m_Area, pLeader->GetPosition()) || (m_pTask && m_pTask->IsDone()))
        m_fWait = k_fFirst * m_fPause;
    else if ((m_fWait -= time) <= 0.0f)
    {
        Tremble(*pTeam);
        m_fWait = m_fPause;
    }
}

// One comes down before each player's hero, where he sees it, the others somewhere near. Who stands still is safe.
void CKHkShowRockfall::Tremble(const CKGrpHeroBase& a_rTeam)
{
    constexpr f32 k_fAhead = 0.8f, k_fBefore = 1.7f; // seconds, and at least so many metres
    constexpr f32 k_fNearest = 2.2f, k_fFarthest = 4.5f;
    if (m_pTremor)
        m_pTremor->Launch();
    const auto roll = [this](f32 a_fLow, f32 a_fHigh)
    { return std::uniform_real_distribution<f32>(a_fLow, a_fHigh)(m_Random); };
    const auto apHeroes = a_rTeam.GetControlledHeroes();
    for (u32 i = 0; i < m_aRocks.size() && !apHeroes.empty(); ++i)
    {
        const CKHeroAccess& rHero = *apHeroes[i % apHeroes.size()];
        CKVector3 vAbove =
            rHero.GetPosition() + rHero.GetDirection() * std::max(rHero.GetSpeed() * k_fAhead, k_fBefore);
        if (i >= apHeroes.size())
            vAbove += GetHeadingVector(roll(0.0f, 2.0f * k_fPi)) * roll(k_fNearest, k_fFarthest);
        Loosen(i, vAbove);
    }
}

void CKHkShowRockfall::Loosen(u32 a_ui32Rock, const CKVector3& a_vAbove)
{
    Rock& rRock = m_aRocks[a_ui32Rock];
    CKVector3 vGround = a_vAbove + k_vWorldUp * k_fHeight;
    CKGroundHit hit;
    if (rRock.m_fTime >= 0.0f || !m_apRocks[a_ui32Rock] || !IsPointInBox(m_Area, a_vAbove) ||
        !ProbeGround(hit, vGround))
        return;
    rRock.m_vGoal = vGround;
    rRock.m_fTime = 0.0f;
    rRock.m_Shadow.m_vPoint = vGround;
    hit.GetWorldNormal(rRock.m_Shadow.m_vNormal);
    m_apRocks[a_ui32Rock]->SetHidden(false);
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->AddCaster(m_pShadow, m_apRocks[a_ui32Rock], rRock.m_Shadow);
    Show(m_pDust, vGround + k_vWorldUp * k_fHeight);
}

void CKHkShowRockfall::Fall(u32 a_ui32Rock, const CKGrpHeroBase& a_rTeam, f32 a_fFrameTime)
{
    constexpr f32 k_fTremble = 0.05f, k_fSpin = 200.0f;
    Rock& rRock = m_aRocks[a_ui32Rock];
    rRock.m_fTime += a_fFrameTime;
    const f32 falling = std::max(rRock.m_fTime - k_fWarning, 0.0f);
    const f32 height = k_fHeight - 0.5f * k_fGravity * falling * falling;
    rRock.m_Shadow.m_fHeight = height;
    if (height <= 0.0f)
        return Land(a_ui32Rock, a_rTeam);
    const f32 sway = falling > 0.0f ? 0.0f : k_fTremble * std::sin(50.0f * rRock.m_fTime);
    m_apRocks[a_ui32Rock]->SetPosition(rRock.m_vGoal + CKVector3{sway, height, 0.0f});
    m_apRocks[a_ui32Rock]->SetRotation(GetHeadingVector(f32(a_ui32Rock)), k_fSpin * falling);
}

void CKHkShowRockfall::Land(u32 a_ui32Rock, const CKGrpHeroBase& a_rTeam)
{
    constexpr f32 k_fReach = 0.9f;
    Rock& rRock = m_aRocks[a_ui32Rock];
    rRock.m_fTime = -1.0f;
    m_apRocks[a_ui32Rock]->SetHidden(true);
    if (Pages().m_pSrvShadow)
        Pages().m_pSrvShadow->RemoveCaster(rRock.m_Shadow);
    m_vLanded = rRock.m_vGoal;
    Show(m_pCrash, m_vLanded);
    for (CKHeroAccess* pHero : a_rTeam.GetControlledHeroes())
        if (IsWithinDistance(pHero->GetPosition(), m_vLanded, k_fReach))
            pHero->QueueHit(this, &m_vLanded);
}

void CKHkShowRockfall::Show(CKExplosionFxData* a_pEffect, const CKVector3& a_vPoint)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pShow = pEffects && a_pEffect ? pEffects->Take<CKExplosionNodeFx>(a_pEffect, this) : nullptr;
    if (!pShow)
        return;
    pShow->SetPosition(a_vPoint, this);
    pShow->Start(this);
    pShow->Release(this);
}
