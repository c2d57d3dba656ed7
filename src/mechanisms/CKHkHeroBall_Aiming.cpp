#include "mechanisms/CKHkHeroBall.h"

#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkHeroBallSpawner.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

// At whom a kick goes: whatever answers k_MsgGetAimPointCount and lies best before the holder.

// A chosen target stays for a while, unless it can't.
void CKHkHeroBall::SelectTarget(f32 a_fSeconds)
{
    const CKHkBase* pBefore = Is(k_Aimed) ? m_pTarget : nullptr;
    f32 best = std::numeric_limits<f32>::max();
    m_fTargetCountdown -= a_fSeconds;
    if (!pBefore || m_fTargetCountdown <= 0.0f || !TestTarget(*m_pTarget, best))
    {
        m_fTargetCountdown = f32(m_i32TargetPeriod) / 60.0f;
        m_pTarget = nullptr;
        const auto test = [&](CKHkBase* a_pCandidate)
        {
            if (a_pCandidate != m_pHolder && TestTarget(*a_pCandidate, best))
                m_pTarget = a_pCandidate;
        };
        const CKGrpHeroBase& rTeam = *CKGrpHeroBase::Get();
        for (CKHeroAccess* pHero : rTeam.GetAllHeroes())
            if (!Is(k_OnlyForTargets) && rTeam.CanSwitchToHero(pHero->GetHeroIndex()))
                test(pHero);
        if (const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get())
            for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
                if (!Is(k_OnlyForTargets) || !IsA<CKHkHeroBallSpawner>(pMeca))
                    test(pMeca);
    }
    SetFlags(k_Aimed, m_pTarget);
    if (auto* pMachine = CastTo<CKHkHeroBallSpawner>(m_pTarget))
        pMachine->ShowHint(m_pHolder->GetControllingPlayer());
    if (m_pTarget && m_pTarget != pBefore && m_pCursor)
        m_pCursor->FadeIn(this);
}

bool CKHkHeroBall::TestTarget(CKHkBase& a_rCandidate, f32& a_rfBest)
{
    constexpr f32 k_fPerRadianAside = 55.0f, k_fPerRadianUp = 25.0f;
    CKAimCount count;
    if (!a_rCandidate.m_pNode || !a_rCandidate.m_pNode->IsInPicture() ||
        SendRecord(a_rCandidate, k_MsgGetAimPointCount, count) != k_Handled)
        return false;
    bool bAccepted = false;
    for (u8 i = 0; i < count.m_ui8Count; ++i)
    {
        CKAimRequest aim = {.m_ui8Index = i, .m_vPoint = a_rCandidate.m_pNode->GetWorldPosition(), .m_pAsker = this};
        if (SendRecord(a_rCandidate, k_MsgGetAimPoint, aim) != k_Handled)
            continue;
        CKVector3 vWay = aim.m_vPoint - m_v3Position;
        const f32 distance = NormalizeVector3(vWay);
        CKVector3 vLevel = FlattenXZ(vWay);
        NormalizeVector3(vLevel);
        const f32 up = std::asin(std::min(std::abs(vWay.y), 1.0f));
        const f32 aside = std::acos(std::clamp(DotVector3(vLevel, m_pHolder->GetDirection()), -1.0f, 1.0f));
        const f32 score = aside * k_fPerRadianAside + up * k_fPerRadianUp + distance;
        if (score >= a_rfBest || distance < m_fAimMinDist || distance >= m_fAimMaxDist ||
            aside > m_fAimAngleH * k_fDegreesToRadians || up > m_fAimAngleV * k_fDegreesToRadians ||
            !IsWayClear(aim.m_vPoint))
            continue;
        a_rfBest = score;
        m_v3AimPoint = aim.m_vPoint;
        bAccepted = true;
    }
    return bAccepted;
}

bool CKHkHeroBall::IsWayClear(const CKVector3& a_vPoint) const
{
    constexpr f32 k_fLift = 0.6f, k_fNearlyThere = 0.9f;
    CKVector3 vWay = a_vPoint - m_v3Position;
    NormalizeVector3(vWay);
    const CKVector3 vFrom = m_v3Position + (vWay + k_vWorldUp) * k_fLift;
    const CKVector3 vRay = a_vPoint + k_vWorldUp * k_fLift - vFrom;
    const CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    CKRayHit hit;
    if (rCollision.RayCast(vFrom, vRay, hit) && hit.m_fDistance < k_fNearlyThere)
        return false;
    CKEdgeHit edge;
    return !rCollision.CastSegmentAgainstEdges(vFrom, vRay, m_fRadius, 0.0f, edge) ||
           edge.m_fFraction >= k_fNearlyThere;
}

// --- The signs that show it

void CKHkHeroBall::ReleaseSigns()
{
    if (CKTargetCursorNodeFx* pCursor = std::exchange(m_pCursor, nullptr))
        pCursor->FadeOutAndRelease(this);
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->Release(this);
}

void CKHkHeroBall::UpdateSigns()
{
    if (!Is(k_Aimed | k_Passed) || !m_pTarget)
        return ReleaseSigns();
    const CKVector3& vView = Pages().m_pSrvCamera->GetCameraDirection();
    CKVector3 vPlace = m_v3AimPoint;
    if (IsA<CKHeroAccess>(m_pTarget))
        vPlace += vView * m_fCursorForward + k_vWorldUp * m_fCursorHeight;
    CKSrvFx& rFx = *Pages().m_pSrvFx;
    if (!m_pCursor)
        m_pCursor = rFx.Take<CKTargetCursorNodeFx>(m_pCursorFxData, this);
    if (m_pCursor)
        m_pCursor->SetPosition(vPlace, this);

    if (!m_pIcon && m_pHolder)
        m_pIcon = rFx.Take<CKInputIconNodeFx>(m_pIconFxData, this);
    if (!m_pIcon)
        return;
    if (m_pHolder)
        m_pIcon->m_ui32Player = m_pHolder->GetControllingPlayer();
    CKMatrix place;
    MakeFrameFromAt(place, vView, k_vWorldUp);
    place.position = vPlace;
    m_pIcon->PlaceAtMatrix(place);
}
