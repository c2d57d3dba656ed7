// How a crumbling zone shakes: it jitters under feet, and quakes under blows.

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKYellowPages.h"
#include "fx/Chance.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/curves/CKQuakeCpntUpdater.h"

#include <algorithm>

u8 CKHkCrumblyZone::CountHeroesOn() const
{
    const CKGrpHeroBase* pTeam = m_pIntactMesh ? CKGrpHeroBase::Get() : nullptr;
    return pTeam ? u8(std::ranges::count(pTeam->GetAllHeroes(), m_pIntactMesh, &CKHeroAccess::GetStandingObject))
                 : u8(0);
}

void CKHkCrumblyZone::UpdateStanding()
{
    if (!(m_ui32Options & (k_ShakesUnderSteps | k_ShakesWhileStoodOn)))
        return;
    const u8 heroes = CountHeroesOn();
    const bool bStep = m_ui32Options & k_ShakesUnderSteps && heroes != m_ui8HeroesOn;
    m_ui8HeroesOn = heroes;
    if (bStep || (heroes != 0 && m_ui32Options & k_ShakesWhileStoodOn && !(m_ui32Options & k_Shaking)))
        Shake(false, {}, false);
}

void CKHkCrumblyZone::Shake(bool a_bHit, const CKVector3& a_vPoint, bool a_bChained)
{
    StopShake();
    m_ui32State |= k_ShakenNow;
    if (m_pIntactNode && !IsDormant())
    {
        SetOption(k_Shaking, true);
        SetOption(k_Quaking, a_bHit && BeginQuake(a_vPoint));
        m_fShakeTime = 0.0f;
        m_vShakePosition = m_RestMatrix.position;
        m_vShakeTarget = PickShakeTarget();

        const CKMatrix place = GetPlace();
        if (m_ui32Flags & k_ShakeSounds && !a_bChained)
            PlaySoundAt(k_ShakeSound, place.position);
        const CKVector3 vCentre = TransformPoint(place, m_vCentre);
        const bool bAway = m_ui32Flags & k_AimedDust && a_vPoint != CKVector3();
        LaunchDust(k_ui32ShakeDustShift, m_pShakeDust, m_ui32ShakeDustEntry, vCentre,
                   bAway ? GetAway(a_vPoint, vCentre, false) * m_fDustSpeed : place.at);
        if (CMaterial* pMaterial = GetShiningMaterial())
            m_fSavedEnvMap = pMaterial->GetEnvMapCoefficient();
    }
    m_evShaken.Send(this);
    if (m_ui32Options & k_ShakePlaysClip)
    {
        m_ui8WantedClip = 1;
        if (m_ui32State & k_ShakeRewindsClip)
            m_ui32State |= k_RewindPending;
    }
    if (m_ui32Options & k_LinksShake)
        for (CKHkCrumblyZone* pZone : m_ppLinkedZones)
            if (pZone && !(pZone->m_ui32State & k_ShakenNow))
                pZone->Shake(a_bHit, a_vPoint, true);
}

// Along the way to the blow. False: it can't.
bool CKHkCrumblyZone::BeginQuake(const CKVector3& a_vPoint)
{
    if (!m_pQuake || !m_pNode)
        return false;
    CKVector3 vWay = GetLevelWay(m_pNode->GetWorldPosition(), a_vPoint);
    if (vWay == CKVector3())
        vWay = {1.0f, 0.0f, 0.0f};
    CKMatrix toNode;
    InvertMatrix(toNode, m_RestMatrix);
    m_QuakeFrame = CKMatrix();
    MakeFrameFromAt(m_QuakeFrame, vWay, k_vWorldUp);
    ConcatMatrixAfter(m_QuakeFrame, toNode);
    m_pQuake->Start();
    return m_pQuake->m_bActive;
}

void CKHkCrumblyZone::UpdateShake(f32 a_fTime)
{
    m_fShakeTime += a_fTime;
    const bool bQuaking = m_ui32Options & k_Quaking;
    if (bQuaking ? !m_pQuake->m_bActive : m_fShakeTime > m_fShakeDuration)
    {
        StopShake();
        return;
    }
    if (bQuaking)
    {
        CKQuakeChannels channels;
        m_pQuake->Evaluate(channels, a_fTime, 1.0f);
        CKMatrix matrix;
        CKQuakeCpntUpdater::ApplyToMatrix(channels, matrix, &m_QuakeFrame);
        ConcatMatrixAfter(matrix, m_RestMatrix);
        m_pIntactNode->SetModellingMatrix(matrix);
    }
    else
        Jitter(a_fTime);
    if (CMaterial* pMaterial = GetShiningMaterial())
    {
        const f32 value = pMaterial->GetEnvMapCoefficient() + m_fShakeSpeed * a_fTime * 2.0f;
        pMaterial->SetEnvMapCoefficient(value > 1.0f ? value - std::floor(value) : value);
    }
}

void CKHkCrumblyZone::Jitter(f32 a_fTime)
{
    if (m_vShakePosition == m_vShakeTarget)
        m_vShakeTarget = PickShakeTarget();
    m_vShakePosition = MoveTowards(m_vShakePosition, m_vShakeTarget, a_fTime * m_fShakeSpeed);
    m_pIntactNode->SetPosition(m_vShakePosition);
}

void CKHkCrumblyZone::StopShake()
{
    if (!(m_ui32Options & k_Shaking))
        return;
    SetOption(k_Shaking | k_Quaking, false);
    if (m_pIntactNode)
        m_pIntactNode->SetModellingMatrix(m_RestMatrix);
    if (CMaterial* pMaterial = GetShiningMaterial())
        pMaterial->SetEnvMapCoefficient(m_fSavedEnvMap);
}

CKVector3 CKHkCrumblyZone::PickShakeTarget() const
{
    struct Axes
    {
        bool m_bX, m_bY, m_bZ;
    };
    static constexpr Axes k_aAxes[] = {{true, true, false},  {true, false, true},  {false, true, true},
                                       {true, true, true},   {true, false, false}, {false, true, false},
                                       {false, false, true}, {false, false, false}}; // by Jitter
    const Axes& rAxes = k_aAxes[m_ui32Options >> k_ui32JitterShift & 7];
    const auto pick = [&](bool a_bOn) { return a_bOn ? m_fShakeAmplitude * 0.5f * RandSpread() : 0.0f; };
    const f32 x = pick(rAxes.m_bX), y = pick(rAxes.m_bY), z = pick(rAxes.m_bZ);
    return m_RestMatrix.position + CKVector3{x, y, z};
}

// Null unless shaking changes it.
CMaterial* CKHkCrumblyZone::GetShiningMaterial() const
{
    return m_ui32Options & k_ShakeShines && m_pNode && m_pNode->m_pFirstGeometry
               ? m_pNode->m_pFirstGeometry->m_pMaterial
               : nullptr;
}
