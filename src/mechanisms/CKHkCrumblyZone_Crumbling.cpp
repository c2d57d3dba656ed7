// What wears a crumbling zone down, and what is seen and heard when it goes and comes back.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "mechanisms/CKCrumblyZoneCpnt.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

// --- What touches it

void CKHkCrumblyZone::OnTouched(const CKBoundingVolumeBase& a_rVolume)
{
    const bool bPresses = a_rVolume.m_ui16VolumeMask & VolumeMask::k_Presses;
    const bool bTouches = a_rVolume.m_ui16VolumeMask & VolumeMask::k_Touches;
    if (bPresses && IsHurtBy(a_rVolume, true))
        TakeHit(a_rVolume, m_ui16PressCost);
    else if (bTouches && !(bPresses && a_rVolume.m_ui8VolumeKind == VolumeKind::k_Hero) && IsHurtBy(a_rVolume, false))
        TakeHit(a_rVolume, m_ui16TouchCost);
}

bool CKHkCrumblyZone::IsHurtBy(const CKBoundingVolumeBase& a_rVolume, bool a_bPress) const
{
    switch (a_rVolume.m_ui8VolumeKind)
    {
    case VolumeKind::k_Thing:
        return m_ui32Options & (a_bPress ? k_PressedByThings : k_TouchedByThings);
    case VolumeKind::k_Enemy:
        return m_ui32Options & (a_bPress ? k_PressedByEnemies : k_TouchedByEnemies);
    case VolumeKind::k_Hero:
        return IsHurtByHero(a_rVolume.m_pOwner, a_bPress ? m_ui32PressHeroes : m_ui32TouchHeroes);
    case VolumeKind::k_Other:
        return m_ui32Flags & (a_bPress ? k_PressedByOthers : k_TouchedByOthers);
    default:
        return false;
    }
}

// With all of them, it needn't be one of the team.
bool CKHkCrumblyZone::IsHurtByHero(const CKBaseObject* a_pHero, u32 a_ui32Heroes) const
{
    const CKGrpHeroBase* pTeam = a_ui32Heroes != 0 ? CKGrpHeroBase::Get() : nullptr;
    if (!pTeam)
        return false;
    const u32 count = pTeam->GetHeroSlotCount(), all = (1u << count) - 1;
    if ((a_ui32Heroes & all) == all)
        return true;
    for (u32 slot = 0; slot < count; ++slot)
        if (a_pHero && pTeam->GetHero(slot) == a_pHero)
            return a_ui32Heroes >> slot & 1;
    return false;
}

// A volume that stays in touch counts once.
void CKHkCrumblyZone::TakeHit(const CKBoundingVolumeBase& a_rVolume, u16 a_ui16Cost)
{
    constexpr f32 k_fGrace = 0.2f;
    if (m_lContacts.Refresh(&a_rVolume) || m_ui32Flags & k_HitTaken)
        return;
    m_ui32Flags |= k_HitTaken;
    m_lContacts.Add(&a_rVolume, nullptr, k_fGrace);
    const CKVector3 vPoint = a_rVolume.GetWorldPosition();
    if (m_ui32Flags & k_Unbreakable)
        Shake(true, vPoint, false);
    else if (m_ui16HitsLeft > a_ui16Cost)
    {
        m_ui16HitsLeft -= a_ui16Cost;
        Shake(true, vPoint, false);
    }
    else if (IsInView())
        CrumbleFrom(vPoint, false);
}

bool CKHkCrumblyZone::IsInView() const
{
    const CKSrvCamera* pCamera = Pages().m_pSrvCamera;
    if (m_fNearRadius < 0.0f || !pCamera || !m_pNode)
        return true;
    const CKVector3& vPlace = m_pNode->GetWorldPosition();
    const f32 distance = DistanceVector3(pCamera->m_vEye, vPlace);
    f32 radius = m_fNearRadius;
    if (distance >= m_fFarDistance)
        radius = m_fFarRadius;
    else if (distance > m_fNearDistance)
        radius =
            std::lerp(m_fNearRadius, m_fFarRadius, (distance - m_fNearDistance) / (m_fFarDistance - m_fNearDistance));
    return pCamera->TestSphereInFrustum({vPlace, radius}) == CKSrvCamera::k_Inside;
}

// --- From whole to crumbled, and back

void CKHkCrumblyZone::CrumbleFrom(const CKVector3& a_vPoint, bool a_bChained)
{
    StopShake();
    m_ui16HitsLeft = 0; // before anybody hears of it
    if (!IsDormant())
    {
        Show();
        const CKMatrix place = GetPlace();
        ThrowDebris(place, a_vPoint);
        StartCrumbleEffect(place, a_vPoint);
        LaunchFromHotSpots(place, a_vPoint);
        MakeCrumbleDust(place, a_vPoint);
        if (m_pBonusData && Pages().m_pSrvBonusBase)
            Pages().m_pSrvBonusBase->SpawnBonusesAt(*m_pBonusData, place.position, place.at);
        if (m_ui32Flags & k_CrumbleSounds && !a_bChained)
            PlaySoundAt(k_CrumbleSound, place.position);
    }
    m_evCrumbled.Send(this);
    for (CKHkCrumblyZone* pZone : m_ppLinkedZones)
        if (pZone && pZone->IsWhole())
            pZone->CrumbleFrom(a_vPoint, true);
}

void CKHkCrumblyZone::Collapse()
{
    StopShake();
    m_ui16HitsLeft = 0;
    if (!IsDormant())
        Show();
}

void CKHkCrumblyZone::Rearm()
{
    if (std::exchange(m_bSpreading, true))
        return;
    BecomeWhole();
    if (!IsDormant())
    {
        Show();
        const CKMatrix place = GetPlace();
        if (m_ui32Flags & k_RearmThrowsDebris)
            ThrowRearmDebris(place);
        if (m_ui32Flags & k_RearmMakesDust)
            LaunchDust(k_ui32CrumbleDustShift, m_pCrumbleDust, m_ui32CrumbleDustEntry, TransformPoint(place, m_vCentre),
                       {});
        if (m_ui32Flags & k_RearmSounds)
            PlaySoundAt(k_CrumbleSound, place.position);
    }
    if (m_ui32Options & k_LinksRearm)
        for (CKHkCrumblyZone* pZone : m_ppLinkedZones)
            if (pZone)
                pZone->Rearm();
    m_bSpreading = false;
}

void CKHkCrumblyZone::Restore()
{
    if (std::exchange(m_bSpreading, true))
        return;
    BecomeWhole();
    if (!IsDormant())
    {
        Show();
        if (m_ui32Options & k_LinksRearm)
            for (CKHkCrumblyZone* pZone : m_ppLinkedZones)
                if (pZone)
                    pZone->Restore();
    }
    m_bSpreading = false;
}

void CKHkCrumblyZone::Show()
{
    ShowNode(IsWhole() ? m_pIntactNode : m_pCrumbledNode);
    SetMeshesEnabled(IsWhole());
    if (IsWhole())
        AttachTargetVolumes();
    else
    {
        DisableTargetVolumes();
        StopAmbience();
    }
    UpdatePathMarks(false);
    if (m_pDustPool)
        m_pDustPool->ToggleDustPoolRefresh();
}

// Null is what is left of a zone without a crumbled look.
void CKHkCrumblyZone::ShowNode(CNode* a_pNode)
{
    const bool bIntact = a_pNode && a_pNode == m_pIntactNode;
    if (m_pIntactNode)
        m_pIntactNode->SetHidden(!bIntact);
    if (!m_pCrumbledNode)
        return;
    m_pCrumbledNode->SetHidden(bIntact);
    if (!bIntact && m_pIntactNode)
        m_pCrumbledNode->SetPosition(m_pIntactNode->GetPosition());
}

void CKHkCrumblyZone::SetMeshesEnabled(bool a_bIntact)
{
    const auto enable = [](CCollisionMeshBase* a_pMain, const std::vector<CCollisionMeshBase*>& a_raMore, bool a_bOn)
    {
        if (a_pMain)
            a_pMain->SetEnabled(a_bOn);
        for (CCollisionMeshBase* pMesh : a_raMore)
            if (pMesh)
                pMesh->SetEnabled(a_bOn);
    };
    enable(m_pIntactMesh, m_lIntactMeshes, a_bIntact);
    enable(m_pCrumbledMesh, m_lCrumbledMeshes, !a_bIntact);
}

void CKHkCrumblyZone::AttachTargetVolumes()
{
    for (const TargetVolume& rTarget : m_aTargetVolumes)
        if (rTarget.m_pVolume && m_pNode)
        {
            if (rTarget.m_pVolume->m_pParent != m_pNode)
                m_pNode->AddChild(*rTarget.m_pVolume);
            Pages().m_pSrvCollision->EnableTargetVolume(rTarget.m_pVolume);
        }
}

void CKHkCrumblyZone::DisableTargetVolumes()
{
    for (const TargetVolume& rTarget : m_aTargetVolumes)
        Pages().m_pSrvCollision->DisableTargetVolume(rTarget.m_pVolume);
}

// --- Paths

// Flagged only: what is blocked, again.
void CKHkCrumblyZone::UpdatePathMarks(bool a_bFlaggedOnly)
{
    const bool bBlocks = m_ui32Options & (IsWhole() ? k_BlocksPaths : k_BlocksPathsCrumbled);
    const auto markIntact = [&](bool a_bBlocked) { MarkPaths(m_pIntactMesh, m_lIntactMeshes, a_bBlocked); };
    const auto markCrumbled = [&](bool a_bBlocked) { MarkPaths(m_pCrumbledMesh, m_lCrumbledMeshes, a_bBlocked); };
    if (!a_bFlaggedOnly)
        IsWhole() ? markCrumbled(false) : markIntact(false);
    if (!a_bFlaggedOnly || bBlocks)
        IsWhole() ? markIntact(bBlocks) : markCrumbled(bBlocks);
}

void CKHkCrumblyZone::MarkPaths(CCollisionMeshBase* a_pMain, const std::vector<CCollisionMeshBase*>& a_raMore,
                                bool a_bBlocked)
{
    CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
    const auto mark = [&](const CCollisionMeshBase* a_pMesh)
    {
        if (!a_pMesh || a_pMesh->m_aVertices.empty())
            return;
        CKVector3 vLow = a_pMesh->m_WorldBox.minimum, vHigh = a_pMesh->m_WorldBox.maximum;
        const CKVector3 vInset =
            CKVector3{(vHigh.x - vLow.x) * (1.0f - m_fPathScaleX), 0.0f, (vHigh.z - vLow.z) * (1.0f - m_fPathScaleZ)} *
            0.5f;
        pPaths->MarkCellsInRectangle(m_ui16PathNode, vLow + vInset, vHigh - vInset, a_bBlocked);
    };
    if (!pPaths)
        return;
    mark(a_pMain);
    for (const CCollisionMeshBase* pMesh : a_raMore)
        mark(pMesh);
}

// --- What is seen

CKMatrix CKHkCrumblyZone::GetPlace() const
{
    if (!m_pIntactNode)
        return m_pNode ? m_pNode->GetWorldMatrix() : CKMatrix();
    m_pIntactNode->UpdateWorldMatrix();
    return m_pIntactNode->GetWorldMatrix();
}

// A level unit vector; at random, up to 22 degrees to either side, and upwards as well.
CKVector3 CKHkCrumblyZone::GetAway(const CKVector3& a_vFrom, const CKVector3& a_vPoint, bool a_bRandom) const
{
    CKVector3 vAway = GetLevelWay(a_vFrom, a_vPoint);
    if (!a_bRandom)
        return vAway;
    RotateAboutY(vAway, RandSpread() * k_fPi / 8.0f);
    return vAway + k_vWorldUp;
}

CKVector3 CKHkCrumblyZone::PickDebrisStart(const CKMatrix& a_rPlace) const
{
    return TransformPoint(a_rPlace, RandAround(m_vCentre, m_vDebrisExtents));
}

void CKHkCrumblyZone::ThrowDebris(const CKMatrix& a_rPlace, const CKVector3& a_vPoint)
{
    const u32 count = m_ui32Flags >> k_ui32DebrisShift & k_ui32MostDebris;
    const bool bAway = m_ui32Flags & k_DebrisFliesAway && a_vPoint != CKVector3();
    CKMatrix turn = a_rPlace;
    SetMatrixPosition(turn, {});
    for (u32 i = 0; m_pDebrisType && i < count; ++i)
    {
        const CKVector3 vStart = PickDebrisStart(a_rPlace);
        const CKVector3 vWay = bAway ? GetAway(a_vPoint, TransformPoint(a_rPlace, m_vCentre), true)
                                     : TransformVector(a_rPlace, RandAround(m_vDebrisDirection, m_vDebrisSpread));
        m_pDebrisType->Launch({.m_vStart = vStart,
                               .m_vDirection = vWay,
                               .m_fSpeed = m_fDebrisSpeed,
                               .m_pOwner = this,
                               .m_pMatrix = &turn});
    }
}

void CKHkCrumblyZone::ThrowRearmDebris(const CKMatrix& a_rPlace)
{
    const u32 count = m_ui32Flags >> k_ui32DebrisShift & k_ui32MostDebris;
    for (u32 i = 0; m_pDebrisType && i < count; ++i)
        m_pDebrisType->Launch({.m_vStart = PickDebrisStart(a_rPlace),
                               .m_vDirection = RandAround(k_vWorldUp, {1.0f, 0.0f, 1.0f}),
                               .m_fSpeed = m_fDebrisSpeed});
}

void CKHkCrumblyZone::StartCrumbleEffect(const CKMatrix& a_rPlace, const CKVector3& a_vPoint)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pEffect = pEffects ? pEffects->Take<CKExplosionNodeFx>(m_pCrumbleFxData, this) : nullptr;
    if (!pEffect)
        return;
    const CKVector3 vCentre = TransformPoint(a_rPlace, m_vCentre);
    CKVector3 vWay = m_ui32Flags & k_EffectFliesAway ? GetAway(a_vPoint, vCentre, true) : a_rPlace.at;
    NormalizeVector3(vWay);
    CKMatrix turn = a_rPlace;
    SetMatrixPosition(turn, {});
    pEffect->AlignToDirection(vWay, this);
    pEffect->SetPosition(vCentre, this);
    pEffect->Start(this, &turn);
    pEffect->Release(this);
}

void CKHkCrumblyZone::LaunchFromHotSpots(const CKMatrix& a_rPlace, const CKVector3& a_vPoint)
{
    for (const HotSpotLaunch& rLaunch : m_aHotSpotLaunches)
    {
        CKProjectileTypeBase* pType =
            rLaunch.m_ui32Type < m_aLaunchTypes.size() ? m_aLaunchTypes[rLaunch.m_ui32Type] : nullptr;
        CKMatrix matrix;
        if (!pType || !rLaunch.m_pHotSpot || !rLaunch.m_pHotSpot->GetWorldMatrix(matrix))
            continue;
        pType->Launch({.m_vStart = matrix.position,
                       .m_vDirection = GetAway(a_vPoint, TransformPoint(a_rPlace, m_vCentre), true),
                       .m_fSpeed = m_fDebrisSpeed,
                       .m_pOwner = this,
                       .m_pMatrix = &matrix});
    }
}

void CKHkCrumblyZone::MakeCrumbleDust(const CKMatrix& a_rPlace, const CKVector3& a_vPoint)
{
    const CKVector3 vCentre = TransformPoint(a_rPlace, m_vCentre);
    CKVector3 vVelocity = a_rPlace.at;
    if (m_ui32Flags & k_AimedDust && a_vPoint != CKVector3())
    {
        const CSGMovable* pSource = m_pCrumbleDust;
        if (!pSource && !m_aTargetVolumes.empty())
            pSource = m_aTargetVolumes.front().m_pVolume;
        vVelocity = GetAway(a_vPoint, pSource ? pSource->GetWorldPosition() : vCentre, false) * m_fDustSpeed;
    }
    LaunchDust(k_ui32CrumbleDustShift, m_pCrumbleDust, m_ui32CrumbleDustEntry, vCentre, vVelocity);
}

void CKHkCrumblyZone::LaunchDust(u32 a_ui32Shift, CParticlesNodeFx* a_pOwn, u32 a_ui32Entry, const CKVector3& a_vPoint,
                                 const CKVector3& a_vVelocity)
{
    const u32 source = m_ui32Flags >> a_ui32Shift & 3;
    if (source == k_NoDust)
        return;
    CKCrumblyZoneCpnt::Emission emission = {a_vPoint, a_vVelocity, m_vDebrisExtents};
    const f32 speed = NormalizeVector3(emission.m_vDirection);
    emission.m_fSpeed = m_ui32Flags & k_AimedDust ? speed : 0.0f;
    if (source == k_OwnDust && a_pOwn)
    {
        emission.m_vExtents = {};
        CKCrumblyZoneCpnt::Prepare(*a_pOwn, emission);
        a_pOwn->UpdateWorldMatrix();
        a_pOwn->StartBurst(a_pOwn->GetWorldPosition(), emission.m_vDirection);
    }
    else if (m_pDustPool)
        m_pDustPool->RequestEmission(a_ui32Entry, emission);
}

void CKHkCrumblyZone::StopDust()
{
    for (CParticlesNodeFx* pDust : {m_pShakeDust, m_pCrumbleDust})
        if (pDust)
            pDust->SetEmitting(false);
}

// --- What is heard

void CKHkCrumblyZone::PlaySoundAt(SoundIndex a_eSound, const CKVector3& a_vPoint) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_eSound))
        pSound->SetPosition(a_vPoint);
    PlayListSound(m_pSounds, a_eSound);
}

void CKHkCrumblyZone::SoundAmbience() const
{
    CKSound* pSound = GetListItem(m_pSounds, k_AmbientSound);
    if (!pSound || pSound->IsPlaying() || !m_pNode || !pSound->GetSampleData())
        return;
    pSound->SetPosition(m_pNode->GetWorldPosition());
    LoopListSound(m_pSounds, k_AmbientSound);
}

void CKHkCrumblyZone::StopAmbience() const
{
    StopListSound(m_pSounds, k_AmbientSound);
}
