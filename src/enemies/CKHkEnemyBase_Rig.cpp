#include "enemies/CKHkEnemyBase.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKEnemyResourceSet.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKSrvShadow.h"
#include "render/CAnimatedNode.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CSGHotSpot.h"
#include "render/CSGSectorRoot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

// What hangs on an enemy.

static void LeaveParent(CSGLeaf* a_pNode)
{
    if (a_pNode && a_pNode->m_pParent)
        a_pNode->m_pParent->RemoveChild(*a_pNode);
}

// False: there is nothing at the place that the code names.
bool CKHkEnemyBase::AttachByCode(CSGLeaf& a_rNode, CKEnemyAttachCode a_Where)
{
    LeaveParent(&a_rNode);
    const CKEnemyResourceSet* pResources = GetResources();
    CSGBranch* pParent = nullptr;
    switch (a_Where.m_ui8Kind)
    {
    case CKEnemyAttachCode::k_World:
        pParent = Pages().m_pGlobalSectorRoot;
        break;
    case CKEnemyAttachCode::k_Enemy:
        pParent = m_pNode;
        break;
    case CKEnemyAttachCode::k_Model:
        pParent = pResources ? GetListItem(pResources->m_apModels, a_Where.m_ui8Index) : nullptr;
        break;
    case CKEnemyAttachCode::k_Part:
        pParent = pResources ? GetListItem(pResources->m_apNodes, a_Where.m_ui8Index) : nullptr;
        break;
    case CKEnemyAttachCode::k_HotSpot:
        if (CSGHotSpot* pSpot = GetHotSpot(a_Where.m_ui8Index))
            return pSpot->AttachNode(a_rNode);
        break;
    }
    if (!pParent)
        return false;
    a_rNode.ResetMatrix();
    pParent->AddChild(a_rNode);
    return true;
}

void CKHkEnemyBase::AttachResources()
{
    const auto attach = [this](CSGLeaf* a_pNode, const auto& a_aCodes, std::size_t a_Index)
    {
        if (a_pNode)
            AttachByCode(*a_pNode, a_Index < a_aCodes.size() ? a_aCodes[a_Index] : CKEnemyAttachCode{});
    };
    if (const CKEnemyResourceSet* pResources = GetResources())
    {
        for (std::size_t i = 0; i < pResources->m_apModels.size(); ++i)
            attach(pResources->m_apModels[i], m_aModelCodes, i);
        for (std::size_t i = 0; i < pResources->m_apNodes.size(); ++i)
            attach(pResources->m_apNodes[i], m_aPartCodes, i);
    }
    for (const CKEnemyVolume& rVolume : m_aVolumes)
        if (rVolume.m_pVolume && AttachByCode(*rVolume.m_pVolume, rVolume.m_Where))
            rVolume.m_pVolume->SetPosition(rVolume.m_pVolume->GetPosition() + rVolume.m_vOffset);
    for (const CKEnemyParticles& rParticles : m_aParticles)
        if (rParticles.m_pNode && rParticles.m_Where.m_ui8Kind != CKEnemyAttachCode::k_World)
            AttachByCode(*rParticles.m_pNode, rParticles.m_Where);
}

// What hangs from nothing isn't seen.
void CKHkEnemyBase::DetachResources()
{
    if (const CKEnemyResourceSet* pResources = GetResources())
    {
        std::ranges::for_each(pResources->m_apNodes, LeaveParent);
        std::ranges::for_each(pResources->m_apModels, LeaveParent);
    }
    for (const CKEnemyVolume& rVolume : m_aVolumes)
        LeaveParent(rVolume.m_pVolume);
    for (const CKEnemyParticles& rParticles : m_aParticles)
        if (rParticles.m_Where.m_ui8Kind != CKEnemyAttachCode::k_World)
            LeaveParent(rParticles.m_pNode);
}

CSGHotSpot* CKHkEnemyBase::GetHotSpot(std::size_t a_Spot) const
{
    const CKEnemyResourceSet* pResources = GetResources();
    return pResources ? GetListItem(pResources->m_apHotSpots, a_Spot) : nullptr;
}

CKVector3 CKHkEnemyBase::GetHotSpotPosition(std::size_t a_Spot) const
{
    CKVector3 vPoint = m_vPosition;
    if (const CSGHotSpot* pSpot = GetHotSpot(a_Spot))
        pSpot->GetWorldPosition(vPoint);
    return vPoint;
}

// --- Volumes

void CKHkEnemyBase::EnableVolume(std::size_t a_Volume)
{
    if (a_Volume < m_aVolumes.size())
        Pages().m_pSrvCollision->EnableTargetVolume(m_aVolumes[a_Volume].m_pVolume);
}

std::span<const CKEnemyVolume> CKHkEnemyBase::GetVolumeGroup(std::size_t a_Group) const
{
    if (a_Group >= m_aVolumeGroups.size())
        return {};
    const auto [size, first] = m_aVolumeGroups[a_Group];
    return std::span(m_aVolumes).subspan(first, size);
}

void CKHkEnemyBase::EnableVolumeGroup(std::size_t a_Group)
{
    for (const CKEnemyVolume& rVolume : GetVolumeGroup(a_Group))
        Pages().m_pSrvCollision->EnableTargetVolume(rVolume.m_pVolume);
}

void CKHkEnemyBase::DisableVolumeGroup(std::size_t a_Group)
{
    for (const CKEnemyVolume& rVolume : GetVolumeGroup(a_Group))
        Pages().m_pSrvCollision->DisableTargetVolume(rVolume.m_pVolume);
}

void CKHkEnemyBase::CreateAttackSphere(std::size_t a_Sphere, u32 a_ui32Attack)
{
    constexpr f32 k_fLeastRadius = 0.001f;
    if (a_Sphere >= m_aAttackSpheres.size() || m_aAttackSpheres[a_Sphere].m_pSphere)
        return;
    CKEnemyAttackSphere& rSphere = m_aAttackSpheres[a_Sphere];
    rSphere.m_pSphere = Pages().m_pSrvCollision->TakeProjectileSphere();
    if (!rSphere.m_pSphere)
        return;
    CKDynBSphereProjectile& rVolume = *rSphere.m_pSphere;
    if (AttachByCode(rVolume, rSphere.m_Where))
        rVolume.SetPosition(rVolume.GetPosition() + rSphere.m_vOffset);
    rVolume.UpdateWorldMatrix();
    rVolume.ResetMotion();
    rVolume.m_fRadius = rSphere.m_fRadius > 0.0f ? rSphere.m_fRadius : k_fLeastRadius;
    rVolume.m_pOwner = this;
    rVolume.m_ui8VolumeKind = rSphere.m_ui8VolumeKind;
    rVolume.m_ui16VolumeMask = rSphere.m_ui16Mask;
    rVolume.m_ui32Runtime = a_ui32Attack;
    rVolume.m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
}

void CKHkEnemyBase::ReleaseAttackSphere(std::size_t a_Sphere)
{
    if (a_Sphere >= m_aAttackSpheres.size() || !m_aAttackSpheres[a_Sphere].m_pSphere)
        return;
    CKDynBSphereProjectile* pSphere = std::exchange(m_aAttackSpheres[a_Sphere].m_pSphere, nullptr);
    LeaveParent(pSphere);
    Pages().m_pSrvCollision->ReleaseProjectileSphere(pSphere);
}

// --- Effects

void CKHkEnemyBase::TriggerEffect(std::size_t a_Particles, const CKVector3& a_vPoint,
                                  const CKVector3& a_vDirection) const
{
    if (a_Particles < m_aParticles.size() && m_aParticles[a_Particles].m_pNode)
        m_aParticles[a_Particles].m_pNode->StartBurst(a_vPoint, a_vDirection);
}

void CKHkEnemyBase::StartTrail(std::size_t a_Trail, const CKVector3& a_vA, const CKVector3& a_vB)
{
    if (a_Trail >= m_aTrails.size() || !m_aTrails[a_Trail].m_pNode)
        return;
    auto& [pNode, ui8Ribbon] = m_aTrails[a_Trail];
    if (ui8Ribbon != CKEnemyTrail::k_ui8None)
        return;
    ui8Ribbon = pNode->FindIdleTrail();
    pNode->SetPoints(ui8Ribbon, a_vA, a_vB);
    pNode->SetRecording(ui8Ribbon, true, true);
}

void CKHkEnemyBase::UpdateTrail(std::size_t a_Trail, const CKVector3& a_vA, const CKVector3& a_vB)
{
    if (a_Trail < m_aTrails.size() && m_aTrails[a_Trail].m_ui8Ribbon != CKEnemyTrail::k_ui8None)
        m_aTrails[a_Trail].m_pNode->SetPoints(m_aTrails[a_Trail].m_ui8Ribbon, a_vA, a_vB);
}

void CKHkEnemyBase::StopTrail(std::size_t a_Trail)
{
    if (a_Trail >= m_aTrails.size() || m_aTrails[a_Trail].m_ui8Ribbon == CKEnemyTrail::k_ui8None)
        return;
    m_aTrails[a_Trail].m_pNode->SetRecording(m_aTrails[a_Trail].m_ui8Ribbon, false);
    m_aTrails[a_Trail].m_ui8Ribbon = CKEnemyTrail::k_ui8None;
}

CKSound* CKHkEnemyBase::GetSound(std::size_t a_Sound) const
{
    const CKEnemyResourceSet* pResources = GetResources();
    return pResources ? GetListItem(pResources->m_pSounds, a_Sound) : nullptr;
}

void CKHkEnemyBase::PlaySound(std::size_t a_Sound, f32 a_fPitch, Voices a_eVoices) const
{
    CKSound* pSound = GetSound(a_Sound);
    if (!pSound)
        return;
    pSound->AttachToNode(m_pNode);
    pSound->m_ui32Flags &= ~u32(CKSound::k_MultiVoice);
    if (a_eVoices == Voices::Many)
        pSound->m_ui32Flags |= CKSound::k_MultiVoice;
    pSound->SetLoop(a_eVoices == Voices::OneLooped);
    pSound->SetPitch(a_fPitch);
    pSound->Play();
}

void CKHkEnemyBase::StopSound(std::size_t a_Sound) const
{
    if (CKSound* pSound = GetSound(a_Sound))
        pSound->Stop(false);
}

void CKHkEnemyBase::StopAllSounds() const
{
    const CKEnemyResourceSet* pResources = GetResources();
    for (std::size_t i = pResources && pResources->m_pSounds ? pResources->m_pSounds->m_apSounds.size() : 0; i-- > 0;)
        StopSound(i);
}

// --- His shadow

void CKHkEnemyBase::AddShadowCaster()
{
    if (!m_pShadow || m_ShadowInfo.m_bRegistered)
        return;
    m_ShadowInfo = {.m_vPoint = m_vPosition};
    Pages().m_pSrvShadow->AddCaster(m_pShadow, GetModel(), m_ShadowInfo);
}

void CKHkEnemyBase::RemoveShadowCaster()
{
    Pages().m_pSrvShadow->RemoveCaster(m_ShadowInfo);
}

void CKHkEnemyBase::UpdateShadow()
{
    if (!m_GroundHit.m_pMesh || m_GroundHit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow)
        return RemoveShadowCaster();
    AddShadowCaster();
    m_GroundHit.GetWorldPoint(m_ShadowInfo.m_vPoint);
    m_GroundHit.GetWorldNormal(m_ShadowInfo.m_vNormal);
    m_ShadowInfo.m_fHeight = std::max(0.0f, m_vPosition.y - m_ShadowInfo.m_vPoint.y);
}
