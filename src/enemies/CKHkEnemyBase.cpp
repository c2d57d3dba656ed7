#include "enemies/CKHkEnemyBase.h"

#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "render/CAnimatedNode.h"
#include "render/CKBlenderController.h"
#include "render/CKDynBSphereProjectile.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKPFCellGrid.h"

#include <algorithm>

// --- In the level's file

void CKHkEnemyBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    std::vector<CKEnemyAttachCode> aNoFollowers;
    a_rIo.Counted<u8>(m_apResourceSets);
    a_rIo.Counted<u8>(m_aModelCodes);
    a_rIo.Counted<u8>(m_aPartCodes);
    a_rIo.Counted<u8>(aNoFollowers);
    TransferVolumes(a_rIo);
    TransferAttackSpheres(a_rIo);
    TransferEffects(a_rIo);
    CKBaseObject* pSpare = nullptr;
    a_rIo.Fields(m_ui8Type, m_pSquad, pSpare, m_vPosition, m_PathFinding, m_Avoider, m_pTuning, m_pShadow);
    std::vector<CKVector3> avOffsets;
    for (const CKEnemyVolume& rVolume : m_aVolumes)
        avOffsets.push_back(rVolume.m_vOffset);
    a_rIo.Counted<u8>(avOffsets);
    for (std::size_t i = 0; i < std::min(avOffsets.size(), m_aVolumes.size()); ++i)
        m_aVolumes[i].m_vOffset = avOffsets[i];
}

void CKHkEnemyBase::TransferVolumes(CKBodyIo& a_rIo)
{
    using Group = CKEnemyVolumeGroup;
    a_rIo.CountedRecords<u8>(m_aVolumes,
                             [](CKBodyIo& a_rIo, CKEnemyVolume& a_rVolume) { a_rIo.Fields(a_rVolume.m_pVolume); });
    a_rIo.CountedRecords<u8>(m_aVolumeGroups,
                             [](CKBodyIo& a_rIo, Group& a_rGroup) { a_rIo.Fields(a_rGroup.m_ui8Size); });
    for (Group& rGroup : m_aVolumeGroups)
    {
        a_rIo.Fields(rGroup.m_ui8First);
        if (rGroup.m_ui8First + rGroup.m_ui8Size <= m_aVolumes.size())
            continue;
        a_rIo.MarkDamaged("has a group of volumes that don't exist");
        rGroup = {};
    }
    for (CKEnemyVolume& rVolume : m_aVolumes)
        a_rIo.Fields(rVolume.m_Where);
}

void CKHkEnemyBase::TransferAttackSpheres(CKBodyIo& a_rIo)
{
    using Sphere = CKEnemyAttackSphere;
    a_rIo.CountedRecords<u8>(m_aAttackSpheres, [](CKBodyIo& a_rIo, Sphere& a_rSphere)
                             { a_rIo.Fields(a_rSphere.m_ui16Mask, a_rSphere.m_ui8VolumeKind, a_rSphere.m_Where); });
    for (Sphere& rSphere : m_aAttackSpheres)
        a_rIo.Fields(rSphere.m_fRadius);
    for (Sphere& rSphere : m_aAttackSpheres)
        a_rIo.Fields(rSphere.m_vOffset);
}

void CKHkEnemyBase::TransferEffects(CKBodyIo& a_rIo)
{
    a_rIo.CountedRecords<u8>(m_aParticles, [](CKBodyIo& a_rIo, CKEnemyParticles& a_rParticles)
                             { a_rIo.Fields(a_rParticles.m_pNode); });
    for (CKEnemyParticles& rParticles : m_aParticles)
        a_rIo.Fields(rParticles.m_Where);
    a_rIo.CountedRecords<u8>(m_aTrails,
                             [](CKBodyIo& a_rIo, CKEnemyTrail& a_rTrail) { a_rIo.Fields(a_rTrail.m_pNode); });
    // Things that kept a list of those they hang on.
    std::vector<CKBaseObject*> apNoLinks;
    std::vector<CKEnemyAttachCode> aNoLinkCodes;
    u8 ui8Links = 0;
    a_rIo.Fields(ui8Links);
    a_rIo.Elements(apNoLinks, ui8Links);
    a_rIo.Elements(aNoLinkCodes, ui8Links);
}

void CKHkEnemyBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    ResetDefaults();
    m_PathFinding.MakeRoom();
    m_ui32Flags |= k_Released; // until somebody calls him
}

void CKHkEnemyBase::Unload()
{
    Super::Unload();
    m_apResourceSets.clear();
    m_aVolumes.clear();
    m_aVolumeGroups.clear();
    m_aAttackSpheres.clear();
    m_aParticles.clear();
    m_aTrails.clear();
    m_pSquad = nullptr;
    m_pTuning = nullptr;
    m_pShadow = nullptr;
}

// --- From the pool, and back

void CKHkEnemyBase::Spawn()
{
    AttachResources();
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->RegisterActive(this);
    ResetDefaults();
    m_ui32Flags &= ~(k_Released | k_OutOfPlay | k_DeathHandled | k_OffGraph);
    ResetClearance();
    if (m_pTuning)
        m_Avoider.m_fRadius = m_pTuning->m_Move.m_fAvoidRadius;
    m_Avoider.m_pNode = m_pNode;
    Pages().m_pSrvAvoidance->AddAvoider(&m_Avoider);
    AddShadowCaster();
    const auto* pModel = CastTo<CAnimatedNode>(GetModel());
    const CKEnemyResourceSet* pResources = GetResources();
    m_Animation.Init(pModel ? CastTo<CKBlenderController>(pModel->m_pController) : nullptr,
                     pResources ? GetListItem(pResources->m_apClips, 0) : nullptr, 0);
}

void CKHkEnemyBase::Despawn()
{
    StopAllSounds();
    for (std::size_t i = 0; i < m_aTrails.size(); ++i)
        StopTrail(i);
    for (std::size_t i = 0; i < m_aAttackSpheres.size(); ++i)
        ReleaseAttackSphere(i);
    RemoveShadowCaster();
    DetachResources();
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->UnregisterActive(this);
    Pages().m_pSrvAvoidance->RemoveAvoider(&m_Avoider);
    m_PathFinding.Stop();
}

void CKHkEnemyBase::PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection, EnemyAppearance)
{
    m_vPosition = a_vPosition;
    m_bPlacedAnew = true;
    m_PathFinding.SetPosition(a_vPosition);
    m_fHeading = HeadingAngleFromZ(a_vDirection);
}

void CKHkEnemyBase::ResetDefaults()
{
    constexpr f32 k_fAbove = 0.2f, k_fFarAbove = 2.0f;
    m_GroundFilter = {.m_fTolerance1 = k_fAbove, .m_fTolerance2 = k_fFarAbove};
    m_GroundHit.Reset();
    m_bOnMovingGround = false;
    m_bPlacedAnew = true;
    m_vVelocity = {};
    m_Avoider.m_vPush = {};
}

// Cells that are closed keep him off by half a cell at most, or he would find no way between two of them.
void CKHkEnemyBase::ResetClearance()
{
    constexpr f32 k_fMargin = 0.05f;
    const f32 most = CKPFCellGrid::GetHalfCellSize() - k_fMargin;
    const f32 width = std::min(m_pTuning ? m_pTuning->m_Move.m_fRadius : most, most);
    m_PathFinding.m_Passability.m_fWidth = width;
    m_PathFinding.m_fReachSq = width * width;
}

void CKHkEnemyBase::Update(const CKTimer&)
{
    m_vPreviousPosition = m_vPosition;
}

CAnimBlendDriver* CKHkEnemyBase::GetNodeTransform()
{
    return m_Animation.m_Driver.m_pBlender ? &m_Animation.m_Driver : Super::GetNodeTransform();
}

// --- Who he is

const CKGrpFightZone* CKHkEnemyBase::GetZone() const
{
    return m_pSquad ? m_pSquad->GetZone() : nullptr;
}

CKEnemyResourceSet* CKHkEnemyBase::GetResources() const
{
    const CKGrpFightZone* pZone = GetZone();
    return GetListItem(m_apResourceSets, pZone ? pZone->m_ui32ResourceSet : 0);
}

CNode* CKHkEnemyBase::GetModel() const
{
    const CKEnemyResourceSet* pResources = GetResources();
    return pResources ? GetListItem(pResources->m_apModels, 0) : nullptr;
}

bool CKHkEnemyBase::IsInPicture() const
{
    const CNode* pModel = GetModel() ? GetModel() : m_pNode;
    return pModel && pModel->IsInPicture();
}

// What he stood on may go with it.
void CKHkEnemyBase::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    m_GroundHit.Reset();
    m_bOnMovingGround = false;
}
