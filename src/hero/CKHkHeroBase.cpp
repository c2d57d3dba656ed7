#include "hero/CKHkHeroBase.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLocText.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKFxDataBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "hero/CKGrpHeroBase.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkPressionStone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBlenderController.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

namespace
{
// The file has as many as others say, whatever the hero was made with. There are that many even if it lacks them.
template <class Row>
void TransferRows(CKBodyIo& a_rIo, std::vector<Row>& a_raRows, const std::size_t a_Count)
{
    if (!a_rIo.IsReading())
        a_raRows.resize(a_Count);
    a_rIo.Elements(a_raRows, a_Count);
    a_raRows.resize(a_Count);
}
} // namespace

f32 CKHkHeroBase::GetNow()
{
    return Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_GameTime];
}

f32 CKHkHeroBase::GetFrameTime()
{
    return Pages().m_pClock->GetTimer().FrameTime();
}

// --- The level's file

void CKHkHeroBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pHeroGroup);
    if (!m_pHeroGroup) // which says how long the rest is; without one he does nothing
        return;
    a_rIo.Fields(m_pHeroGroup->m_ui8Mode); // the group's own body comes later, and the rows below go by it
    a_rIo.Fields(m_ui8HeroIndex, m_ui8ControlledIndex, m_ui8PlayerSlot, m_StartRecord);
    TransferModel(a_rIo);

    a_rIo.Fields(m_Options);
    TransferRows(a_rIo, m_aSpeedRows, m_pHeroGroup->GetSpeedRowCount(m_ui8HeroIndex));
    TransferRows(a_rIo, m_aJumpRows, m_pHeroGroup->GetJumpRowCount(m_ui8HeroIndex));
    TransferRows(a_rIo, m_afVolumeRadii, m_apCollisionVolumes.size());
    a_rIo.Fields(m_Tuning, m_PathFinding);
}

void CKHkHeroBase::TransferModel(CKBodyIo& a_rIo)
{
    a_rIo.Counted<u8>(m_apAnchors);
    a_rIo.Counted<u8>(m_apEffectObjects);
    a_rIo.Counted<u8>(m_apCollisionVolumes);
    a_rIo.Counted<u8>(m_apMarkerNodes);
    a_rIo.Counted<u8>(m_apTrailHolders);
    a_rIo.Fields(m_pShadowObject);
    a_rIo.Counted<u8>(m_apAnimControllers);
    a_rIo.Fields(m_pAnimBank, m_pSoundList, m_pSplashData, m_pWaveData, m_pSpeaker);
}

void CKHkHeroBase::RegisterForSave(CKLoadContext a_eSave)
{
    Super::RegisterForSave(a_eSave);
}

void CKHkHeroBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level || !HasPlaceInGroup())
        return;
    InitStateLayers();
    m_PathFinding.MakeRoom();
}

bool CKHkHeroBase::HasPlaceInGroup() const
{
    return m_pHeroGroup && m_ui8HeroIndex < m_pHeroGroup->GetHeroSlotCount();
}

void CKHkHeroBase::InitStateLayers()
{
    m_aAnimChannels.resize(m_apAnimControllers.size());
    for (std::size_t i = 0; i < m_aAnimChannels.size(); ++i)
        m_aAnimChannels[i].Init(m_apAnimControllers[i], m_pAnimBank, static_cast<u32>(i));
    m_ControlLayer.SetRows(GetControlRows());
    m_ActionLayer.SetRows(GetActionRows());
    m_MovementLayer.SetRows(GetMovementRows());
    m_AnimationLayer.SetRows(GetAnimationRows());
}

void CKHkHeroBase::Unload()
{
    Super::Unload();
    m_aAnimChannels.clear();
}

i32 CKHkHeroBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case 0:
        a_rDescriptor.SetBoolCallback<&CKHkHeroBase::IsOnGround>();
        return 0;
    case 1:
        a_rDescriptor.SetFloatCallback<&CKHkHeroBase::GetDistanceToControllingHero>();
        return 0;
    case 2:
        a_rDescriptor.SetBoolCallback<&CKHkHeroBase::IsControlled>();
        return 0;
    default:
        return 1;
    }
}

CKShadowCasterInfo* CKHkHeroBase::GetComponent(CKFullClassId a_FullId)
{
    return a_FullId == CKShadowCpnt::k_FullClassId ? &m_ShadowRecord : nullptr;
}

CAnimBlendDriver* CKHkHeroBase::GetNodeTransform()
{
    return m_aAnimChannels.empty() ? nullptr : &m_aAnimChannels.front().m_Driver;
}

// --- A frame

void CKHkHeroBase::Update(const CKTimer&)
{
    if (IsSuspended() || !HasPlaceInGroup())
        return;
    BeginFrame();
    MeasureFrame();
    ContactStep();
    UpdateGroundHazards();

    RunControlLayer();
    if (m_eControl == HeroControl::Follow || m_eControl == HeroControl::Fight)
        NoticeClosedWay();
    TakeAttachRequest();
    RunActionLayer();
    RunMovementLayer();
    RecoverLostFollower(true, true);
    PlaceNode();
    RunAnimationLayer();

    UpdateBodyVolume();
    PostUpdate();
    EndFrame();
}

// What lasts until the next update begins, and what only lasts under a condition.
void CKHkHeroBase::BeginFrame()
{
    m_Flags.Clear(HeroState::JumpStarted, HeroState::TouchesEnemy, HeroState::TouchesThing, HeroState::TouchesHero,
                  HeroState::Bumped, HeroState::Hit, HeroBehaviour::LaunchBegan, HeroAction::WantsToRejoin,
                  HeroAux::Weighs);

    const bool bInAir = m_Flags.Has(HeroState::InAir);
    const bool bFree = !m_Flags.Has(HeroMode::Attached);
    m_Flags.KeepIf(bInAir && bFree, HeroBehaviour::PushedOff);
    m_Flags.KeepIf(bInAir && bFree, HeroSystem::LetGo);
    m_Flags.KeepIf(m_fSpeed != 0.0f || m_Flags.Has(HeroSystem::EdgeStop), HeroSystem::EdgeRecoil);
    m_Flags.KeepIf(GetNow() - m_fNoSteeringSince < m_Tuning.m_fNoSteeringTime, HeroSystem::NoSteering);
}

// What lasts for this update only, and what the ground gives for the next one.
void CKHkHeroBase::EndFrame()
{
    m_Flags.Set(HeroState::KnockedBack, KeepKnockedBack());
    m_Flags.Clear(HeroState::Restarted, HeroMode::JumpRequested, HeroMode::AttachRequested, HeroMode::Placed,
                  HeroMode::RoleChanged, HeroBehaviour::HitQueued, HeroBehaviour::ActionLanded,
                  HeroBehaviour::HangBegan, HeroSystem::InputRead, HeroSystem::OwnerClip);
    m_Flags.Clear(HeroAction::KeepsFollowing, HeroAction::QuietSwitch, HeroAction::CutsClips, HeroAction::FellToDeath,
                  HeroAction::DiveRequested, HeroAction::DiveBegan, HeroAction::AttackEnded, HeroAction::Struck,
                  HeroAction::ComboRequested, HeroAction::RowChanged, HeroAction::LeadTaken);
    m_Flags.KeepIf(!m_Flags.Has(HeroMode::OwnerAnimates), HeroState::ClipStarted);
    m_Flags.KeepIf(m_Flags.Has(HeroSystem::EdgeStop), HeroSystem::EdgeStopOver);

    const bool bOnGround = m_GroundHit.m_pMesh && m_GroundHit.m_ui32Status <= CKGroundHit::k_AboveWithin1;
    const u32 flags = bOnGround ? m_GroundHit.m_pMesh->m_ui16Flags : 0;
    const u32 kind = bOnGround ? m_GroundHit.m_pMesh->m_ui16StateFlags : 0;
    m_Flags.Set(HeroMode::GroundHidesShadow, flags & CCollisionMeshBase::k_NoShadow);
    m_Flags.Set(HeroMode::GroundSlips, kind & CCollisionMeshBase::k_Steep);
    m_Flags.Set(HeroMode::GroundBounces, kind & CCollisionMeshBase::k_Bouncing);
    m_Flags.Set(HeroMode::GroundKills, kind & CCollisionMeshBase::k_Deadly);
    m_Flags.Set(HeroMode::GroundHurts, kind & CCollisionMeshBase::k_Damaging);
    m_Flags.Set(HeroSystem::GroundSwallows, kind & CCollisionMeshBase::k_Bottomless);

    m_vPushA = m_vPushB = m_vPushC = {};
    m_pAttachRequester = nullptr;
    m_ui8AttachRequestMode = 0;
    m_ui8PreviousJumpRow = m_ui8JumpRow;
}

// What all layers go by.
void CKHkHeroBase::MeasureFrame()
{
    m_Flags.Set(HeroState::ClipEnds, m_aAnimChannels.empty() || m_aAnimChannels.front().IsEnding(GetFrameTime()));
    m_Flags.Set(HeroState::Leaps, !IsControlled() && (m_ui32MoveStatus & CKPathFindingCpnt::k_Crossing) &&
                                      !CKPFPassability::IsPlain(m_PathFinding.ClassifyNextMove()));
    m_ui8PreviousSpeedLevel = m_ui8SpeedLevel;
    m_ui8SpeedLevel = SpeedLevelFor(m_fSpeed);
    m_fHeight = MeasureHeight();
    if (auto* pFigure = CastTo<CAnimatedNode>(m_pNode))
        pFigure->SetWatched(IsControlled() || m_Flags.Has(HeroMode::OwnerPlaces)); // who holds something up is seen
    if (!IsControlled())
        return;

    const CKHeroAccess* pLeader = m_pHeroGroup->GetLeader();
    m_fLeaderDistanceSq = pLeader ? LengthSquaredVector3(pLeader->GetPosition() - m_vPosition) : 0.0f;
    MeasureView();
    m_Flags.Set(HeroAux::Weighs, m_Flags.HasAny(HeroMode::OwnerPlaces, HeroMode::OwnerMoves) || StandsOnStone());
}

// The bones of somebody whom nobody sees don't move.
f32 CKHkHeroBase::MeasureHeight() const
{
    constexpr f32 k_fLeast = 0.1f;
    const CSGHotSpot* pRoot = FindAnchor(HeroAnchor::Root);
    const CSGHotSpot* pCrown = FindAnchor(HeroAnchor::Crown);
    CKVector3 vRoot;
    CKVector3 vCrown;
    if (!m_Flags.Has(HeroState::InAir) || m_Flags.Has(HeroMode::OwnerPlaces) || !IsSeen() || !pRoot || !pCrown ||
        !pRoot->GetWorldPosition(vRoot) || !pCrown->GetWorldPosition(vCrown))
        return m_Tuning.m_fStandingHeight;
    return std::max(k_fLeast, vCrown.y - vRoot.y);
}

// How long a driven hero has been in the picture, or out of it: the second player wants to come back.
void CKHkHeroBase::MeasureView()
{
    constexpr f32 k_fBody = 0.3f; // what his node draws reaches farther
    const CKSphere body = {m_vPosition + k_vWorldUp * (m_Tuning.m_fStandingHeight * 0.5f), k_fBody};
    const bool bSeen = IsSeen() && Pages().m_pSrvCamera->TestSphereInFrustum(body) != CKSrvCamera::k_Outside;
    f32& rfSince = bSeen ? m_fOnScreenSince : m_fOffScreenSince;
    (bSeen ? m_fOffScreenSince : m_fOnScreenSince) = k_fNoTime;
    if (rfSince == k_fNoTime)
        rfSince = GetNow();

    const f32 distance = m_Tuning.m_fRejoinDistance;
    m_Flags.Set(HeroAction::WantsToRejoin, m_fOffScreenSince != k_fNoTime && !IsLeader() &&
                                               (GetNow() - m_fOffScreenSince >= m_Tuning.m_fRejoinDelay ||
                                                m_fLeaderDistanceSq > distance * distance));
}

bool CKHkHeroBase::StandsOnStone() const
{
    return !m_Flags.Has(HeroState::InAir) && m_fSpeed == 0.0f && IsGroundOf(CKHkPressionStone::k_FullClassId);
}

// --- Questions of all layers

bool CKHkHeroBase::IsLeader() const
{
    return m_pHeroGroup && m_pHeroGroup->m_ui8LeaderIndex == m_ui8HeroIndex;
}

bool CKHkHeroBase::IsSeen() const
{
    return m_pNode && m_pNode->IsInPicture();
}

bool CKHkHeroBase::IsGroundOf(CKFullClassId a_Mechanism) const
{
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    if (!pMecas || !m_GroundHit.m_pMesh)
        return false;
    return std::ranges::any_of(pMecas->m_apActiveMecas,
                               [=, this](const CKHkMecaBase* pMeca)
                               {
                                   if (!pMeca->IsKindOf(a_Mechanism))
                                       return false;
                                   for (u32 i = 0; i < pMeca->GetKeyCount(); ++i)
                                       if (pMeca->GetKeyAt(i) == m_GroundHit.m_pMesh)
                                           return true;
                                   return false;
                               });
}

bool CKHkHeroBase::IsOnGround() const
{
    return !m_Flags.Has(HeroState::InAir);
}

CKHkHeroBase* CKHkHeroBase::GetControllingHero() const
{
    CKHeroAccess* pHero = m_pHeroGroup->GetHero(m_ui8ControlledIndex);
    return pHero ? &pHero->Self() : nullptr;
}

f32 CKHkHeroBase::GetDistanceToControllingHero() const
{
    const CKHkHeroBase* pHero = m_pHeroGroup ? GetControllingHero() : nullptr;
    return pHero ? DistanceVector3(pHero->m_vPosition, m_vPosition) : 0.0f;
}

CSGHotSpot* CKHkHeroBase::FindAnchor(HeroAnchor a_eAnchor) const
{
    return GetAnchor(m_pHeroGroup->GetHeroAnchorIndex(m_ui8HeroIndex, a_eAnchor));
}

CKHkHeroBase::CKHkHeroBase() {}

// --- Sectors that go

// What he remembers may go with one. He stays where he is until there is ground again.
void CKHkHeroBase::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    const auto meshGoes = [=](const CCollisionMeshBase* a_pMesh)
    { return a_pMesh && a_pMesh->GetSectorNumber() == a_ui32Sector; };
    const auto objectGoes = [=](CKBaseObject* a_pObject)
    {
        const auto* pObject = CastTo<CKSectorObjectBase>(a_pObject);
        return pObject && pObject->m_ui32Sector == a_ui32Sector;
    };

    if (objectGoes(m_pHeroOwner))
        DetachFromOwner();
    if (m_Flags.Has(HeroBehaviour::Hanging) && meshGoes(m_LedgeHit.m_pMesh))
        m_MovementLayer.Stop(*this);
    for (CKGroundHit* pHit : {&m_GroundHit, &m_PreviousGroundHit, &m_LedgeHit, &m_HangProbeHit})
        if (meshGoes(pHit->m_pMesh))
            pHit->Reset();
    for (CCollisionMeshBase** ppMesh : {&m_pCarryGround, &m_pLedgeGround})
        if (meshGoes(*ppMesh))
            *ppMesh = nullptr;
    for (CKBaseObject** ppTarget : {&m_pCandidateTarget, &m_pActionTarget, &m_pAimTarget, &m_pComboAimTarget})
        if (objectGoes(*ppTarget))
            *ppTarget = nullptr;
    m_pAttachRequester = m_pStruckObject = m_pContactObject = m_pHitAttacker = m_pLastHitBy = nullptr;
    m_Flags.Clear(HeroMode::AttachRequested, HeroBehaviour::HitQueued);
    m_pTouchedVolume = nullptr;
    m_TouchContacts.Clear();
    m_HitContacts.Clear();
}
